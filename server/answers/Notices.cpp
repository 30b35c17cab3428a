/*
 * Deals with notifications in three places. The configuration switches on the topics that the
 * player can consent to, the end of a match wishes for the popup that asks for consent, and a
 * stored message can be fetched as if the player had opened the game by it. That message is put
 * into the player's Notice by a command and leaves it with the first request.
 */
#include "backend/records/ConfigSignature.h"
#include "backend/records/NotificationConsent.h"
#include "backend/records/Popups.h"
#include "platform/notifications/PracticeNoticeRequest.h"
#include "practice/Notice.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Flow.h"
#include "server/answers/Results.h"

namespace game::practice {

static const ConfigPart topics([](Call&, ConfigSignature& config) {
    // Popups is dereferenced here, so it has to exist before this part runs.
    config.Popups->NotificationConsent = std::make_shared<NotificationConsent>();
    config.Popups->NotificationConsent->IsNewBoardsEnabled = true;
    config.Popups->NotificationConsent->IsFreeCoinsEnabled = true;
    config.Popups->NotificationConsent->IsRibbonEnabled = true;
});

// The result isn't looked at: the wish is made after a win and after a loss alike.
static const ResultPart match("notifications", [](PracticeServer&, Player& player, const MatchResult&) {
    Wish(player, "ConsentPopup");
});

/// Each opens the game once.
static const Answer<PracticeNoticeRequest> notice([](Call& call, const PracticeNoticeRequest&) {
    // Takes the payload and leaves an empty one in the same step, so a second request gets
    // nothing.
    return PracticeNotice{std::exchange(call.player->Get<Notice>().Payload, {})};
});

static const Command send("notice {\"l\":\"pipvale://open?coupon=1\"}",
                          "the player comes back by this message at the next start or from elsewhere",
                          [](PracticeServer&, Player& player, const Command::Words& words) {
                              // The words are joined again because a payload may contain spaces. A
                              // payload that wasn't fetched yet is replaced.
                              player.Get<Notice>().Payload = Command::Join(words);
                          });

}  // namespace game::practice
