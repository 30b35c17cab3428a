/*
 * Decides which section is open on the quests screen and when its explanation appears. Entering
 * the screen opens a tab; if no section is known yet, data is requested and the tab opens when a
 * section arrives. A new tab whose explanation hasn't been acknowledged brings that up too.
 * Leaving the screen removes both.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Quests.h"
#include "gameflow/GameStates.h"
#include "progression/timed_quests/TimedQuests.h"

namespace game {

/// What the player has never seen is introduced first.
static const QuestsEntity* FirstSection(QuestsContext& quests) {
    // If only the weekly explanation is unseen, Weekly is chosen; if both have been seen, Daily.
    // Null if there are no sections.
    const QuestsEntity* first = nullptr;
    for (const TimedQuestSection type : {TimedQuestSection::Daily, TimedQuestSection::Weekly}) {
        const QuestsEntity* section = GetSection(quests, type);
        if (section && !section->isInfoAcknowledged()) return section;
        if (!first) first = section;
    }
    return first;
}

/// The open section, and the page that explains it.
void TimedQuestScreenFeature(ecs::Feature& screen, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    const auto open = [&] {
        // New data must not move the player away from the tab that is already open.
        if (IsNotIn(contexts.gameFlow(), GameState::TimedQuests) || quests.hasActiveTab()) return;
        if (const QuestsEntity* section = FirstSection(quests)) quests.ReplaceActiveTab(section->section().Section);
    };

    screen.On("TQActivateTabOnScreenOpenSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&, open] {
        if (IsIn(contexts.gameFlow(), GameState::TimedQuests)) {
            open();
            // They couldn't be had before.
            if (!quests.hasActiveTab()) quests.CreateEntity().isRequestTQUpdate(true);
            return;
        }
        // Without this, open would do nothing on the next visit and the old tab would remain.
        if (quests.hasActiveTab()) quests.RemoveActiveTab();
        if (quests.hasCurrentlyViewedInfo()) quests.RemoveCurrentlyViewedInfo();
    });
    screen.On("TQActivateTabOnFirstSectionSystem", quests, {QuestsMatcher::Section()}, open);
    screen.On("TQOpenInfoPopupForTheFirstTimeShowSectionSystem", quests, {QuestsMatcher::ActiveTab()}, [&] {
        // The tab may already have been removed when this runs.
        const QuestsEntity* section = quests.hasActiveTab() ? GetSection(quests, quests.activeTab().Type) : nullptr;
        if (section && !section->isInfoAcknowledged()) quests.ReplaceCurrentlyViewedInfo(section->section().Section);
    });
}

}  // namespace game
