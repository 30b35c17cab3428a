/*
 * Reports the popup that hands out a reward, and the one that offers to connect an account. The
 * reward is looked up afresh in the game flow for each value, so nothing is kept between events.
 * HasReward guards the rows of the first popup, because ParentId, DescribeReward and Progress use
 * what FindReward returns without a null check.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "backend/records/CollectAttributes.h"
#include "contexts/GameFlow.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "views/CollectRewardPopupView.h"
#include "views/FbConnectionPopupView.h"

namespace game {

/// The reward that shows, or null.
static const CollectRewardComponent* FindReward(Contexts& contexts) {
    using Is = GameFlowMatcher;
    // The loop returns at its first entity, one that both holds a reward and is being shown.
    for (const GameFlowEntity& entity :
         contexts.gameFlow().GetGroup(Is::AllOf({Is::CurrentlyShownReward(), Is::CollectReward()})).entities())
        return &entity.collectReward();
    return nullptr;
}

static bool HasReward(Contexts& contexts) { return FindReward(contexts); }

static CollectAttributes OriginOf(const CollectRewardComponent& reward) {
    // A reward may come without attributes; default ones then stand in, so callers can read the
    // ids without a check.
    return reward.Attributes ? *reward.Attributes : CollectAttributes();
}

static std::string ParentId(Contexts& contexts) { return OriginOf(*FindReward(contexts)).ParentId; }

static BIAttributes DescribeReward(Contexts& contexts) {
    const CollectRewardComponent& reward = *FindReward(contexts);
    return {{"item_id", OriginOf(reward).SourceId}, {"source", reward.Type}};
}

/// "1/3"
static std::string Progress(Contexts& contexts) {
    for (const GameFlowEntity& entity :
         contexts.gameFlow().GetGroup(GameFlowMatcher::CollectMessageProgress()).entities()) {
        const CollectMessageProgressComponent& message = entity.collectMessageProgress();
        // Several messages may have progress, so the one with the reward's message id is taken.
        // With 1 item collected of 3 it gives "1/3"; with no match, an empty text.
        if (message.MessageId == FindReward(contexts)->MessageId)
            return Format("{0}/{1}", message.AlreadyCollectedItems, message.MessageItemsCount);
    }
    return "";
}

/// Presents, and what is given for an account of another service.
void CollectRewardBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "Collect Popup",
              {
                  {Opened(LobbyPopup::CollectRewardPopup, HasReward), "Show", ParentId, DescribeReward},
                  {Clicked(CollectRewardPopupViewName, CollectRewardPopupView::CollectBtn, HasReward), "Click",
                   Progress, DescribeReward},
              });
    AddEvents(events, contexts, "fb_connect",
              {
                  {Opened(PlatformPopup::FbConnection), "show"},
                  {Clicked(FbConnectionPopupViewName, FbConnectionPopupView::ConnectButton), "click", "connect"},
                  {Clicked(FbConnectionPopupViewName, FbConnectionPopupView::CloseButton), "click", "close"},
                  {Closed(PlatformPopup::FbConnection), "close"},
              });
}

}  // namespace game
