/*
 * Shows each picture for the same time and tells the caller whether the player stayed to the end.
 * Play starts the clock, Update works out the picture from the time passed, and both the leave
 * button and the last picture finish in End.
 */
#include "analytics/ads/PracticeVideoView.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "ui/widgets/UrlImage.h"

namespace game {

static constexpr double SecondsOfPicture = 2;

const engine::ComponentClass PracticeVideoView::type =
    engine::Describe<PracticeVideoView>("PracticeVideoView",
                                        {{"picture", &PracticeVideoView::_picture},
                                         {"left", &PracticeVideoView::_left},
                                         {"leave", &PracticeVideoView::_leave}},
                                        {}, &ViewBase::type);

void PracticeVideoView::OnEnabled() {
    _subscriptions += _leave->clicked([this](engine::Unit) { End(false); });
}

void PracticeVideoView::Play(std::vector<std::string> pictures, std::function<void(bool isWatched)> onEnd) {
    _pictures = std::move(pictures);
    _onEnd = std::move(onEnd);
    _start = engine::Stage::current().clock().time();
    _picture->Show(_pictures.at(0));
    _subscriptions += engine::Stage::current().EveryFrame([this] { Update(); });
}

void PracticeVideoView::Update() {
    const double time = engine::Stage::current().clock().time() - _start;
    const auto picture = static_cast<std::size_t>(time / SecondsOfPicture);
    if (picture >= _pictures.size()) return End(true);
    // With three pictures, 4.5 seconds give index 2 and 1 - 4.5 / 6 = 0.25 left; at 6 seconds the
    // index is 3 and the film ends.
    _left->SetValueSilently(static_cast<float>(1 - time / (SecondsOfPicture * _pictures.size())));
    if (std::exchange(_shown, picture) != picture) _picture->Show(_pictures[picture]);
}

void PracticeVideoView::End(bool isWatched) {
    object().Destroy();
    // Taking the callback out means it is called once at most; before Play there is none to call.
    if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd(isWatched);
}

}  // namespace game
