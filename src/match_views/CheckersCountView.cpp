#include "match_views/CheckersCountView.h"

#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"

namespace game {

const engine::ComponentClass CheckersCountView::type = engine::Describe<CheckersCountView>(
    "CheckersCountView", {{"side", &CheckersCountView::_side}, {"count", &CheckersCountView::_checkersCountText}}, {},
    &ReactiveViewBase::type);

void CheckersCountView::ViewEnable() {
    SubscribeEntityWithComponents(
        GameplayMatcher::Point(),
        [this](GameplayEntity& entity) {
            const PointComponent& point = entity.point();
            if (!entity.isOut() || point.OwnerType != _side) return;
            const int count = std::abs(point.ChipsCount);
            _checkersCountText->text(count > 0 ? std::to_string(count) : "");
        },
        ObserveFlags::DisposeOnDisable);
}

}  // namespace game
