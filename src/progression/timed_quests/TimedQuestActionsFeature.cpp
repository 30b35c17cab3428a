/*
 * Carries out what the player asks of a card: to play its quest or to collect its prize.
 * Collecting holds the wallet and sends a request. Its outcome either completes the card and
 * announces the prize, or releases the wallet and tells the player. After that the quests are
 * taken from the answer or asked for again. Playing picks a board and leads to it by way of the
 * lobby.
 */
#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/TimedQuestCollectedData.h"
#include "backend/records/TimedQuestScreenData.h"
#include "backend/reports/ReportEvent.h"
#include "backend/requests/TimedQuestCollectRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Quests.h"
#include "gameflow/GameStates.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "progression/timed_quests/TimedQuests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

/// The coins fly once the server has paid; else the card is as it was, and may be collected again.
static void Collect(Contexts& contexts, const std::string& key) {
    QuestsContext& quests = contexts.quests();
    // The revision is noted now, before the request goes out. If other quest data is taken while
    // the server answers, this result isn't applied and a new update is requested.
    const auto end = [&, key, take = TakeUnlessOvertaken(quests)](const TimedQuestCollectedData* paid) {
        // The card is searched again by its key, since an update may have destroyed the entity in
        // the meantime.
        if (QuestsEntity* card = FindQuestCard(quests, key)) {
            card->isCollectQuest(false);
            // Also while the server is asked for the others.
            if (paid) card->ReplaceQuestCardState(QuestCardState::Completed);
        }
        if (paid) {
            // The news has an entity of its own, marked for the cleanup at once, so it can be
            // noticed only briefly.
            QuestsEntity& collected = quests.CreateEntity();
            collected.AddTimedQuestCollected(key);
            collected.isReadyToDestroy(true);
        } else {
            // Only a failure gives the wallet back here; after a payment the hold is still in
            // place when this function ends.
            ReleaseWallet(contexts.gameInfo(), WalletHolder::Quest);
            // Its day may be over: then trying again doesn't help.
            ShowInfoBubble(contexts.popup(), "This prize couldn't be collected");
        }
        if (paid && paid->QuestsResult)
            take(*paid->QuestsResult);
        else
            quests.CreateEntity().isRequestTQUpdate(true);
    };
    const auto onAnswer = [end, key](const Request<TimedQuestCollectRequest>& answered) {
        // An answer that wasn't refused can still say that nothing was paid.
        const bool isPaid = !answered.isRefused() && answered.Response.Success;
        if (answered.isRefused())
            Log().Error("Timed quest collect Error: {0}, Code: {1}", answered.Status.Status, answered.Status.Code);
        else if (!isPaid)
            Log().Error("Timed quest collect with questId: {0} failed!", key);
        // The pointer leads into the answer and is good only during this call; end uses it at once
        // and doesn't keep it.
        end(isPaid ? &answered.Response : nullptr);
    };
    // The hold has to be there before the server can pay. Each way of failing, a refusal, an
    // unsuccessful answer or an exception, ends in the release above.
    HoldWallet(contexts.gameInfo(), WalletHolder::Quest);
    contexts.dI()
        .requestManager()
        ->Send(TimedQuestCollectRequest{.QuestId = key})(onAnswer, [end](std::exception_ptr) { end(nullptr); })
        .Forget();
}

static void TellPlay(Contexts& contexts, const CardComponent& quest, const std::string& board) {
    ReportEvent(
        contexts.bI(), "quest_screen", "click", "play",
        {{"questId", quest.Key}, {"questSection", quest.Type}, {"position", quest.Order}, {"locationId", board}});
}

/// Leads through the lobby to the board's card.
static void Play(Contexts& contexts, const QuestsEntity& card) {
    const GameInfoEntity* board = FindQuestBoard(contexts, card);
    if (!board) {
        ShowInfoBubble(contexts.popup(), "Sorry, You don't have suitable board yet.");
        return Log().Error("Player doesn't have suitable board for quest key: {0}", card.card().Key);
    }
    const std::string& index = board->levelInfo().Index;
    contexts.gameInfo().ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, index, false);
    // The index must begin with a number, as "12" gives 12 and a text without one makes stoi
    // throw.
    contexts.gameFlow().ReplacePlayBoardAction(std::stoi(index), true, "");
    TellPlay(contexts, card.card(), index);
    // The state changes last, so that whatever reacts to the lobby finds the board and the play
    // action already set.
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
}

/// What the player does with a card.
void TimedQuestActionsFeature(ecs::Feature& actions, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();

    actions.On("PlayQuestConditionSystem", quests, {QuestsMatcher::PlayQuest()}, [&] {
        // The request holds only a key. It comes to nothing if the card is gone or the player has
        // left the quests screen.
        const QuestsEntity* card = FindQuestCard(quests, quests.playQuest().QuestKey);
        if (card && IsIn(contexts.gameFlow(), GameState::TimedQuests)) Play(contexts, *card);
    });
    // The flag that starts this stays on the card until the outcome is known, and IsReadyToCollect
    // is false for as long.
    actions.On("TQSendTimedQuestCollectSystem", quests, {QuestsMatcher::CollectQuest()},
               [&](const QuestsEntity& card) { Collect(contexts, card.card().Key); });
}

}  // namespace game
