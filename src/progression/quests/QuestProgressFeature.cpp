/*
 * Turns news of quest progress into stored progress and popups. News wait as entities in the
 * player data; ShowNext goes through them, and what can't be told yet stays there. For that reason
 * the same function hangs on several events: fresh news, changed quests, a win or collect popup
 * opening, a new game state and the end of the previous progress popup. A second feature gives an
 * empty collect popup three seconds to receive its quests before closing it.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Quests.h"
#include "popups/BriefPopups.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/achievements/Ladder.h"
#include "progression/quests/ClassicQuests.h"

namespace game {

static bool IsWon(QuestType type) {
    return type == QuestType::WinXGames || type == QuestType::WinGammonXTimes || type == QuestType::WinBackgammonXTimes;
}

/// It would tell the player of the victory before the match does.
static bool IsTooEarly(Contexts& contexts, const QuestInfoComponent& quest) {
    // News of a win quest stay back while the match is in Gameplay and the popup of the victory
    // isn't up; other types pass at once.
    return IsWon(TypeOf(quest)) && IsIn(contexts.gameFlow(), GameState::Gameplay) &&
           !IsShowingNow(contexts.popup(), MatchPopup::EndGameYouWon);
}

/// What the player is told comes one after the other. Of what is being handed out they need no other word.
static void ShowNext(Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    for (PlayerDataEntity& news : contexts.playerData().GetGroup(PlayerDataMatcher::QuestProgress()).entities()) {
        // A copy, as the news is destroyed before the key goes to the popup.
        const std::string key = news.questProgress().QuestKey;
        GameInfoEntity* entity = FindQuest(contexts.gameInfo(), key);
        if (!entity || IsTooEarly(contexts, entity->questInfo())) continue;
        // Also a copy: when the news has to wait for a popup below, the stored quest keeps its old
        // progress.
        QuestInfoComponent quest = entity->questInfo();
        // Progress can't fall. With 3 stored, news of 5 gives a from of 3 and a new progress of 5;
        // news of 2 leaves 3 on both sides and so opens no popup.
        const int from = std::exchange(quest.Progress, std::max(quest.Progress, news.questProgress().To));
        const bool isHandedOut = IsReadyToCollect(quest) && IsShowingNow(popups, ProgressionPopup::QuestsCollectPopup);
        // One progress popup at a time: the news stays until that one has closed.
        if (!isHandedOut && GetPopupEntity(popups, ProgressionPopup::QuestProgress)) continue;
        entity->Put(quest);
        news.Destroy();
        if (isHandedOut || quest.Progress == from || IsScoreWaiting(contexts) ||
            !AreQuestsUnlocked(contexts.gameInfo()))
            continue;
        if (PopupEntity* popup = OpenPopup(popups, ProgressionPopup::QuestProgress))
            popup->AddProgressAction(key, from, quest.Progress);
    }
}

/// The popup was opened for quests that this game knows nothing of yet: they have a moment to come.
static void AwaitQuestsToCollectFeature(ecs::Feature& awaiting, Contexts& contexts) {
    constexpr double patience = 3;
    PopupContext& popups = contexts.popup();

    OnPopupOpened(awaiting, "StartCloseQuestsCollectPopupTimerIfNoQuestsToShowSystem", contexts,
                  {ProgressionPopup::QuestsCollectPopup}, [&] {
                      if (IsAnyQuestReady(contexts.gameInfo())) return;
                      // Started before the update, because the handler below ignores quests that
                      // come while no timer runs.
                      StartTimer(contexts.timers(), TimerName::CloseQuestsCollectPopup,
                                 TimeSpan::FromSeconds(patience));
                      UpdateQuests(contexts, false);
                      ShowWaiting(popups, true, {}, "", PopupLayer::Higher);
                  });
    awaiting.On("StopCloseQuestsCollectPopupTimerIfCompletedQuestsReceivedSystem", contexts.gameInfo(),
                {GameInfoMatcher::QuestInfo()}, [&] {
                    if (!IsTimerRunning(contexts.timers(), TimerName::CloseQuestsCollectPopup) ||
                        !IsAnyQuestReady(contexts.gameInfo()))
                        return;
                    CancelTimer(contexts.timers(), TimerName::CloseQuestsCollectPopup);
                    ShowWaiting(popups, false);
                });
    // The view of the popup waits without limit for a quest to collect, so this ends the wait when
    // none came.
    OnTimer(awaiting, "CloseQuestsCollectPopupOnTimerCompletedSystem", contexts, TimerName::CloseQuestsCollectPopup,
            [&] {
                ShowWaiting(popups, false);
                ClosePopup(popups, ProgressionPopup::QuestsCollectPopup);
            });
}

/// Says after a match how far its quests have come, and hands out what they bring.
void QuestProgressFeature(ecs::Feature& progress, Contexts& contexts) {
    auto& pause = progress.Keep<engine::Subscription>();
    const auto showNext = [&] { ShowNext(contexts); };

    progress.On("QuestProgressOpenPopupSystem", contexts.playerData(), {PlayerDataMatcher::QuestProgress()}, showNext);
    // Some news come before their quest.
    progress.On("CheckCanShowProgressSystem", contexts.gameInfo(), {GameInfoMatcher::QuestInfo()}, showNext);
    OnPopupOpened(progress, "ShowWinXGamesProgressWhenYouWonSystem", contexts,
                  {MatchPopup::EndGameYouWon, ProgressionPopup::QuestsCollectPopup}, showNext);
    progress.On("ShowWinXGamesProgressAfterMatchSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, showNext);
    // showNext is a local and goes in by value; pause refers to what the feature keeps. With 2.5
    // seconds of popup and 1 of pause, a second piece of news follows about 3.5 seconds after the
    // first.
    OnPopupClosed(progress, "QuestProgressOpenMultiplePopupSystem", contexts, {ProgressionPopup::QuestProgress},
                  [&, showNext] { pause = engine::Stage::current().After(1, showNext); });
    ClosePopupAfter(progress, "QuestProgressAutoClosePopupSystem", contexts, ProgressionPopup::QuestProgress, 2.5);
    progress.Add(AwaitQuestsToCollectFeature, contexts);
}

}  // namespace game
