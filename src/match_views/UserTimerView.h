#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

/// The ring round a player's portrait: what is left of the time for a move, and the seconds when they run out. On a
/// board against the clock the ring stands for all moves, and both clocks can always be read.
class UserTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &UserTimerView::UpdatedLevelInfo};
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &UserTimerView::UpdatedTurn};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &UserTimerView::UpdatedTurn};
    DataGroup<GameplayEntity, OpponentMoveCanBeCompletedComponent> OpponentMoveCanBeCompleted{*this,
                                                                                              &UserTimerView::Halt};
    DataGroup<GameplayEntity, GameTimerComponent> GameTimer{
        *this, &UserTimerView::UpdatedGameTimer, ecs::GroupEvent::Added,
        [this](const GameplayEntity& entity) { return entity.gameTimer().PlayerType == _side; }};

private:
    void UpdatedLevelInfo();
    void UpdatedTurn();
    void UpdatedGameTimer();
    void Halt();
    void ShowTime(double left, bool isShort);

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Image> _ring;
    /// Over the portrait.
    engine::Ref<engine::SceneObject> _lastSeconds;
    engine::Ref<engine::Text> _seconds, _clock;
    double _fullTime = 0;
    bool _isAgainstTheClock = false;
    int _tween = 0;
};

}  // namespace game
