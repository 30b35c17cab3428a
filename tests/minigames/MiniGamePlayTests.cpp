/*
 * Plays rounds of a minigame against a faked server and checks who learns of the result and how
 * long the purse stands still. Start sends the request and End finishes the round. In between an
 * answer is either accepted, refused with a second chance, or asked for again when it is unclear
 * whether the round was played. The callbacks write into told, which the tests read.
 */
#include "minigames/common/MiniGamePlay.h"

#include "backend/Requests.h"
#include "backend/records/HolPlayResponse.h"
#include "backend/requests/HolPlayRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "gameinfo/WalletHolds.h"
#include "popups/MinigamesPopup.h"

namespace game {

class MiniGamePlayTests : public RequestTests {
protected:
    void Start() { Start(play); }
    void Start(MiniGamePlay& play) {
        // An answer is whole when it has two dice. A whole one adds its result to told, and a
        // failure adds "again".
        play.Start(
            HolPlayRequest(), [](const HolPlayResponse& answer) { return answer.Dices.size() == 2; },
            [this](const HolPlayResponse& answer) { told += answer.Result; }, [this] { told += "again"; });
        Frames(2);
    }

    MiniGamePlay play{contexts, WalletHolder::HighOrLow};
    std::string told;
};

constexpr char won[] = R"({"status":"ok","currentBet":5,"dices":[1,2],"result":"Win"})";

TEST_F(MiniGamePlayTests, ThePurseStandsStillUntilThePlayerHasSeenTheResult) {
    Start();
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo()));
    core.calls.at(0).Answer(won);
    Frames(2);
    EXPECT_EQ(told, "Win");
    // The answer alone doesn't release the wallet; End does.
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo()));
    play.End();
    EXPECT_FALSE(IsWalletHeld(contexts.gameInfo()));
}

TEST_F(MiniGamePlayTests, WithoutAWholeAnswerThePlayerMayTryAgain) {
    const auto messages = contexts.popup().GetGroup(PopupMatcher::InfoMessage());
    // An error, an answer with one die too few and one without a status.
    for (const char* answer : {R"({"status":"error"})", R"({"status":"ok","dices":[1]})", "{}"}) {
        Start();
        core.calls.back().Answer(answer);
        Frames(2);
        // Empties told for the next answer while comparing it.
        EXPECT_EQ(std::exchange(told, ""), "again") << answer;
        EXPECT_FALSE(play.isRunning() || IsWalletHeld(contexts.gameInfo())) << answer;
        ASSERT_EQ(messages.count(), 1u) << "nobody says why " << answer;
        // Removed so that the next round can count one message again.
        messages.single()->Destroy();
    }
}

TEST_F(MiniGamePlayTests, OnlyWhoSeesTheGameHearsThatItHasFailed) {
    MiniGamePlay slots{contexts, WalletHolder::Slots, MiniGamesEnum::Slots};
    const auto fail = [&](MiniGamesEnum shown) {
        contexts.gameFlow().ReplaceSwitchMiniGame(shown);
        Start(slots);
        core.calls.back().Answer(R"({"status":"error"})");
        Frames(2);
        return contexts.popup().GetGroup(PopupMatcher::InfoMessage()).count();
    };
    // The right game is chosen but its popup isn't open. Next the popup is open on another game,
    // and at last both are right.
    EXPECT_EQ(fail(MiniGamesEnum::Slots), 0u) << "the chest is closed";
    PopupEntity& chest = contexts.popup().CreateEntity();
    chest.AddPopupRequest(MinigamesPopup::MiniGames, true);
    chest.isPopupShowing(true);
    EXPECT_EQ(fail(MiniGamesEnum::HighOrLow), 0u);
    EXPECT_EQ(fail(MiniGamesEnum::Slots), 1u);
}

TEST_F(MiniGamePlayTests, WhatMayHaveBeenPlayedIsAskedForUntilTheServerSaysHowItWent) {
    Start();
    const std::string asked = core.calls.at(0).request.body;
    // Without a status nobody knows whether the server has played the round. The same goes for an
    // unreadable answer, so the same body is sent again after a while.
    core.calls.at(0).Fail(0);
    Frames(110);
    core.CallTo("HoLPlay").Answer("nonsense");
    Frames(110);
    EXPECT_EQ(told, "");
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo()));
    EXPECT_EQ(core.CallTo("HoLPlay").request.body, asked);
    core.CallTo("HoLPlay").Answer(won);
    Frames(2);
    EXPECT_EQ(told, "Win");

    Start();
    core.CallTo("HoLPlay").Fail(0);
    // Ending the round also ends the asking, so no call may follow.
    play.End();
    const std::size_t calls = core.calls.size();
    Frames(110);
    EXPECT_EQ(core.calls.size(), calls) << "nobody waits any more";
}

TEST_F(MiniGamePlayTests, NobodyWaitsForEver) {
    Start();
    for (int tries = 1; play.isRunning(); ++tries) {
        // Keeps the test itself from running on if the game doesn't give up.
        ASSERT_LE(tries, 60);
        core.CallTo("HoLPlay").Fail(0);
        Frames(110);
    }
    EXPECT_EQ(told, "again");
}

TEST_F(MiniGamePlayTests, AnAnswerThatComesTooLateIsNobodys) {
    // Two games hold the wallet now, and ending one must leave the hold of the other.
    HoldWallet(contexts.gameInfo(), WalletHolder::Slots);
    Start();
    play.End();
    Start();
    // This answers the round that was ended. The second one has to ignore it and go on waiting.
    core.calls.at(0).Answer(won);
    Frames(2);
    EXPECT_EQ(told, "");
    EXPECT_TRUE(play.isRunning());
    play.End();
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo())) << "by the other game";
}

}  // namespace game
