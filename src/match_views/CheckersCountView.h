#pragma once

#include "app/ReactiveViewBase.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Text;
}

namespace game {

/// How many checkers a side has borne off, once there are any.
class CheckersCountView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Text> _checkersCountText;
};

}  // namespace game
