/*
 * Carries out what the player does with a note on the quests' board. Playing picks a board from
 * local data, while collecting and replacing wait for the server's answer before they touch the
 * quest, and then ask for a fresh list. The question whether a quest may be replaced lives in two
 * components of the player's data: ReplaceQuestPressed holds the key, CanReplaceQuest the answer.
 * AskToReplaceQuest sets the first, QuestReplaceFeature asks and sets the second, and KeepQuests
 * clears both.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/CanReplaceQuestData.h"
#include "backend/records/QuestCollectedData.h"
#include "backend/records/QuestsData.h"
#include "backend/records/ReplaceQuestData.h"
#include "backend/reports/ReportEvent.h"
#include "backend/requests/CanReplaceQuestRequest.h"
#include "backend/requests/QuestCollectRequest.h"
#include "backend/requests/ReplaceQuestRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/scene/Stage.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Quests.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/Decide.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/quests/ClassicQuests.h"
#include "util/Logger.h"

namespace game {

/// The dearest of the server's choice, else by the player's bet. Null if none is open to the player.
static const GameInfoEntity* FindBoard(Contexts& contexts, const QuestInfoComponent& quest) {
    PlayerDataContext& player = contexts.playerData();
    const int level = PlayerProfile(player).level().Value;
    // A quest that names no locations leaves the choice to the bet the player prefers.
    if (quest.Locations.empty())
        return GetQuestPreferredLevel(contexts.gameInfo(), quest.MinBet, GetQuestPreferredBet(player, quest.MinBet),
                                      level);
    const GameInfoEntity* best = nullptr;
    for (const int location : quest.Locations) {
        const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), std::to_string(location));
        // Special boards and those locked at the player's level are passed over. With >= the later
        // of two equal bets wins: of open boards with 100, 500 and 500 the third is taken.
        if (board && IsQuestLevel(board->levelInfo()) && !board->levelInfo().IsSpecial &&
            IsLevelUnlocked(*board, level) && (!best || board->levelInfo().Bet >= best->levelInfo().Bet))
            best = board;
    }
    return best;
}

static void TellPlay(Contexts& contexts, std::string_view quest, const std::string& board) {
    ReportEvent(contexts.bI(), "Quests popup", "Click", "play",
                {{"questId", std::string(quest)}, {"locationId", board}});
}

void PlayQuest(Contexts& contexts, std::string_view key) {
    const GameInfoEntity* quest = FindQuest(contexts.gameInfo(), key);
    if (!quest) return;
    const GameInfoEntity* board = FindBoard(contexts, quest->questInfo());
    if (!board) {
        Log().Error("Player doesn't have suitable board for quest id: {0}", key);
        ShowInfoBubble(contexts.popup(), "Sorry, You don't have suitable board yet.");
        return;
    }
    // The index has to begin with a number, since std::stoi below throws otherwise.
    const std::string& index = board->levelInfo().Index;
    contexts.gameInfo().ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, index, false);
    contexts.gameFlow().ReplacePlayBoardAction(std::stoi(index), true, "");
    TellPlay(contexts, key, index);
    ClosePopup(contexts.popup(), ProgressionPopup::QuestsPopup);
}

/// What is paid leaves the board at once; its note lets the coins fly.
void CollectQuest(Contexts& contexts, std::string_view key) {
    // The key is copied because the view passed in may be gone when the answer comes. This is the
    // way out for a refusal as well as for a failed request: the wallet is let go and the list is
    // asked for again.
    const auto update = [&, key = std::string(key)] {
        Log().Warning("Wrong attempt to make Collect with quest id: {0}", key);
        ReleaseWallet(contexts.gameInfo(), WalletHolder::Quest);
        UpdateQuests(contexts, true);
    };
    // It holds its own copy of update, a local that ends with this call.
    const auto end = [&, update, key = std::string(key)](const QuestCollectedData& answer) {
        if (answer.Status != "ok") return update();
        // Destroying the entity is what sets off the note's payout. In that case the wallet stays
        // held beyond this callback; if the quest has already gone, nothing is left here to set
        // off, so the hold ends at once.
        if (GameInfoEntity* quest = FindQuest(contexts.gameInfo(), key))
            quest->Destroy();
        else
            ReleaseWallet(contexts.gameInfo(), WalletHolder::Quest);
        UpdateQuests(contexts, true);
    };
    // The wallet is held only when Decide returns true, so a request that wasn't taken up leaves
    // no hold behind.
    if (Decide(contexts, QuestCollectRequest{.QuestId = std::string(key)}, end, update))
        HoldWallet(contexts.gameInfo(), WalletHolder::Quest);
}

void AskToReplaceQuest(Contexts& contexts, std::string_view key) {
    // The previous answer has to go first, or it would be shown on the newly pressed quest at
    // once.
    KeepQuests(contexts);
    contexts.playerData().ReplaceReplaceQuestPressed(std::string(key));
}

void ReplaceQuest(Contexts& contexts, std::string_view key) {
    // The question is closed before the request goes out, so the confirmation is hidden while the
    // server decides.
    KeepQuests(contexts);
    AskAndWait(contexts, ReplaceQuestRequest{.QuestId = std::string(key)},
               [&, key = std::string(key)](const auto* answer) {
                   // Passing the key lets the new quest take over the old one's entity, so its
                   // note changes instead of leaving. A missing answer and a refusal both end in
                   // the bubble below and differ only in the log.
                   if (answer && answer->Success && answer->Result) {
                       TakeQuests(contexts, *answer->Result, key);
                       return UpdateQuests(contexts, true);
                   }
                   Log().Warning(answer ? "Wrong attempt to make ReplaceQuestRequest with quest key {0}"
                                        : "Error happened during making ReplaceQuestRequest with quest key {0}",
                                 key);
                   ShowFailureBubble(contexts.popup());
               });
}

void KeepQuests(Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    // Each is tested by itself: until the server has answered, there is a pressed quest without an
    // answer.
    if (player.hasReplaceQuestPressed()) player.RemoveReplaceQuestPressed();
    if (player.hasCanReplaceQuest()) player.RemoveCanReplaceQuest();
}

/// One question at a time. Who can't replace a quest today is told so for a moment.
void QuestReplaceFeature(ecs::Feature& replace, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    // Both are kept by the feature because the callbacks refer to them long after this function
    // has returned.
    auto& isAsking = replace.Keep<bool>();
    auto& hiding = replace.Keep<engine::Subscription>();
    const auto take = [&](const CanReplaceQuestData* answer) {
        // This comes before any return, or else a dropped answer would block all later questions.
        isAsking = false;
        // The player has changed their mind while the question was under way, so the answer is
        // dropped.
        if (!player.hasReplaceQuestPressed()) return;
        if (!answer || answer->Status != "ok") {
            Log().Warning("Wrong attempt to make CanQuestReplaceSystem");
            KeepQuests(contexts);
            return ShowFailureBubble(contexts.popup());
        }
        player.ReplaceCanReplaceQuest(answer->Success, answer->FreeReplacements, answer->FreeReplacementsLeft);
        // A refusal stays for 3 seconds. A permission stays until the player confirms, declines or
        // presses another quest.
        if (!answer->Success) hiding = engine::Stage::current().After(3, [&] { KeepQuests(contexts); });
    };
    replace.On("CanQuestReplaceSystem", player, {PlayerDataMatcher::ReplaceQuestPressed()}, [&, take] {
        // Ends the countdown of an earlier refusal, which would otherwise close the new question
        // too soon.
        hiding.End();
        // The exchange sets the flag and yields its old value, so a second press while waiting
        // sends nothing. The request names no quest, so the one answer serves whichever quest is
        // pressed when it arrives.
        if (!std::exchange(isAsking, true)) AskAndWait(contexts, CanReplaceQuestRequest(), take);
    });
}

}  // namespace game
