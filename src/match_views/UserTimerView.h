#pragma once

#include "app/ReactiveViewBase.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct GameTimerComponent;

/// The ring round a player's portrait: what is left of the time for a move, or for all moves on a board against the
/// clock.
class UserTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void GameTimerChanged(const GameTimerComponent& timer);
    void ShowRing(bool isShown);
    void SetProgress(float share, bool isRed);

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Image> _ring;
    engine::Ref<engine::Text> _timeLeft;
    /// In seconds.
    double _fullTime = 0;
    bool _isAgainstTheClock = false;
    int _tween = 0;
};

}  // namespace game
