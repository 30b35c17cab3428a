#include "match_views/UserTimerView.h"

#include "contexts/Gameplay.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Turns.h"

namespace game {

const engine::ComponentClass UserTimerView::type = engine::Describe<UserTimerView>(
    "UserTimerView",
    {{"side", &UserTimerView::_side}, {"ring", &UserTimerView::_ring}, {"time", &UserTimerView::_timeLeft}}, {},
    &ReactiveViewBase::type);

/// Seconds from which on it is red.
constexpr double CriticalTimerTimeThreshold = 10, CriticalAgainstTheClockTimeThreshold = 30;

void UserTimerView::ViewEnable() {
    constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
    ShowRing(false);
    SubscribeEntityWithComponents(
        GameplayMatcher::LevelInfo(),
        [this](GameplayEntity& entity) {
            const LevelInfoComponent& level = entity.levelInfo();
            _isAgainstTheClock = level.AgainstTheClock;
            _fullTime = level.AgainstTheClock ? level.SecondsPerMatch : level.TimeForMove.totalSeconds();
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::GameTimer(), [this](GameplayEntity& entity) { GameTimerChanged(entity.gameTimer()); },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(),
        [this](GameplayEntity& entity) {
            if (entity.moveOrder().Player != _side && !_isAgainstTheClock) ShowRing(false);
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Match(),
        [this](GameplayEntity& entity) {
            if (entity.match().Status != MatchStatus::Started) ShowRing(false);
        },
        whileEnabled);
}

void UserTimerView::ShowRing(bool isShown) {
    _ring->object().SetActive(isShown);
    _timeLeft->object().SetActive(isShown);
    if (!isShown) engine::CancelTween(_tween);
}

void UserTimerView::GameTimerChanged(const GameTimerComponent& timer) {
    if (timer.PlayerType != _side || !IsMoveBy(C().gameplay(), _side) || _fullTime <= 0) return;
    const double left = std::clamp(static_cast<double>(timer.TimeLeft / 1000), 0., _fullTime);
    const bool wasShown = _ring->object().activeSelf();
    ShowRing(true);
    _timeLeft->text(std::to_string(static_cast<int>(left)));
    if (!wasShown) _ring->fillAmount = static_cast<float>(left / _fullTime);
    SetProgress(static_cast<float>(left / _fullTime),
                left <= (_isAgainstTheClock ? CriticalAgainstTheClockTimeThreshold : CriticalTimerTimeThreshold));
}

void UserTimerView::SetProgress(float share, bool isRed) {
    _ring->color(isRed ? engine::FindColor("garnet").value() : engine::Color{1, 1, 1, 1});
    _timeLeft->object().SetActive(isRed || _isAgainstTheClock);
    engine::CancelTween(_tween);
    const float from = _ring->fillAmount;
    _tween = engine::StartTween(
        object(), {{1, [this, from, share](float passed) { _ring->fillAmount = from + (share - from) * passed; }}});
}

}  // namespace game
