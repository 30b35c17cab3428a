#include "match_views/CheckersCountView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"

namespace game {

const engine::ComponentClass CheckersCountView::type = engine::Describe<CheckersCountView>(
    "CheckersCountView", {{"side", &CheckersCountView::_side}, {"count", &CheckersCountView::_checkersCountText}}, {},
    &ReactiveViewBase::type);

void CheckersCountView::UpdatedBorneOff() {
    const int count = BorneOff ? std::abs(BorneOff->ChipsCount) : 0;
    _checkersCountText->text(count > 0 ? std::to_string(count) : "");
}

}  // namespace game
