#pragma once

#include "app/ReactiveViewBase.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct GameTimerComponent;
struct LevelInfoComponent;

/// The ring round a player's portrait: what is left of the time for a move, and the seconds when they run out. On a
/// board against the clock the ring stands for all moves, and both clocks can always be read.
class UserTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void UpdatedLevelInfo(const LevelInfoComponent& level);
    void UpdatedTurn();
    void UpdatedGameTimer(const GameTimerComponent& timer);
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
