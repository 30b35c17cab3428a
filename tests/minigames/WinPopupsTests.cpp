/*
 * Shows win popups in their real views and checks texts, buttons and the moment they close. The
 * fixture loads art and fonts, opens a popup request and marks it as showing by hand; the test
 * then passes that request to the view. The contexts are the shared instance, so they are reset
 * before and after each test to keep entities from leaking into the next one.
 */
#include "app/Features.h"
#include "contexts/BlackjackCasino.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Text.h"
#include "popups/EventsPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"

namespace game {

FeatureRules InputFeature;

class WinPopupsTests : public Stepped {
protected:
    WinPopupsTests() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
        contexts.Reset();
        input.Add(InputFeature, contexts);
    }
    // Relies on the test having opened a popup, since the view is null until then. The view goes
    // before the contexts are reset.
    ~WinPopupsTests() override {
        view->object().DestroyNow();
        contexts.Reset();
    }

    /// As if it were its turn.
    PopupEntity& Open(PopupAlias alias) {
        PopupEntity& popup = *OpenPopup(contexts.popup(), alias);
        popup.isPopupShowing(true);
        // Loaded on the first call and then reused whatever the alias, so one test should keep to
        // one kind of popup.
        if (!view) view = engine::LoadView("popups/" + ToText(alias), nullptr, false).GetComponent<PopupView>();
        return popup;
    }

    Contexts& contexts = Contexts::sharedInstance();
    ecs::Feature input;
    PopupView* view = nullptr;
};

TEST_F(WinPopupsTests, OnlyATableOfTheChallengeLeadsOnAlongItsRoad) {
    // Only board 12 is known as a challenge here. The first win has that board but the wrong
    // state, the second has the right state but board 1, and the third has both and so gets the
    // button that continues.
    contexts.gameInfo().CreateEntity().Put(LevelInfoComponent{.Index = "12", .IsChallenge = true});
    const struct {
        BigWinType type;
        GameState state;
        const char *level, *header, *button;
    } wins[] = {
        {BigWinType::BigWin, GameState::Lobby, "12", "Big win", "CollectButton"},  // after a visit there
        {BigWinType::BlackjackCasino, GameState::BlackJack, "1", "Blackjack", "CollectButton"},
        {BigWinType::BlackJack21Points, GameState::BlackJack, "12", "Win by 21", "ContinueButton"},
    };
    for (const auto& win : wins) {
        contexts.gameFlow().ReplaceGameState(win.state);
        contexts.blackjackCasino().ReplaceBlackJackConfig(0, 0, 0, 0, true, 0, win.level);
        PopupEntity& popup = Open(MinigamesPopup::BigWin);
        // The amount is beyond 32 bits, so a narrower type on its way to the label would show.
        popup.AddBigWinInfo(win.type, 5'000'000'000);
        view->Updated(popup.popupRequest(), popup);
        const auto textOf = [&](const char* name) {
            return view->object().Find(name)->GetComponent<engine::Text>()->text();
        };
        EXPECT_EQ(textOf("Header/Title"), win.header);
        EXPECT_EQ(textOf("Amount"), "5,000,000,000");
        EXPECT_TRUE(view->object().Find(win.button)->activeSelf()) << win.header;
        // The view stays for the next row, but each row needs a popup entity of its own.
        popup.Destroy();
    }
}

TEST_F(WinPopupsTests, WhatWasFoundFliesAwayByItself) {
    PopupEntity& popup = Open(EventsPopup::MinigameItemProgressPopup);
    popup.AddItemsProgression(3);
    view->Updated(popup.popupRequest(), popup);
    // Nobody taps anything: the request is still shown after 20 frames and has been withdrawn by
    // the 30th.
    Frames(20);
    EXPECT_TRUE(popup.popupRequest().Show);
    Frames(10);
    EXPECT_FALSE(popup.popupRequest().Show);
}

}  // namespace game
