/*
 * Opens the popups of a match by hand and reads the texts, buttons and time bar they show. Open
 * plays the part of the popup queue: it makes the request, marks it as showing, attaches the data,
 * loads the view and updates it. Tests then change the popup's data or the gameplay context and
 * pass the change on with UpdateData or Update. TextOf and Buttons turn the result into strings
 * that are easy to compare.
 */
#include "match/GameplayPlayerType.h"
#include "match_views/MatchResultPopupView.h"

#include "app/Timers.h"
#include "contexts/DI.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "contexts/Timers.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/Sounds.h"

namespace game {

class MatchPopupsTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
    }

    MatchPopupsTests() {
        contexts.Reset();
        contexts.dI().ReplaceSoundManagerHolder(&sounds);
        CreatePlayerProfileEntity(contexts.playerData(), 1007).AddWallet(5000);
        gameplay.CreateEntity().Put(LevelInfoComponent{.Bet = 100});
    }
    ~MatchPopupsTests() override {
        // The view goes while the contexts still hold what it shows. A test that opened nothing
        // has no view.
        if (view) view->object().DestroyNow();
        contexts.Reset();
    }

    /// As if it were its turn.
    template <class TData>
    void Open(PopupAlias alias, const TData& data) {
        popup = OpenPopup(contexts.popup(), alias);
        popup->isPopupShowing(true);
        // The data has to be on the entity before Update, because the view is handed that entity
        // to read from.
        popup->Put(data);
        view = engine::LoadView("popups/" + ToText(alias), nullptr, false).GetComponent<PopupView>();
        Update();
    }
    void Win(MatchWinType type, std::int64_t coins) {
        Open(MatchPopup::EndGameYouWon,
             MatchResultPopupComponent{.Coins = coins, .PlayerScore = 2, .CanRematch = true, .WinType = type});
    }
    void Update() { view->Updated(popup->popupRequest(), *popup); }

    std::string TextOf(const char* name) { return view->object().Find(name)->GetComponent<engine::Text>()->text(); }

    /// In their order on the screen.
    std::string Buttons() {
        std::string names;
        for (engine::SceneObject* button : view->object().Find("Buttons")->children())
            if (button->activeSelf()) names += button->name() + " ";
        return names + (view->object().Find("CloseButton")->activeSelf() ? "x" : "");
    }

    Contexts& contexts = Contexts::sharedInstance();
    GameplayContext& gameplay = contexts.gameplay();
    SoundsHeard sounds;
    PopupEntity* popup = nullptr;
    PopupView* view = nullptr;
};

TEST_F(MatchPopupsTests, AGreaterVictoryMultipliesTheBetBeforeThePlayersEyes) {
    // The doubled bet of 200 counts here and not the level's 100.
    gameplay.ReplaceDoubleInfo(1, GameplayPlayerType::Player, 200, DoubleStatus::Successful);
    Win(MatchWinType::Gammon, 400);
    EXPECT_EQ(TextOf("Score") + TextOf("WinType"), "0-2Gammon X2");
    EXPECT_EQ(TextOf("Coins/Amount"), "+200");
    // The wallet of 5,000 already includes the win, so the count starts at 5,000 - 400 = 4,600.
    // The win starts at the plain bet of 200 and doubles to 400.
    EXPECT_EQ(TextOf("Wallet/Coins"), "4,600");
    Frames(50);
    EXPECT_EQ(TextOf("Coins/Amount"), "+400");
    EXPECT_EQ(TextOf("Wallet/Coins"), "5,000");
}

TEST_F(MatchPopupsTests, AMatchThatWasCalledOffIsNoDefeat) {
    // The popup is the one for a defeat and its result is empty, so the closed match alone has to
    // change the text.
    gameplay.ReplaceMatch(70, MatchStatus::GameClosed, CheckerColor::White, false);
    Open(MatchPopup::YouLost, MatchResultPopupComponent{});
    EXPECT_EQ(TextOf("WinType"), "Called off, your bet is back");
}

TEST_F(MatchPopupsTests, OnlyWhatIsPossibleIsOffered) {
    Win(MatchWinType::Normal, 100);
    EXPECT_EQ(Buttons(), "PlayWithNewOpponentButton ") << "something else that the match has led to shows first";
    // Until the flow has ended there is no rematch and no cross. The cases below need it ended.
    gameplay.ReplaceEndMatchFlow(EndMatchState::Ended);

    GameplayEntity& level = *gameplay.GetGroup(GameplayMatcher::LevelInfo()).single();
    // Copies the result, changes the one field it is pointed to and puts the copy back, so the
    // other fields keep what Win has set.
    const auto change = [&](bool MatchResultPopupComponent::*field, bool value) {
        MatchResultPopupComponent result = popup->matchResultPopup();
        result.*field = value;
        popup->Put(result);
    };
    const auto setChallenge = [&](bool isChallenge) {
        level.Put(LevelInfoComponent{.Bet = 100, .IsChallenge = isChallenge});
    };
    using Result = MatchResultPopupComponent;
    // A case switches its condition on with true and off with false. The expected buttons are in
    // the order of the screen.
    const struct {
        std::string_view when;
        std::function<void(bool)> change;
        std::string buttons;
    } cases[] = {
        {"all is well", [](bool) {}, "PlayAgainButton PlayWithNewOpponentButton x"},
        {"the player has asked", [&](bool is) { change(&Result::IsSendingRequest, is); },
         "SendingRequest PlayWithNewOpponentButton x"},
        {"the opponent has left", [&](bool is) { change(&Result::IsOppoenentLeft, is); },
         "PlayWithNewOpponentButton x"},
        {"the board has closed", [&](bool is) { level.isLevelExpired(is); }, "BackToLobbyButton x"},
        {"it was a friend", [&](bool is) { contexts.playWithFriends().isPlayWithFriend(is); },
         "BackToLobbyButton PlayAgainButton x"},
        {"it was a challenge", setChallenge, "BackToChallengeButton "},
    };
    // Inside the loop change is the case's own function and hides the lambda above, which the
    // cases have captured.
    for (const auto& [when, change, buttons] : cases) {
        change(true);
        view->UpdateData();
        Update();
        EXPECT_EQ(Buttons(), buttons) << when;
        // Taken back, or the conditions would add up from case to case.
        change(false);
    }
}

TEST_F(MatchPopupsTests, AnOfferTellsWhatItLeadsToAndTheTimeThatIsLeft) {
    gameplay.GetGroup(GameplayMatcher::LevelInfo())
        .single()
        ->Put(LevelInfoComponent{.Bet = 100, .TimeForMove = TimeSpan::FromSeconds(10)});
    gameplay.ReplaceMoveOrder(GameplayPlayerType::Player, 4);
    gameplay.ReplaceDoubleInfo(1, GameplayPlayerType::Opponent, 200, DoubleStatus::Recieved);
    gameplay.ReplacePossibleDoubleCalculated(1400);
    Open(MatchPopup::DoubleOffer, DoubleOfferPopupComponent{false});
    EXPECT_THAT(TextOf("Title"), testing::HasSubstr("double_cube_4"));
    EXPECT_EQ(TextOf("Amount"), "1,400");
    EXPECT_FALSE(view->object().Find("DoubleAgainButton")->activeSelf());

    // Puts a new timer in, lets the view read it and gives the bar twelve frames to move before
    // its value is taken.
    const auto barAfter = [&](std::int64_t timeLeft) {
        gameplay.CreateEntity().AddGameTimer(GameplayPlayerType::Player, 0, timeLeft, true);
        view->UpdateData();
        Frames(12);
        return view->object().Find("Time")->GetComponent<engine::Slider>()->value();
    };
    // Of 5.9 seconds five whole ones are shown, and five of the ten for a move fill half the bar.
    EXPECT_NEAR(barAfter(5900), .5, .01);
    EXPECT_EQ(TextOf("Seconds"), "5 sec");
    // With 1.9 seconds left the bar is already empty.
    EXPECT_EQ(barAfter(1900), 0) << "nobody can answer in the last moment";
}

}  // namespace game
