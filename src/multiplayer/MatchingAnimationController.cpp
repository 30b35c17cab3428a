#include "multiplayer/MatchingAnimationController.h"

#include "engine/animation/Ease.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass MatchingAnimationController::type = engine::Describe<MatchingAnimationController>(
    "MatchingAnimationController", {{"portraits", &MatchingAnimationController::_rotationQueue},
                                    {"image", &MatchingAnimationController::_image},
                                    {"next", &MatchingAnimationController::_next}});

/// Seconds for one portrait, and for the last one.
constexpr float RollTime = .14f, StopTime = .6f;

void MatchingAnimationController::StartFinding() {
    StopRoutines();
    _found = nullptr;
    StartRoutine(Roll());
}

void MatchingAnimationController::StopFinding(engine::SpritePtr portrait) { _found = std::move(portrait); }

engine::Routine MatchingAnimationController::Roll() {
    const float height = transform().size().y;
    for (bool isLast = false; !isLast;) {
        isLast = _found != nullptr;
        _index = (_index + 1) % _rotationQueue.size();
        _next->sprite(isLast ? _found : _rotationQueue[_index]);
        for (float time = 0, length = isLast ? StopTime : RollTime; time < length;) {
            co_await engine::NextFrame();
            time = std::min(length, time + engine::Stage::current().clock().deltaTime());
            const float share = engine::Eased(isLast ? engine::Ease::OutBack : engine::Ease::Linear, time / length);
            _image->transform().anchoredPosition({0, -height * share});
            _next->transform().anchoredPosition({0, height * (1 - share)});
        }
        _image->sprite(_next->sprite());
        _image->transform().anchoredPosition({});
        _next->transform().anchoredPosition({0, height});
    }
}

}  // namespace game
