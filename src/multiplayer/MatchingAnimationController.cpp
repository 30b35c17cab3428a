/*
 * Spins a portrait by squeezing its width, and changes the picture when it is edge-on.
 * StartFinding begins the routine; StopFinding only notes the picture found, and Roll then ends by
 * itself with one slower half turn onto it.
 */
#include "multiplayer/MatchingAnimationController.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass MatchingAnimationController::type = engine::Describe<MatchingAnimationController>(
    "MatchingAnimationController", {{"portraits", &MatchingAnimationController::_rotationQueue}});

/// Seconds of half a turn, and of the last one.
constexpr float TurnTime = .2f, StopTime = .5f;

void MatchingAnimationController::StartFinding() {
    StopRoutines();
    _found = nullptr;
    StartRoutine(Roll());
}

void MatchingAnimationController::StopFinding(engine::SpritePtr portrait) { _found = std::move(portrait); }

engine::Routine MatchingAnimationController::Roll() {
    auto& image = *object().GetComponent<engine::Image>();
    if (_rotationQueue.size() == 1) {
        image.sprite(_rotationQueue[0]);
        while (!_found) co_await engine::NextFrame();
    }
    for (bool isLast = false; !isLast;) {
        // Looked at once per half turn, so a portrait found midway waits until this one is
        // complete.
        isLast = _found != nullptr;
        const engine::SpritePtr next = isLast ? _found : _rotationQueue[_index = (_index + 1) % _rotationQueue.size()];
        for (float time = 0, length = isLast ? StopTime : TurnTime; time < length;) {
            co_await engine::NextFrame();
            time = std::min(length, time + engine::Stage::current().clock().deltaTime());
            // The cosine runs from 1 to -1 and the width is its absolute value: at half the time
            // it is about 0, and the new picture comes in while almost nothing is seen.
            const float width = std::cos(time / length * 3.14159f);
            if (width < 0) image.sprite(next);
            transform().localScale({std::abs(width), 1, 1});
        }
    }
}

}  // namespace game
