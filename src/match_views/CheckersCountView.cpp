/*
 * Writes the size of one side's tray into a label, and empties the label when the tray is empty or
 * absent.
 */
#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "match/GameplayPlayerType.h"

namespace game {
namespace {

/// How many checkers a side has borne off, once there are any.
class CheckersCountView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // The filter reads _side at each call, so it goes by the side that the scene's field has set,
    // not by the default.
    DataGroup<GameplayEntity, PointComponent, OutComponent> BorneOff{
        *this, &CheckersCountView::UpdatedBorneOff, AddedOrRemoved,
        [this](const GameplayEntity& tray) { return tray.point().OwnerType == _side; }};

private:
    void UpdatedBorneOff() {
        // One side's checkers count below zero, so -4 is shown as 4.
        const int count = BorneOff ? std::abs(BorneOff->ChipsCount) : 0;
        _checkersCountText->text(count > 0 ? std::to_string(count) : "");
    }

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Text> _checkersCountText;
};

const engine::ComponentClass CheckersCountView::type = engine::Describe<CheckersCountView>(
    "CheckersCountView", {{"side", &CheckersCountView::_side}, {"count", &CheckersCountView::_checkersCountText}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
