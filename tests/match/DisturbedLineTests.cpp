/*
 * Plays whole matches against a practice server while Disturb upsets the line, the server or the
 * window, and checks that each ends with a result that is told and paid. After Begin has signed
 * in, a match goes through GoHome, Sit and Play, which steps the loop until Result reads an amount
 * off the screen. That amount must agree with the server's Purse. The conditions that GoHome and
 * Sit wait for call Tidy themselves, as a popup may come up at any moment. The log in lines is
 * searched by the checks and printed when one fails.
 */
#include <random>

#include "WholeGame.h"
#include "backend/Requests.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "match/Hand.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "practice/Wallet.h"
#include "server/Command.h"
#include "util/Enum.h"
#include "views/BoardDescriptionPopupView.h"
#include "views/ConnectionLostPopupView.h"
#include "views/ConsentPopupView.h"
#include "views/InfoModalPopupView.h"
#include "views/LevelUnlockedPopupView.h"
#include "views/OpponentLeftPopupView.h"
#include "views/RateUsSubmitPopupView.h"
#include "views/SessionExpiredPopupView.h"
#include "views/SignInView.h"
#include "views/TimedQuestsCollectPopupView.h"
#include "views/YouLostPopupView.h"
#include "views/YouWonPopupView.h"

namespace game {

/// Whole matches while the line is cut, slow or tells things twice, while the server and the game are started anew and
/// the window is put away. SEED=7 MATCHES=100 plays a hundred others.
class DisturbedLineTests : public WholeGame {
protected:
    DisturbedLineTests() {
        step = .1;
        hand.refusals = 20;
        hand.offers = 10;
    }
    // The logger's targets outlast the test and share lines, so without this later tests would go
    // on writing there.
    ~DisturbedLineTests() override { Logger::Targets().clear(); }

    // A text that isn't a number reads as 0 through atoi, so MATCHES=x plays no match at all.
    static int Setting(const char* name, int otherwise) {
        const char* const text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    }

    // A failed ASSERT leaves Begin but not the test, which then goes on to its first GoHome.
    void Begin() {
        Logger::Targets() = {lines};
        ASSERT_TRUE(Reach([&] { return gameFlow.isShowSignIn(); }));
        Tap(ViewsLookup::SignInViewName, ViewsLookup::SignInView::PlayAsGuest);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(popups, PlatformPopup::ConsentPopup); }));
        Tap(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::Accept);
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby); }));
        practice::Command::Run(*server, "xp 100000000");
    }

    /// Closes whatever there is to close.
    void Tidy() {
        using namespace ViewsLookup;
        static constexpr std::tuple<PopupAlias, int, int> ways[] = {
            {PlatformPopup::ConnectionLost, ConnectionLostPopupViewName, ConnectionLostPopupView::ReloadButton},
            {PlatformPopup::SessionExpired, SessionExpiredPopupViewName, SessionExpiredPopupView::ReloadButton},
            {LobbyPopup::LevelUnlocked, LevelUnlockedPopupViewName, LevelUnlockedPopupView::CloseButton},
            {GamePopup::InfoModalPopup, InfoModalPopupViewName, InfoModalPopupView::OkButton},
            {MatchPopup::OpponentLeftPopup, OpponentLeftPopupViewName, OpponentLeftPopupView::CloseButton},
            {MatchPopup::YouLost, YouLostPopupViewName, YouLostPopupView::CloseButton},
            {MatchPopup::EndGameYouWon, YouWonPopupViewName, YouWonPopupView::CloseButton},
            {PlatformPopup::RateUsSubmitPopup, RateUsSubmitPopupViewName, RateUsSubmitPopupView::CloseButton},
            {ProgressionPopup::TimedQuestsCollectPopup, TimedQuestsCollectPopupViewName,
             TimedQuestsCollectPopupView::ContinueBtn}};
        // Goes through the table once. A popup that comes up behind another may be left for the
        // next call, which is enough because the callers ask again and again.
        for (const auto& [popup, view, button] : ways)
            if (IsShowingNow(popups, popup)) Tap(view, button);
    }

    /// The line may just have been cut for a minute.
    bool GoHome() {
        // Being in the lobby isn't enough: the connection must stand, no matching may be under way
        // and no popup of the game may show, or the next Sit would start in the middle of
        // something.
        const auto isHome = [&] {
            Tidy();
            return IsIn(gameFlow, GameState::Lobby) && contexts.gameInfo().isSrApiConnect() &&
                   !contexts.matching().hasMatchingFlow() && !IsShowingNow(popups, GamePopup::Any);
        };
        return Reach(isHome) || Reach(isHome);
    }

    /// What keeps the player from home.
    std::string Place() {
        std::string place = ToText(gameFlow.gameState().State);
        if (!contexts.gameInfo().isSrApiConnect()) place += ", without a connection";
        if (contexts.matching().hasMatchingFlow())
            place += ", matching: " + ToText(contexts.matching().matchingFlow().CurrentState);
        for (const PopupEntity& popup : popups.GetGroup(PopupMatcher::PopupShowing()).entities())
            place += ", " + ToText(popup.popupRequest().Alias);
        return place + '\n';
    }

    bool Sit() {
        const std::string board = std::to_string(1 + random() % 9);
        // The board is drawn once, but its start is put in again whenever the request is gone and
        // the card still doesn't show, so a reload or a cut on the way doesn't end the attempt.
        const bool isReady = Reach([&] {
            Tidy();
            if (!gameFlow.hasStartLevel()) gameFlow.ReplaceStartLevel(board, true, "", false, false, 0, 0);
            return IsShowingNow(popups, LobbyPopup::BoardDescriptionPopup);
        });
        if (!isReady) return false;
        Tap(ViewsLookup::BoardDescriptionPopupViewName, ViewsLookup::BoardDescriptionPopupView::PlayButton);
        return Reach([&] { return contexts.gameplay().hasMatch(); });
    }

    void Run(double seconds) {
        // Subtracting leaves a rounding remainder, so Run(1) with steps of .1 makes eleven turns;
        // Run(0), which Disturb can draw, makes none.
        for (; seconds > 0; seconds -= step) client->loop.Step();
    }

    void Disturb() {
        const auto command = [&](const std::string& line) { practice::Command::Run(*server, line); };
        // Drawn before the switch even where it isn't used. Changing the number or order of draws
        // changes what a given SEED plays.
        const std::string upToAMinute = std::to_string(1 + random() % 60);
        // Of the 28 draws, 21 to 27 fall to the default, so a quarter of them cut the line; five
        // ask for repeats and three put the window away.
        switch (random() % 28) {
            case 0: return Restart();
            case 1: return gameFlow.ReplaceGameState(GameState::ExitGame);
            case 2:
                StopServer();
                Run(static_cast<double>(random() % 20));
                return StartServer();
            case 3:
            case 4:
            case 5:
                client->loop.Step({{.kind = engine::WindowEvent::Kind::Minimised, .isOn = true}});
                Run(std::stod(upToAMinute));
                return client->loop.Step({{.kind = engine::WindowEvent::Kind::Minimised, .isOn = false}});
            case 6:
            case 7: return command("lag " + std::to_string(random() % 2));
            case 8: return command("delay GameplayHub.Move 6");
            case 9: return command("delay GameplayHub.Roll 7");
            case 10: return command("delay GameplayHub.DoubleRequest 6");
            case 11: return command("delay * 1 20");
            case 17: return command("garble GameplayHub.OpponentMove");
            case 18: return command("garble GameplayHub.TurnStarted");
            case 19: return command("garble GameplayHub.DoubleRequest");
            case 20: return command("garble GameplayHub.DoubleResponse");
            case 12:
            case 13:
            case 14:
            case 15:
            case 16: return command("repeat " + std::to_string(1 + random() % 9));
            default: return command("cut " + upToAMinute);
        }
    }

    void Restart() {
        // The target is set after Start, so the log goes on in the same lines, with what was
        // gathered before still there.
        Start();
        Logger::Targets() = {lines};
    }

    /// What the player has won by what the screen says, if it tells of the end.
    std::optional<std::int64_t> Result() {
        for (const PopupAlias alias : {MatchPopup::EndGameYouWon, MatchPopup::YouLost})
            if (const PopupEntity* popup = GetPopupShowingEntity(popups, alias); popup && popup->hasMatchResultPopup())
                return popup->matchResultPopup().Coins;
        const PopupEntity* popup = GetPopupShowingEntity(popups, GamePopup::InfoModalPopup);
        if (!popup || !popup->hasTextsInPopup()) return {};
        // The amount is read from its sign on, with the commas taken out: "-2,000" gives -2000. A
        // text without a sign counts as 0, and a sign has to stand right before digits, or stoll
        // throws.
        std::string text = popup->textsInPopup().BodyText;
        std::erase(text, ',');
        const std::size_t number = text.find_first_of("+-");
        return number == text.npos ? 0 : std::stoll(text.substr(number));
    }

    std::optional<std::int64_t> Play() {
        for (double time = 0; time < 3600; time += step) {
            client->loop.Step();
            // Read before Tidy gets its turn, since Tidy would close the popup that tells the
            // result.
            if (const auto result = Result()) return result;
            if (IsIn(gameFlow, GameState::Gameplay))
                hand.Act();
            else
                Tidy();
            // One turn in 300 is about every 30 seconds of play at a step of .1. The time that
            // Disturb itself runs off isn't counted towards the hour.
            if (random() % 300 == 0) Disturb();
        }
        return {};
    }

    // Looked up anew on each call, because Disturb may have stopped and started the server in
    // between.
    practice::Wallet& Purse() {
        return server->players.Find(PlayerEntity(contexts.gameInfo())->playerInfo().Id)->Get<practice::Wallet>();
    }

    PopupContext& popups = contexts.popup();
    Hand hand{contexts};
    std::mt19937 random{static_cast<unsigned>(Setting("SEED", 1))};
    const std::shared_ptr<Lines> lines = std::make_shared<Lines>();
};

TEST_F(DisturbedLineTests, EveryMatchEndsWithAResultThatThePlayerIsToldAndPaid) {
    Begin();
    for (int match = 1; match <= Setting("MATCHES", 5); ++match) {
        SCOPED_TRACE(match);
        ASSERT_TRUE(GoHome()) << Place() << lines->text;
        practice::Command::Run(*server, "coins 10000000");
        // Luck alone wins a race, and hardly ever a whole match.
        if (match % 2) practice::Command::Run(*server, "position 12:3 17:4 18:4 20:4 8:-5 11:-5 23:-5");
        // Emptied for each match, as the checks on the log below are about this one alone.
        lines->text.clear();
        ASSERT_TRUE(Sit()) << lines->text;
        const std::optional<std::int64_t> result = Play();
        ASSERT_TRUE(result) << lines->text;
        // Takes the troubles away, so that the way home and the payment aren't held up by them.
        server->troubles = {};
        // A move that was cut short, or came while the window was away, is made up for by the server's board.
        const auto has = [&](const char* line) { return lines->text.find(line) != std::string::npos; };
        if (!has("isn't shown") && !has("OnApplicationPause: True")) {
            EXPECT_FALSE(has("another board")) << lines->text;
        }
        EXPECT_THAT(lines->text, Not(testing::HasSubstr(R"("end_reason":26)")));
        ASSERT_TRUE(GoHome()) << Place() << lines->text;
        // The purse held 10,000,000 before the match and a loss is negative, so losing 500 has to
        // leave 9,999,500.
        EXPECT_EQ(Purse().Coins, 10'000'000 + *result) << lines->text;
        EXPECT_EQ(Purse().Stake, 0);
        // The client may hear of the payment later than the server books it, so it is given time
        // to agree.
        EXPECT_TRUE(Reach([&] { return Coins(contexts.playerData()) == Purse().Coins; }));
        // EXPECT goes on after a failure; stopping here keeps a broken match from spoiling the
        // next.
        if (HasFailure()) return;
    }
}

}  // namespace game
