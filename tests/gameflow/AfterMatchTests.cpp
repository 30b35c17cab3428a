/*
 * Follows the time from the end of a match to the next step: result, quests, celebrations, and the
 * buttons that lead home or into another match. The fixture sits a player at a finished match, and
 * EndMatch starts the flow at Init, from where the rules go on to Ended, with stops for an
 * achieved item or for quests. Popups have no views here, so Show marks them as showing and
 * attaches a result. Clicks and taps are put into the input context as entities, and the effects
 * are read from the other contexts.
 */
#include "app/Timers.h"
#include "contexts/BI.h"
#include "contexts/Backend.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Timers.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/ProgressionPopup.h"
#include "resources/ISoundManager.h"
#include "views/YouLostPopupView.h"
#include "views/YouWonPopupView.h"

namespace game {

using namespace ViewsLookup::YouWonPopupView;

FeatureRules EndGamePopupSrInputFeature, InputFeature;

class SoundManagerMock : public ISoundManager {
public:
    using Clip = engine::SoundClipPtr;

    MOCK_METHOD(void, SetVolume, (float, float), (override));
    MOCK_METHOD(void, PlayOnce, (const Clip&, SoundGroup, std::optional<float>), (override));
    MOCK_METHOD(void, PlayOnce, (const std::string&, SoundGroup, std::optional<float>), (override));
    MOCK_METHOD(engine::AudioSource*, Play, (const Clip&, SoundGroup, bool, bool, float), (override));
    MOCK_METHOD(engine::AudioSource*, Play, (const std::string&, SoundGroup, bool, bool, float), (override));
    MOCK_METHOD(void, ReleaseAudioSource, (engine::AudioSource*, bool), (override));
    MOCK_METHOD(engine::AudioSource&, GetAudioSource, (SoundGroup), (override));
};

class AfterMatchTests : public GameFlowTests {
protected:
    AfterMatchTests() {
        // The rules get their sounds from this holder, so it is filled before they are added and
        // initialized.
        contexts.dI().ReplaceSoundManagerHolder(&sounds);
        systems.Add(InputFeature, contexts);
        systems.Initialize();
        // The wallet holds exactly the bet of 100, so one more match can just be paid for.
        CreatePlayerProfileEntity(contexts.playerData(), 1007).ReplaceWallet(100);
        LevelInfoComponent level;
        level.Index = "10";
        level.Bet = 100;
        gameplay.CreateEntity().Put(level);
        gameplay.ReplaceMatch(77, MatchStatus::Finished, {}, false);
        Enter(GameState::Gameplay);
    }

    // The player, 1007, wins 200. With quests the flow stops to collect them before it reaches
    // Ended.
    void EndMatch(bool withQuests) {
        gameplay.ReplaceMatchResult(1007, 200, 0, 1, 0, 10, true, withQuests, MatchWinType::Normal,
                                    EndGameReason::NormalFinish);
        gameplay.ReplaceEndMatchFlow(EndMatchState::Init);
    }
    bool IsResultAsked() { return gameplay.GetGroup(GameplayMatcher::ReadyToShowMatchResult()).count() > 0; }
    bool IsIn(EndMatchState state) { return game::IsIn(gameplay, state); }

    // Opens a popup as if its view had come up. OpenPopup alone leaves it waiting to be shown,
    // which is a case of its own below.
    PopupEntity& Show(PopupAlias alias, MatchWinType type = MatchWinType::Normal) {
        PopupEntity& popup = *OpenPopup(contexts.popup(), alias);
        popup.isPopupShowing(true);
        MatchResultPopupComponent result;
        result.WinType = type;
        popup.Put(result);
        return popup;
    }
    void Click(int view, int element) {
        // Rules react to the entity during the next step, which Click takes at once.
        contexts.input().CreateEntity().AddInputEvent(view, "", element, InputEventType::PointerClick, nullptr);
        Step();
    }
    void ClickWon(int element) { Click(ViewsLookup::YouWonPopupViewName, element); }
    void ClickLost(int element) { Click(ViewsLookup::YouLostPopupViewName, element); }

    auto Events() { return contexts.bI().GetGroup(BIMatcher::BIEvent()); }

    GameplayContext& gameplay = contexts.gameplay();
    testing::NiceMock<SoundManagerMock> sounds;
};

TEST_F(AfterMatchTests, TheResultFollowsTheMatchAndThenItsButtons) {
    EndMatch(false);
    // The first step ends the flow, and the request for the result follows only in the second.
    Step();
    EXPECT_TRUE(IsIn(EndMatchState::Ended));
    Step();
    EXPECT_TRUE(IsResultAsked());
}

TEST_F(AfterMatchTests, QuestsAreCollectedBeforeTheButtonsShow) {
    EndMatch(true);
    Step(.2);
    EXPECT_TRUE(IsResultAsked());
    Show(MatchPopup::YouLost);
    // The quests come by themselves between 1.8 and 2.8 seconds after the result is up.
    Step(1.8);
    EXPECT_FALSE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    Step(1);
    EXPECT_TRUE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    EXPECT_TRUE(IsIn(EndMatchState::QuestsReadyToCollect));
    TellClosed(ProgressionPopup::QuestsCollectPopup);
    EXPECT_TRUE(IsIn(EndMatchState::Ended));
}

TEST_F(AfterMatchTests, ATapOnTheResultLeadsOnToTheQuests) {
    EndMatch(true);
    Step(.2);
    Show(MatchPopup::YouLost);
    // A tap anywhere saves the wait: the quests open in the very next step.
    contexts.input().CreateEntity().AddMouseUp(-1, -1);
    Step();
    EXPECT_TRUE(IsOpen(ProgressionPopup::QuestsCollectPopup));
}

TEST_F(AfterMatchTests, NothingOpensOnceThePlayerHasLeft) {
    EndMatch(true);
    // The player leaves while the flow is under way, and the three seconds after that would have
    // been enough for the quests to open.
    Step(1);
    Enter(GameState::Lobby);
    gameplay.Reset();
    Step(3);
    EXPECT_FALSE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    gameplay.ReplaceEndMatchFlow(EndMatchState::Init);
    Step();
    EXPECT_TRUE(IsIn(EndMatchState::Init)) << "the steps rest outside a match";
}

TEST_F(AfterMatchTests, AnAchievedItemComesFirst) {
    OpenPopup(contexts.popup(), ProgressionPopup::VirtualItemAchieved);
    EndMatch(false);
    // There is no time limit on this stop; only closing the item's popup moves the flow on.
    Step(6);
    EXPECT_TRUE(IsIn(EndMatchState::ShowAchievedItem)) << "however long the player looks at it";
    EXPECT_FALSE(IsResultAsked());
    TellClosed(ProgressionPopup::VirtualItemAchieved);
    Step(.2);
    EXPECT_TRUE(IsResultAsked());
}

TEST_F(AfterMatchTests, TheVictorySoundsAsGreatAsItIs) {
    const std::pair<MatchWinType, std::string> cases[] = {{MatchWinType::Normal, "bg_win"},
                                                          {MatchWinType::Gammon, "bg_win_gammon"},
                                                          {MatchWinType::Backgammon, "bg_win_backgammon"}};
    for (const auto& [type, sound] : cases) {
        // PlayOnce has two overloads, and the typed matcher picks the one that takes a name.
        EXPECT_CALL(sounds, PlayOnce(testing::Matcher<const std::string&>(sound), SoundGroup::SoundEffect, testing::_));
        PopupEntity& popup = Show(MatchPopup::EndGameYouWon, type);
        InputEntity& shown = contexts.input().CreateEntity();
        // The sound goes with the popup's opening animation, and its name follows from the win
        // type in the popup's result.
        shown.AddUiPopupPlayAnimation(MatchPopup::EndGameYouWon, PopupLayer::Top);
        Step();
        // Both go before the next round, so that only one popup with one win type is there.
        shown.Destroy();
        popup.Destroy();
    }
}

TEST_F(AfterMatchTests, GoingHomeWaitsForThePopupToClose) {
    contexts.matching().ReplaceMatchingFlow(MatchingState::Active);
    Show(MatchPopup::EndGameYouWon);
    // While this timer runs the button does nothing; the same click works once it is gone.
    TimersEntity& search = StartTimer(contexts.timers(), TimerName::MatchingTimeOut, TimeSpan::FromSeconds(30));
    ClickWon(BackToLobbyButton);
    EXPECT_TRUE(IsOpen(MatchPopup::EndGameYouWon)) << "somebody else is being looked for";
    search.Destroy();
    ClickWon(BackToLobbyButton);
    EXPECT_FALSE(IsOpen(MatchPopup::EndGameYouWon));
    EXPECT_TRUE(contexts.popup().endMatchBackToLobbyProcess().IsWinning);
    // One click closes the popup, notes that the winner goes home, lets matching take its next
    // step and records the button.
    EXPECT_EQ(contexts.matching().GetGroup(MatchingMatcher::ReadyToNextFlowStep()).count(), 1);
    EXPECT_EQ(Events().single()->bIEventSubType().Value, "BackToLobbyButton");
}

TEST_F(AfterMatchTests, APopupThatCannotBeShownHoldsNobody) {
    for (const PopupAlias alias : {MatchPopup::YouLost, MatchPopup::DoubleOrNothingOffer}) {
        Enter(GameState::Gameplay);
        EndMatch(false);
        // Opened but not marked as showing, unlike with Show.
        OpenPopup(contexts.popup(), alias);
        // As long as the popup is still wanted the match is not left, even after five seconds;
        // once it is closed, the lobby follows within 1.5.
        Step(5);
        EXPECT_TRUE(game::IsIn(gameFlow, GameState::Gameplay));
        ClosePopup(contexts.popup(), alias);
        Step(1.5);
        EXPECT_TRUE(game::IsIn(gameFlow, GameState::Lobby));
    }
}

TEST_F(AfterMatchTests, PlayingAgainAsksTheOpponentOnceInTwoSeconds) {
    PopupEntity& popup = Show(MatchPopup::YouLost, MatchWinType::Gammon);
    ClickLost(PlayAgainButton);
    EXPECT_EQ(contexts.backend().count(), 1) << "the call to the match's server";
    // The result is updated in place: the sending mark is added and the win type is kept, or the
    // popup would show the wrong victory.
    EXPECT_TRUE(popup.matchResultPopup().IsSendingRequest && popup.isPopupUpdated());
    EXPECT_EQ(popup.matchResultPopup().WinType, MatchWinType::Gammon);
    // Too soon after the first click, so it is ignored. After 2.2 seconds the same click counts
    // and takes the board's index, "10", along.
    ClickLost(PlayWithNewOpponentButton);
    EXPECT_FALSE(gameFlow.hasRestartMatching());
    Step(2.2);
    ClickLost(PlayWithNewOpponentButton);
    EXPECT_EQ(gameFlow.restartMatching().LocationId, "10");
}

TEST_F(AfterMatchTests, AnotherMatchNeedsTheCoinsForIt) {
    // One coin short of the bet of 100.
    PlayerProfile(contexts.playerData()).ReplaceWallet(99);
    Show(MatchPopup::EndGameYouWon);
    ClickWon(PlayAgainButton);
    GameFlowEntity* shortage = gameFlow.GetGroup(GameFlowMatcher::NotEnoughCoins()).single();
    ASSERT_TRUE(shortage);
    EXPECT_EQ(shortage->notEnoughCoins().CoinsRequired, 100);
    EXPECT_EQ(shortage->oOCCallPoint().OutOfCoinsSituation, "'Play again' in 'You won' popup.");
    // The shortage comes instead of the request: nothing is sent to the server and no click is
    // recorded.
    EXPECT_EQ(contexts.backend().count() + Events().count(), 0);
}

TEST_F(AfterMatchTests, NewsOfTheOpponentReachTheResultOrWaitForIt) {
    systems.Add(EndGamePopupSrInputFeature, contexts);
    // No result is open yet, so the offer is kept in the gameplay context.
    contexts.backend().CreateEntity().isPlayAgainReceived(true);
    Step();
    EXPECT_TRUE(gameplay.isOpponentPlayAgainOffer());

    PopupEntity& popup = Show(MatchPopup::YouLost, MatchWinType::Gammon);
    contexts.backend().CreateEntity().isOnOpponentLeft(true);
    Step();
    EXPECT_TRUE(popup.matchResultPopup().IsOppoenentLeft && popup.isPopupUpdated());
    EXPECT_EQ(popup.matchResultPopup().WinType, MatchWinType::Gammon);
    // An open popup takes the news itself, and nothing is kept for later.
    EXPECT_FALSE(gameplay.isOpponentLeft());

    contexts.backend().CreateEntity().Put(OnMatchStartComponent());
    Step();
    EXPECT_FALSE(IsOpen(MatchPopup::YouLost)) << "the next match has begun";
}

TEST_F(AfterMatchTests, DoubleOrNothingStakesWhatWasWon) {
    Show(MatchPopup::EndGameYouWon);
    EndMatch(false);
    ClickWon(DoubleOrNothingButton);
    // The stake is the 200 from EndMatch, not the bet of 100.
    EXPECT_EQ(gameplay.doubleOrNothingBet().Coins, 200);
    // The popup closes without starting the way back to the lobby, since the player stays for the
    // next round.
    EXPECT_FALSE(IsOpen(MatchPopup::EndGameYouWon) || contexts.popup().hasEndMatchBackToLobbyProcess());
}

TEST_F(AfterMatchTests, LevelsAreCelebratedOneAfterTheOther) {
    gameplay.ReplaceMatch(77, MatchStatus::Started, {}, false);
    // The higher level is asked for first, yet 7 is shown before 8: the order follows the level,
    // not the request.
    gameFlow.CreateEntity().AddShowLevelUp(8, 80);
    gameFlow.CreateEntity().AddShowLevelUp(7, 70);
    Step();
    EXPECT_FALSE(IsOpen(MatchPopup::LevelUp)) << "the clock runs";
    gameplay.ReplaceMatch(77, MatchStatus::Finished, {}, false);
    Step();
    for (const int level : {7, 8}) {
        PopupEntity* popup = GetPopupEntity(contexts.popup(), MatchPopup::LevelUp);
        ASSERT_TRUE(popup && popup->popupRequest().Show);
        EXPECT_EQ(popup->levelUpPopup().Level, level);
        EXPECT_EQ(popup->levelUpPopup().BonusAmount, level * 10);
        // Only one celebration is up at a time, and closing it makes room for the next in the
        // following step.
        ClosePopup(contexts.popup(), MatchPopup::LevelUp);
        Step();
    }
    EXPECT_FALSE(IsOpen(MatchPopup::LevelUp));
}

}  // namespace game
