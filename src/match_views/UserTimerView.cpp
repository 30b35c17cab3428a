#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/GameplayPlayerType.h"
#include "match/Turns.h"
#include "ui/widgets/Light.h"
#include "util/TimeSpan.h"

namespace game {
namespace {

/// Seconds from which on it is red.
constexpr double CriticalTimerTimeThreshold = 10, CriticalAgainstTheClockTimeThreshold = 30;

/// The ring round a player's portrait: what is left of the time for a move, and the seconds when they run out. On a
/// board against the clock the ring stands for all moves, and both clocks can always be read.
class UserTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &UserTimerView::UpdatedLevelInfo};
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &UserTimerView::UpdatedTurn};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &UserTimerView::UpdatedMatch};
    DataGroup<GameplayEntity, OpponentMoveCanBeCompletedComponent> OpponentMoveCanBeCompleted{*this,
                                                                                              &UserTimerView::Halt};
    DataGroup<GameplayEntity, GameTimerComponent> GameTimer{
        *this, &UserTimerView::UpdatedGameTimer, ecs::GroupEvent::Added,
        [this](const GameplayEntity& entity) { return entity.gameTimer().PlayerType == _side; }};

private:
    void UpdatedLevelInfo() {
        _isAgainstTheClock = LevelInfo->AgainstTheClock;
        _fullTime = _isAgainstTheClock ? LevelInfo->SecondsPerMatch : LevelInfo->TimeForMove.totalSeconds();
        _clock->object().SetActive(_isAgainstTheClock);
        _ring->fillAmount = 1;
        ShowTime(_fullTime, false);
        UpdatedTurn();
    }

    /// A rematch has the full time again.
    void UpdatedMatch() {
        const bool isNew = Match->Status == MatchStatus::Started && std::exchange(_matchId, Match->Id) != Match->Id;
        if (isNew && LevelInfo)
            UpdatedLevelInfo();
        else
            UpdatedTurn();
    }

    /// A clock stands still while the other side moves; the time for a move is gone with it.
    void UpdatedTurn() {
        Halt();
        const bool isRunning = MatchIs(C().gameplay(), MatchStatus::Started) && IsMoveBy(C().gameplay(), _side);
        _ring->object().GetComponent<Light>()->Shine(isRunning ? 1 : _isAgainstTheClock ? .4f : 0);
        ShowUrgency(false);
        if (isRunning && !_isAgainstTheClock) _ring->fillAmount = 1;
    }

    void UpdatedGameTimer() {
        GameplayContext& gameplay = C().gameplay();
        // Who has moved needs no more time, however long the move takes to be seen.
        if (!IsMoveBy(gameplay, _side) || gameplay.isOpponentMoveCanBeCompleted() || _fullTime <= 0) return;
        const double left = std::clamp(static_cast<double>(GameTimer->TimeLeft / 1000), 0., _fullTime);
        ShowTime(left, _isAgainstTheClock ? left <= CriticalAgainstTheClockTimeThreshold ||
                                                GameTimer->TimeSpent >= 1000 * CriticalAgainstTheClockTimeThreshold
                                          : left <= CriticalTimerTimeThreshold);
        const float from = _ring->fillAmount, to = static_cast<float>(left / _fullTime);
        Halt();
        _tween = engine::StartTween(
            object(), {{1, [this, from, to](float share) { _ring->fillAmount = from + (to - from) * share; }}});
    }

    void Halt() { engine::CancelTween(_tween); }

    void ShowTime(double left, bool isShort) {
        _seconds->text(std::to_string(static_cast<int>(left)));
        _clock->text(FormatTimeSpanMSOnly(TimeSpan::FromSeconds(left)));
        ShowUrgency(isShort);
    }

    void ShowUrgency(bool isShort) {
        _lastSeconds->SetActive(isShort && !_isAgainstTheClock);
        const float alpha = _ring->alpha();
        _ring->color(engine::FindColor(isShort ? "garnet" : "white").value_or(engine::Color{1, 1, 1, 1}));
        _ring->alpha(alpha);
        _clock->color(engine::FindColor(isShort ? "lamp-amber" : "on-dark").value());
    }

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Image> _ring;
    /// Over the portrait.
    engine::Ref<engine::SceneObject> _lastSeconds;
    engine::Ref<engine::Text> _seconds, _clock;
    double _fullTime = 0;
    std::int64_t _matchId = 0;
    bool _isAgainstTheClock = false;
    int _tween = 0;
};

const engine::ComponentClass UserTimerView::type =
    engine::Describe<UserTimerView>("UserTimerView",
                                    {{"side", &UserTimerView::_side},
                                     {"ring", &UserTimerView::_ring},
                                     {"last-seconds", &UserTimerView::_lastSeconds},
                                     {"seconds", &UserTimerView::_seconds},
                                     {"clock", &UserTimerView::_clock}},
                                    {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
