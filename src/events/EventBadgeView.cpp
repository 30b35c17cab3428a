/*
 * Shows an event's multiplier on a board's card, or hides the badge when there is none.
 * InitiateAll gives the badges their board; after that, changes in either event's availability or
 * board infos run UpdateBadge, which looks everything up again.
 */
#include "events/EventBadgeView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/LevelInfos.h"

namespace game {

const std::string* FindEventMultiplier(Contexts& contexts, ExtraModule event, const std::string& board) {
    const GameInfoEntity* found = GetLevelInfo(contexts.gameInfo(), board);
    if (!found) return nullptr;
    if (event == ExtraModule::LuckyHeist)
        return contexts.heist().isFeatureAvailableForUser() && found->hasHeistInfo() ? &found->heistInfo().Multiplier
                                                                                     : nullptr;
    // Any event but LuckyHeist ends up here. The pointer leads into the board's info, so read it
    // at once and don't keep it.
    return contexts.treasurePortal().isFeatureAvailableForUser() && found->hasTreasurePortalInfo()
               ? &found->treasurePortalInfo().Multiplier
               : nullptr;
}

const engine::ComponentClass EventBadgeView::type =
    engine::Describe<EventBadgeView>("EventBadgeView",
                                     {{"event", &EventBadgeView::_event},
                                      {"badge", &EventBadgeView::_badge},
                                      {"multiplier", &EventBadgeView::_multiplyTxt}},
                                     {}, &ReactiveViewBase::type);

void EventBadgeView::InitiateAll(const engine::SceneObject& card, const std::string& board) {
    for (EventBadgeView* badge : card.GetComponentsInChildren<EventBadgeView>(true)) {
        // The board must be set first, since UpdateBadge searches by it.
        badge->_board = board;
        badge->UpdateBadge();
    }
}

void EventBadgeView::UpdateBadge() {
    const std::string* multiplier = FindEventMultiplier(C(), _event, _board);
    _badge->SetActive(multiplier);
    if (multiplier) _multiplyTxt->text(*multiplier);
}

}  // namespace game
