/*
 * Once the quests popup opens, the quests are updated with the flag for seen set, and the backend
 * is then told that the player has seen them.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/QuestAcknowledgedUpdateRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/quests/ClassicQuests.h"

namespace game {

/// The lobby tells of new quests until the player has seen them.
void QuestNotificationFeature(ecs::Feature& notification, Contexts& contexts) {
    OnPopupOpened(notification, "QuestNotificationUpdateAcknowledgeRequestSystem", contexts,
                  {ProgressionPopup::QuestsPopup}, [&] {
                      // While the unlocking is still being announced the player hasn't got to the
                      // quests, so nothing is acknowledged.
                      if (!AreQuestsUnlocked(contexts.gameInfo()) || contexts.gameFlow().isQuestUnlockedEvent()) return;
                      UpdateQuests(contexts, true);
                      Tell(contexts, QuestAcknowledgedUpdateRequest());
                  });
}

}  // namespace game
