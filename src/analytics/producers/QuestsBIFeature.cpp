/*
 * Reports how the player gets to the quests popup and closes it, as one table. Each row requires
 * quests to be configured and enabled, and the quest-unlocked flag then splits the rows. While it
 * is set, a tap on the show button of the unlocked view counts as "Show"; otherwise the opening of
 * the popup does.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "popups/ProgressionPopup.h"
#include "views/QuestUnlockedView.h"
#include "views/QuestsPopupView.h"

namespace game {

/// When quests have just been unlocked, the way to the board counts, not the board itself.
static Condition AreQuests(bool justUnlocked) {
    // The flag is captured by value, since the condition runs long after this call has returned.
    return [justUnlocked](Contexts& contexts) {
        GameInfoContext& gameInfo = contexts.gameInfo();
        return gameInfo.hasQuestsConfig() && gameInfo.questsConfig().IsQuestsEnabled &&
               contexts.gameFlow().isQuestUnlockedEvent() == justUnlocked;
    };
}

static BIAttributes DescribeSource(Contexts& contexts) {
    // Both keys are sent even without a source. A source may also lack the optional info, which
    // then gets the same "no info" text.
    if (!contexts.gameFlow().hasSourceOfGoToAction()) return {{"source", "no source"}, {"info", "no info"}};
    const auto& [source, info] = contexts.gameFlow().sourceOfGoToAction();
    return {{"source", source}, {"info", info ? BIAttributes::Value(*info) : "no info"}};
}

/// The quest board.
void QuestsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    // This route has one possible source, so it is fixed here and not read from the game flow.
    const auto describeUnlocked = [](Contexts&) {
        return BIAttributes{{"source", ActionSource::QuestsUnlock}, {"info", "no info"}};
    };
    AddEvents(events, contexts, "Quests popup",
              {
                  {Opened(ProgressionPopup::QuestsPopup, AreQuests(false)), "Show", "", DescribeSource},
                  {Clicked(QuestUnlockedViewName, QuestUnlockedView::ShowButton, AreQuests(true)), "Show", "",
                   describeUnlocked},
                  {Clicked(QuestsPopupViewName, QuestsPopupView::CloseButton, AreQuests(false)), "Click", "close"},
              });
}

}  // namespace game
