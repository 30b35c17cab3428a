#pragma once

#include <string>

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/Heist.h"
#include "contexts/TreasurePortal.h"
#include "gameflow/ExtraModule.h"

namespace engine {
class Text;
}

namespace game {

/// How much a match on the board brings for the event: "x2". Null if nothing does, or not for this player.
const std::string* FindEventMultiplier(Contexts& contexts, ExtraModule event, const std::string& board);

/// Says so on the board's card.
class EventBadgeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    /// Those on the card.
    static void InitiateAll(const engine::SceneObject& card, const std::string& board);

private:
    void UpdateBadge();

    DataGroup<HeistEntity, FeatureAvailableForUserComponent> Heist{*this, &EventBadgeView::UpdateBadge, AddedOrRemoved};
    DataGroup<GameInfoEntity, HeistInfoComponent> HeistInfo{*this, &EventBadgeView::UpdateBadge, AddedOrRemoved};
    DataGroup<TreasurePortalEntity, FeatureAvailableForUserComponent> Portal{*this, &EventBadgeView::UpdateBadge,
                                                                             AddedOrRemoved};
    DataGroup<GameInfoEntity, TreasurePortalInfoComponent> PortalInfo{*this, &EventBadgeView::UpdateBadge,
                                                                      AddedOrRemoved};

    ExtraModule _event{};
    std::string _board;
    engine::Ref<engine::SceneObject> _badge;
    engine::Ref<engine::Text> _multiplyTxt;
};

}  // namespace game
