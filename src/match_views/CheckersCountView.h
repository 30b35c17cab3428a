#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Text;
}

namespace game {

/// How many checkers a side has borne off, once there are any.
class CheckersCountView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, PointComponent, OutComponent> BorneOff{
        *this, &CheckersCountView::UpdatedBorneOff, ecs::GroupEvent::AddedOrRemoved,
        [this](const GameplayEntity& tray) { return tray.point().OwnerType == _side; }};

private:
    void UpdatedBorneOff();

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Text> _checkersCountText;
};

}  // namespace game
