/*
 * Checks the queue of news that greets a player in the lobby. Entering the lobby sends one
 * request; its answer names the steps, which then run one after another until the queue is empty
 * and the launch or return is marked as done. Tests answer that request by hand and watch the
 * current step while they open, close and report popups. Two steps are described by the tests
 * themselves, and a shared variable decides whether these are shown or not ready yet.
 */
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "contexts/Featured.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "gameflow/GameFlow.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/EconomyPopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/ProgressionPopup.h"

namespace game {

using enum FeaturedQueueStepAlias;

FeatureRules FeaturedQueueFeature;

/// What the steps of the tests answer.
static FeaturedStepStart start;

// The answer is read from a static that outlives a single test, so a test that queues one of these
// steps has to set it first.
static FeaturedStepStart OpenPopupIfShown(Contexts& contexts) {
    if (start == FeaturedStepStart::Shown) OpenPopup(contexts.popup(), ProgressionPopup::QuestsCollectPopup);
    return start;
}

/// In the place of the game's own.
static void DescribeSteps() {
    // Function statics are built when the first fixture is made and live until the program ends,
    // so later fixtures don't describe the steps again.
    static const FeaturedStep untilGone(
        {.Alias = QuestCollect, .Show = OpenPopupIfShown, .EndsWhenGone = {ProgressionPopup::QuestsCollectPopup}});
    // Names no popup whose going would end it, so it stays current until FinishFeaturedStep is
    // called or the queue gives up on it.
    static const FeaturedStep untilTold({.Alias = TreasurePortalForceOpen, .Show = [](Contexts&) { return start; }});
}

class FeaturedQueueTests : public GameFlowTests {
protected:
    FeaturedQueueTests() {
        DescribeSteps();
        systems.Add(FeaturedQueueFeature, contexts);
        systems.Initialize();
        ConfigSignature config;
        config.UserInfo = std::make_shared<UserInfo>();
        // This 5000 is the amount the Welcome popup is later expected to show.
        config.UserInfo->Wb = std::make_shared<Wb>(Wb{5000});
        Configure(config);
        Step();
    }

    // Exactly one request must be waiting. The calls are cleared after the answer, so a later
    // check for an empty list sees new requests only. A failed ASSERT leaves this helper but not
    // the test that called it.
    void EnterLobby(const std::string& answer) {
        Enter(GameState::Lobby);
        ASSERT_EQ(core.calls.size(), 1);
        core.calls[0].Answer(answer);
        core.calls.clear();
        Step();
    }

    FeaturedQueueStepAlias Current() { return GetCurrentStepAlias(contexts.featured()); }
    // Both are needed: the launch flag has to be down and the featured context must hold no
    // entity, not even the closing Finished item.
    bool isOver() { return !gameFlow.isAppLaunchInProgress() && contexts.featured().count() == 0; }
};

TEST_F(FeaturedQueueTests, TheLaunchShowsWhatTheServerWantsAndThereIsReasonFor) {
    EXPECT_TRUE(gameFlow.isAppLaunchInProgress());
    contexts.playerData().isHasPendingVaultLastChance(true);
    // Of the four items, one has an unknown type and two have nothing to show here. All three are
    // passed over within .3 seconds and Welcome is current.
    EnterLobby(
        R"({"flow_items":[{"type":"Nonsense"},{"type":"RateUs"},{"type":"unlocklocation"},{"type":"Welcome"}]})");
    Step(.3);
    EXPECT_EQ(Current(), Welcome);
    ASSERT_TRUE(IsOpen(LobbyPopup::Welcome));
    EXPECT_EQ(GetPopupEntity(contexts.popup(), LobbyPopup::Welcome)->welcomBonusInfo().Amount, 5000);
    // An open popup has no time limit: five seconds later the launch still waits for the player to
    // close it.
    Step(5);
    EXPECT_TRUE(gameFlow.isAppLaunchInProgress());

    ClosePopup(contexts.popup(), LobbyPopup::Welcome);
    Step(.3);
    EXPECT_TRUE(isOver());
    // The pending last chance was set before the lobby and is dropped once the queue has run out.
    EXPECT_FALSE(contexts.playerData().isHasPendingVaultLastChance());
}

TEST_F(FeaturedQueueTests, ABoardThatIsNotAnnouncedAfterAllHoldsNobody) {
    // The step needs an unlocked board together with its level info and icon. With all three
    // present it asks for the popup, but nothing in this test opens one.
    gameFlow.CreateEntity().AddBoardUnlocked("2", false);
    contexts.gameInfo().CreateEntity().Put(LevelInfoComponent{.Index = "2"});
    contexts.gameResources().CreateEntity().AddLevelIconResource("2", nullptr, nullptr);
    EnterLobby(R"({"flow_items":[{"type":"UnlockLocation"}]})");
    Step(.3);
    ASSERT_TRUE(gameFlow.isTryShowBoardUnlockPopup());
    OpenPopup(contexts.popup(), PlatformPopup::Settings);
    // Twelve seconds are more than the queue otherwise gives a silent step, yet the open settings
    // keep it alive. Once they close, the step ends within .3 seconds.
    Step(12);
    EXPECT_EQ(Current(), UnlockLocation) << "the player is busy";
    ClosePopup(contexts.popup(), PlatformPopup::Settings);
    Step(.3);
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, AStepEndsWhenItsPopupIsGoneOrItsFeatureSaysSo) {
    start = FeaturedStepStart::Shown;
    EnterLobby(R"({"flow_items":[{"type":"QuestCollect"},{"type":"TreasurePortalForceOpen"}]})");
    Step(.3);
    contexts.gameInfo().isPurchaseCallInProgress(true);
    // The notice comes while a purchase is running and the popup is still open, so the step must
    // not end.
    TellClosed(ProgressionPopup::QuestsCollectPopup);
    Step(.3);
    EXPECT_EQ(Current(), QuestCollect) << "something is being bought";
    contexts.gameInfo().isPurchaseCallInProgress(false);
    // Closing alone is not enough either. The step ends when the notice follows that the view has
    // gone, and the next one becomes current.
    ClosePopup(contexts.popup(), ProgressionPopup::QuestsCollectPopup);
    Step(.3);
    EXPECT_EQ(Current(), QuestCollect) << "it is still on its way out";
    TellClosed(ProgressionPopup::QuestsCollectPopup);
    Step(.3);
    EXPECT_EQ(Current(), TreasurePortalForceOpen);
    FinishFeaturedStep(contexts.featured());
    Step(.3);
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, WhoIsNotReadyYetIsWaitedForButNotForEver) {
    start = FeaturedStepStart::NotYet;
    EnterLobby(R"({"flow_items":[{"type":"QuestCollect"},{"type":"TreasurePortalForceOpen"}]})");
    // A step that says NotYet is asked again: after five seconds in vain the popup opens within .2
    // seconds of the answer changing.
    Step(5);
    EXPECT_FALSE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    start = FeaturedStepStart::Shown;
    Step(.2);
    EXPECT_TRUE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    start = FeaturedStepStart::NotYet;
    ClosePopup(contexts.popup(), ProgressionPopup::QuestsCollectPopup);
    TellClosed(ProgressionPopup::QuestsCollectPopup);
    // The second step is still waited for after 9 seconds and given up by about 11, so the limit
    // for NotYet lies between the two.
    Step(9);
    EXPECT_EQ(Current(), TreasurePortalForceOpen);
    Step(2);
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, NothingWaitsForNewsOrCoversAChosenBoard) {
    start = FeaturedStepStart::Shown;
    // Progress news of this kind may be on screen without holding up the queue.
    OpenPopup(contexts.popup(), EconomyPopup::VaultProgress)->isPopupShowing(true);
    EnterLobby(R"({"flow_items":[{"type":"QuestCollect"},{"type":"QuestCollect"}]})");
    Step(.2);
    EXPECT_TRUE(IsOpen(ProgressionPopup::QuestsCollectPopup));

    // The first step is ended by hand and its popup removed, so a popup found afterwards could
    // only come from the second QuestCollect. With a board chosen, that step must not open it.
    GetPopupEntity(contexts.popup(), ProgressionPopup::QuestsCollectPopup)->Destroy();
    FinishFeaturedStep(contexts.featured());
    gameFlow.ReplaceStartLevel("1", true, "", false, false, 0, 0);
    Step(.3);
    EXPECT_FALSE(IsOpen(ProgressionPopup::QuestsCollectPopup));
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, WhoHasChosenABoardWaitsForNoStepThatAsksTheServerItself) {
    start = FeaturedStepStart::Shown;
    EnterLobby(R"({"flow_items":[{"type":"TreasurePortalForceOpen"},{"type":"QuestCollect"}]})");
    Step(.3);
    EXPECT_EQ(Current(), TreasurePortalForceOpen);
    // The current step was never told to finish. Choosing a board is enough to end it and the step
    // behind it.
    gameFlow.ReplaceStartLevel("1", true, "", false, false, 0, 0);
    Step(.3);
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, WhoHasLeftTheLobbyFindsTheNewsThereLater) {
    Enter(GameState::Lobby);
    Enter(GameState::TreasurePortal);
    // The answer arrives when the player is already elsewhere. It is kept rather than shown or
    // dropped, and Welcome opens on the return to the lobby.
    core.calls.at(0).Answer(R"({"flow_items":[{"type":"Welcome"}]})");
    Step(12);
    EXPECT_FALSE(IsOpen(LobbyPopup::Welcome));
    Enter(GameState::Lobby);
    Step(.2);
    EXPECT_TRUE(IsOpen(LobbyPopup::Welcome));
}

TEST_F(FeaturedQueueTests, AServerWithoutAnAnswerDoesNotHoldThePlayer) {
    Enter(GameState::Lobby);
    // A failed request counts as an end to the launch, so the player isn't left waiting for a list
    // of steps.
    core.calls.at(0).Fail(500);
    Step(.5);
    EXPECT_TRUE(isOver());
}

TEST_F(FeaturedQueueTests, ComingBackToTheLobbyAsksAgainButNeverTwiceAtOnce) {
    // The flag marks a return that deserves a new request. The lobby is entered three times before
    // the answer, and EnterLobby still finds a single call.
    gameFlow.isBackToLobbyInProgress(true);
    Enter(GameState::Lobby);
    Enter(GameState::Lobby);
    EnterLobby(R"({"flow_items":[{"type":"Welcome"}]})");
    Enter(GameState::Lobby);
    EXPECT_TRUE(core.calls.empty()) << "the queue is under way";
    ClosePopup(contexts.popup(), LobbyPopup::Welcome);
    Step(.3);
    EXPECT_TRUE(isOver());
    EXPECT_FALSE(gameFlow.isBackToLobbyInProgress());

    Enter(GameState::Lobby);
    EXPECT_TRUE(core.calls.empty()) << "nothing says that the player was away";
    gameFlow.isBackToLobbyInProgress(true);
    // An empty list must lower the flag too, or the return would never count as finished.
    EnterLobby(R"({"flow_items":[]})");
    Step(.2);
    EXPECT_FALSE(gameFlow.isBackToLobbyInProgress());
}

TEST_F(FeaturedQueueTests, StepsJoinBeforeTheEndAndLeaveWithThePlayer) {
    // Before the server has answered there is no queue to join, and Enqueue throws.
    EXPECT_THROW(Enqueue(contexts.featured(), Welcome), std::runtime_error);
    EnterLobby(R"({"flow_items":[{"type":"Welcome"},{"type":"Welcome"}]})");
    Enqueue(contexts.featured(), HeistTimeIsUp);
    Enqueue(contexts.featured(), TreasurePortalTimeIsUp);
    // Sorted by order, so the comparison doesn't depend on how the group lists its entities. The
    // two late steps take places 2 and 3, and Finished moves behind them to 4.
    std::map<int, FeaturedQueueStepAlias> queue;
    for (const FeaturedEntity& item : contexts.featured().GetGroup(FeaturedMatcher::QueueItem()).entities())
        queue[item.order().Value] = item.queueItem().StepAlias;
    EXPECT_THAT(queue, testing::ElementsAre(testing::Pair(0, Welcome), testing::Pair(1, Welcome),
                                            testing::Pair(2, HeistTimeIsUp), testing::Pair(3, TreasurePortalTimeIsUp),
                                            testing::Pair(4, Finished)));

    gameFlow.ReplaceStartLevel("10", false, "", false, false, 0, 0);
    // Choosing a board empties the rest as well: the second Welcome and both late steps go without
    // being shown.
    ClosePopup(contexts.popup(), LobbyPopup::Welcome);
    Step(.3);
    EXPECT_TRUE(isOver());
    EXPECT_FALSE(IsOpen(LobbyPopup::Welcome));
}

}  // namespace game
