/*
 * Turns news of progress into updated cards and popups, one popup at a time. Each piece of news is
 * an entity with a ProgressAction. Release marks it as ready once its card is known and it gives
 * no victory away, and OpenNext spends the first ready one on a popup. News that was held back is
 * tried again when the victory popup opens or the game state changes, and each closed popup brings
 * the next.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/Quests.h"
#include "gameflow/GameStates.h"
#include "popups/BriefPopups.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/timed_quests/TimedQuests.h"

namespace game {

static auto News(QuestsContext& quests) { return quests.GetGroup(QuestsMatcher::ProgressAction()).entities(); }

static bool IsWon(TimedQuestType type) {
    return type == TimedQuestType::WinXGames || type == TimedQuestType::WinGammonXTimes ||
           type == TimedQuestType::WinBackgammonXTimes;
}

/// It would tell the player of the victory before the match does.
static bool IsTooEarly(Contexts& contexts, const QuestsEntity& card) {
    // News of WinXGames that comes during Gameplay waits until EndGameYouWon is showing; a quest
    // of a type not listed in IsWon is never held back here.
    return IsWon(card.card().QuestType) && IsIn(contexts.gameFlow(), GameState::Gameplay) &&
           !IsShowingNow(contexts.popup(), MatchPopup::EndGameYouWon);
}

static void Release(Contexts& contexts, QuestsEntity& news) {
    const QuestsEntity* card = FindQuestCard(contexts.quests(), news.progressAction().QuestKey);
    // Without a card the news stays as it is and gets another chance with the next releaseAll.
    // Spent news isn't marked again.
    if (card && !news.isReadyToDestroy() && !IsTooEarly(contexts, *card)) news.isReadyToShowProgress(true);
}

static void OpenNext(Contexts& contexts) {
    // The news isn't lost: the closing of the open popup calls this again.
    if (GetPopupEntity(contexts.popup(), ProgressionPopup::TimedQuestProgress)) return;
    for (QuestsEntity& news : News(contexts.quests())) {
        if (!news.isReadyToShowProgress() || news.isReadyToDestroy()) continue;
        // Marked before anything opens, so the same news can't be shown twice and the cleanup
        // removes it.
        news.isReadyToDestroy(true);
        // While the feature is locked, news is used up without a popup and the loop goes on to the
        // next.
        if (contexts.quests().isFeaturedLocked()) continue;
        if (PopupEntity* popup = OpenPopup(contexts.popup(), ProgressionPopup::TimedQuestProgress))
            popup->Put(news.progressAction());
        return;
    }
}

/// Says after a match how far its quests have come, one after the other.
void TimedQuestProgressFeature(ecs::Feature& progress, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    const auto releaseAll = [&] {
        for (QuestsEntity& news : News(quests)) Release(contexts, news);
    };

    progress.On("TQUpdateCardOnProgressSystem", quests, {QuestsMatcher::ProgressAction()},
                [&](const QuestsEntity& news) {
                    QuestsEntity* card = FindQuestCard(quests, news.progressAction().QuestKey);
                    if (!card) return;
                    // To is the new total and not an increase: with a cap of 5, a To of 3 only
                    // changes the card, while 5 also asks the server.
                    card->ReplaceProgress(news.progressAction().To);
                    // Only the server says that it can be collected.
                    if (news.progressAction().To >= card->card().ProgressCap)
                        quests.CreateEntity().isRequestTQUpdate(true);
                });
    progress.On("TQCheckCanShowProgressSystem", quests, {QuestsMatcher::ProgressAction()},
                [&](QuestsEntity& news) { Release(contexts, news); });
    // From now on IsTooEarly lets news of victories through.
    OnPopupOpened(progress, "TQShowWinXGamesProgressWhenYouWonSystem", contexts, {MatchPopup::EndGameYouWon},
                  releaseAll);
    // Leaving Gameplay frees the news as well, for matches that end without the victory popup.
    progress.On("TQShowWinXGamesProgressAfterMatchSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()},
                releaseAll);

    const auto openNext = [&] { OpenNext(contexts); };
    progress.On("TQProgressOpenMultiplePopupSystem", quests, {QuestsMatcher::ReadyToShowProgress()}, openNext);
    OnPopupClosed(progress, "TQProgressOpenNextPopupSystem", contexts, {ProgressionPopup::TimedQuestProgress},
                  openNext);
    // Closing by itself sets off openNext, so several pieces of news play through without the
    // player's help.
    ClosePopupAfter(progress, "TQProgressAutoClosePopupSystem", contexts, ProgressionPopup::TimedQuestProgress, 2.5);
}

}  // namespace game
