/*
 * Reports timed quests: the lobby button, the quest screen, its cards and the info popup. Taps go
 * through event tables, whose descriptions read the quests context when an event is sent. The
 * opening of the screen has no popup to watch, so it hangs on the game state instead and is sent
 * by ReportScreen. Cards are found by the id of the touched view, and a tap without a matching
 * card is dropped.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Quests.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "gameinfo/FeatureSwitches.h"
#include "progression/timed_quests/TimedQuests.h"
#include "util/Logger.h"
#include "views/DailyQuestCardView.h"
#include "views/TimedQuestsInfoPopupView.h"
#include "views/TimedQuestsLobbyButtonView.h"
#include "views/TimedQuestsScreenView.h"
#include "views/TopQuestCardView.h"
#include "views/WeeklyQuestCardView.h"

namespace game {

// Any section other than weekly counts as "daily".
static const char* Name(TimedQuestSection section) { return section == TimedQuestSection::Weekly ? "weekly" : "daily"; }

static const char* OpenPage(Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    // The tab component may not be there yet; the daily page is assumed until it is.
    return quests.hasActiveTab() ? Name(quests.activeTab().Type) : "daily";
}

static BIAttributes DescribePage(Contexts& contexts) { return {{"Page", OpenPage(contexts)}}; }

// Reads the section whose info is being viewed, which is stored apart from the active tab, so the
// two may differ.
static BIAttributes DescribeInfo(Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    return {{"Page", quests.hasCurrentlyViewedInfo() ? Name(quests.currentlyViewedInfo().Type) : "daily"}};
}

// The first match wins, so the order ranks the places. With an end-of-match flow during app launch
// the answer is "End_game", not "ALF", and the game state is looked at only when neither applies.
static const char* CollectPlace(Contexts& contexts) {
    if (contexts.gameplay().hasEndMatchFlow()) return "End_game";
    if (contexts.gameFlow().isAppLaunchInProgress()) return "ALF";
    return IsIn(contexts.gameFlow(), GameState::TimedQuests) ? "Timed_Quests_screen" : "none";
}

// As the condition of the collect rows, this stops the event and leaves a warning in the log when
// the card is unknown.
static bool HasCard(const Moment& moment) {
    const bool isThere = FindQuestCard(moment.contexts.quests(), moment.touch->ViewId);
    if (!isThere)
        Log().Warning("[SendQuestCollectButtonClickBIEventSystem]: TimedQuest with key {0} not found!",
                      moment.touch->ViewId);
    return isThere;
}

// Dereferences the card without a check, so a row that uses this needs HasCard as its condition.
static BIAttributes DescribeCard(const Moment& moment) {
    const CardComponent& card = FindQuestCard(moment.contexts.quests(), moment.touch->ViewId)->card();
    return {{"questId", card.Key},
            {"questSection", card.Type},
            {"position", card.Order},
            {"collect_place", CollectPlace(moment.contexts)}};
}

// Stands where other rows have a fixed name: while the feature is locked the tap counts as
// "tool_tip", otherwise as "quest_screen".
static std::string WhereButtonLeads(Contexts& contexts) {
    return contexts.quests().isFeaturedLocked() ? "tool_tip" : "quest_screen";
}

// Must run after the page has been chosen. Called right on entering the state, OpenPage would give
// the tab from before, or "daily" if there was none.
static void ReportScreen(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (!IsTimedQuestsFeatureOn(contexts.gameInfo())) return;
    ReportEvent(
        contexts.bI(), "quest_screen", "show", "quest_screen_page",
        {{"origin", gameFlow.hasSourceOfGoToAction() ? ToText(gameFlow.sourceOfGoToAction().ActionSource) : "unknown"},
         {"impression", OpenPage(contexts)}});
}

/// Quests of the day and of the week.
void TimedQuestsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    // The three kinds of card differ in view and button only; condition and description stay
    // together here, because the one protects the other.
    const auto collect = [](int view, int button) {
        return EventRow{Clicked(view, button, HasCard), "click", "collect", DescribeCard};
    };
    AddEvents(events, contexts, "quest_button",
              {{Clicked(TimedQuestsLobbyButtonViewName, TimedQuestsLobbyButtonView::TimedQuestsButton), "click",
                WhereButtonLeads}});
    AddEvents(
        events, contexts, "quest_screen",
        {
            {Clicked(TimedQuestsScreenViewName, TimedQuestsScreenView::InfoButton), "click", "info", DescribePage},
            {Clicked(TimedQuestsScreenViewName, TimedQuestsScreenView::Close), "click", "close", DescribePage},
            collect(DailyQuestCardViewName, DailyQuestCardView::CollectButton),
            collect(WeeklyQuestCardViewName, WeeklyQuestCardView::CollectButton),
            collect(TopQuestCardViewName, TopQuestCardView::CollectButton),
        });
    AddEvents(events, contexts, "quest_info",
              {{Clicked(TimedQuestsInfoPopupViewName, TimedQuestsInfoPopupView::CloseInfoButton), "click", "got_it",
                DescribeInfo}});
    // Its page opens later in this frame.
    OnGameState(events, "SendTimedQuestsScreenOpenBIEventSystem", contexts, GameState::TimedQuests,
                [&] { engine::Stage::current().After(0, [&] { ReportScreen(contexts); }).Forget(); });
}

}  // namespace game
