/*
 * Runs the lobby's screen and the card of a board on the shared contexts and reads the outcome
 * from the scene: which board stands in the middle, which texts and buttons are shown. OpenLobby
 * loads the view before ShowBoards fills the list, and Run lets systems and scene take turns.
 * Fling, Wheel and Touch act as the player's hand, while other steps change a component and wait
 * for the row to follow. Contexts and asset reader outlive a test, so the fixture sets both up and
 * puts them back.
 */
#include <gmock/gmock.h>

#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "backend/records/Level.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollSnap.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/BoardDescriptionPopupView.h"
#include "lobby/LobbyLevelIconListView.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"

namespace game {

FeatureRules LobbyFeatures, ViewFeature;

/// The lobby's screen and its card as the player gets them, with boards 1 to 4, of which 3 and 4 are locked, and the
/// special board 5.
class LobbyViewsTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
    }

    // The reference gameInfo is bound before this body runs, so Reset has to empty the contexts in
    // place. The reader answers for views/Lobby.xml with a bare canvas around the lobby's widget
    // and passes other paths on to the asset folder.
    LobbyViewsTests() {
        contexts.Reset();
        engine::ReadAssetTextsFrom([assets = engine::AssetTextsOfFolder("assets")](const std::string& path) {
            constexpr char lobby[] = "<View><Canvas/><Use widget='screens/lobby'/></View>";
            return path == "views/Lobby.xml" ? std::optional<std::string>(lobby) : assets(path);
        });
        systems.Add(LobbyFeatures, contexts);
        systems.Add(ViewFeature, contexts);
    }
    // The view goes while the contexts still hold their data, and the folder's reader is put back
    // so that later tests don't get the short Lobby.xml. In a test that loaded no view the pointer
    // is null.
    ~LobbyViewsTests() override {
        if (view) view->DestroyNow();
        contexts.Reset();
        engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
    }

    void OpenLobby() {
        view = &engine::LoadView("Lobby");
        gameInfo.isSpecialBoardsEnabled(true);
        ShowBoards(5);
        Run(1);
    }

    // Needs a count of at least 4, because boards 3 and 4 are looked up and locked without a
    // check. The fifth is the special one, so 4 gives a row without it and 7 adds two ordinary
    // boards.
    void ShowBoards(int count) {
        std::vector<Level> levels(count);
        for (int i = 0; i < count; ++i) {
            levels[i].LevelId = i + 1;
            levels[i].IsSpecial = i == 4;
            levels[i].Type = LocationTypeEnum::Backgammon;
        }
        UpdateLevelInfos(gameInfo, levels);
        for (const char* locked : {"3", "4"}) GetLevelInfo(gameInfo, locked)->ReplaceLevelInfoLock(LockType::Level, 9);
    }

    // Ten frames make a second, so .1 is a single frame and anything less is none.
    void Run(double seconds) {
        for (int frames = static_cast<int>(seconds * 10); frames > 0; --frames) {
            systems.Execute();
            Frame();
            systems.Cleanup();
        }
    }

    LobbyLevelIconListView& list() { return *view->GetComponentInChildren<LobbyLevelIconListView>(); }
    engine::ScrollSnap& row() { return *view->GetComponentInChildren<engine::ScrollSnap>(); }

    /// "none" while the row stands between two.
    std::string InTheMiddle() {
        for (const LobbyLevelIconListViewItem* item : list().Items())
            if (std::abs(item->transform().worldRectangle().center().x) < 1)
                return item->isEmpty() ? "gap" : item->ViewId;
        return "none";
    }

    /// Lets the row go after it was dragged so far, at that speed.
    void Fling(float way, float speed) {
        auto& scroll = *view->GetComponentInChildren<engine::ScrollView>();
        // A negative way draws the row to the left and brings later boards. Place and speed are
        // set before EndDrag, as that event is where the row is let go.
        scroll.content()->anchoredPosition(scroll.content()->anchoredPosition() + engine::Vector2(way, 0));
        scroll.velocity = {speed, 0};
        row().OnEvent(engine::EventKind::EndDrag, {});
        Run(1);
    }

    void Wheel(float notches) {
        const auto wheel = std::make_shared<engine::PointerInputData>();
        wheel->scroll = {0, notches};
        row().OnEvent(engine::EventKind::Scroll, wheel);
    }

    void Touch(const std::string& board) {
        list().Items()[list().IndexOf(board)]->object().GetComponentInChildren<engine::Button>()->Click();
        Run(1);
    }

    Contexts& contexts = Contexts::sharedInstance();
    GameInfoContext& gameInfo = contexts.gameInfo();
    ecs::Feature systems;
    engine::SceneObject* view = nullptr;
};

TEST_F(LobbyViewsTests, TheRowRestsOnlyWithABoardInTheMiddle) {
    OpenLobby();
    EXPECT_EQ(InTheMiddle(), "1");

    // Each fling starts where the one before came to rest. From board 5, .9 of a step back ends
    // nearest the gap and returns to 5, while 1.2 is past the gap's middle and goes on to 4. Nine
    // steps stop at the first board.
    constexpr float step = 406;
    const struct {
        float way, speed;
        const char* board;
    } flings[] = {
        {-.4f * step, 0, "1"}, {-.6f * step, 0, "2"},     {-.1f * step, -3 * step, "3"},
        {-5 * step, 0, "5"},   {.9f * step, 0, "5"},  // the gap holds nothing
        {1.2f * step, 0, "4"}, {9 * step, 9 * step, "1"},
    };
    for (const auto& fling : flings) {
        Fling(fling.way, fling.speed);
        EXPECT_EQ(InTheMiddle(), fling.board) << fling.way << " at " << fling.speed;
    }

    gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, "4", true);
    Run(1);
    EXPECT_EQ(InTheMiddle(), "4");
    row().Right();
    Run(1);
    EXPECT_EQ(InTheMiddle(), "5") << "over the gap";
    EXPECT_EQ(gameInfo.switchLobbyType().Type, LobbyBoardsType::SpecialBoards);
    row().Right();
    Run(1);
    EXPECT_EQ(InTheMiddle(), "5");

    Wheel(1);
    Wheel(1);
    Run(1);
    EXPECT_EQ(InTheMiddle(), "3") << "a notch is a board";
    // Parts of a notch are summed up, here to -1, which goes one board to the right.
    for (int i = 0; i < 4; ++i) Wheel(-.25f);
    Run(1);
    EXPECT_EQ(InTheMiddle(), "4") << "and so are four quarters";
}

TEST_F(LobbyViewsTests, NothingTakesTheRowOutOfThePlayersHand) {
    OpenLobby();
    auto& content = *view->GetComponentInChildren<engine::ScrollView>()->content();
    // From here the row is held, and neither the request for board 4 nor the refilled list may
    // move it. The request isn't made up for on release either: 500 units are about 1.2 steps of
    // 406 from board 1, so the row rests on 2.
    row().OnEvent(engine::EventKind::Drag, {});
    content.anchoredPosition(content.anchoredPosition() - engine::Vector2(500, 0));
    const float place = content.anchoredPosition().x;
    gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, "4", true);
    ShowBoards(5);
    Run(1);
    EXPECT_EQ(content.anchoredPosition().x, place);
    row().OnEvent(engine::EventKind::EndDrag, {});
    Run(1);
    EXPECT_EQ(InTheMiddle(), "2");

    gameInfo.ReplaceLobbyBoard(LobbyBoardsType::SpecialBoards, "", true);
    // One frame sets the row moving without letting it arrive, so the special board vanishes while
    // it is the goal.
    Run(.1);
    ShowBoards(4);  // on the way to a board that is gone
    Run(1);
    EXPECT_EQ(InTheMiddle(), "4");
    // Without board 2, board 4 moves from index 3 to 2; the row has to keep to the board and not
    // to the index.
    GetLevelInfo(gameInfo, "2")->Destroy();
    Run(1);
    EXPECT_EQ(InTheMiddle(), "4") << "with one less beside it";
}

TEST_F(LobbyViewsTests, OnlyAnOpenBoardIsChosenAndOnlyOnce) {
    OpenLobby();
    GameFlowContext& gameFlow = contexts.gameFlow();
    Touch("4");
    EXPECT_EQ(InTheMiddle(), "4") << "a locked board can be looked at";
    EXPECT_FALSE(gameFlow.hasStartLevel());

    ShowBoards(7);  // the list grows, and takes its items into use again
    Run(1);
    Touch("2");
    ASSERT_TRUE(gameFlow.hasStartLevel());
    EXPECT_EQ(gameFlow.startLevel().LevelKey, "2");
    Touch("1");
    EXPECT_EQ(gameFlow.startLevel().LevelKey, "2");
}

TEST_F(LobbyViewsTests, TheCardOfABoardReckonsLikeTheServer) {
    auto config = std::make_shared<ConfigSignature>();
    config->Ftrs = std::make_shared<Ftrs>();
    config->Ftrs->VaultOfCoins.E = true;
    gameInfo.ReplaceConfig(config);
    PopupEntity& popup = *OpenPopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup);
    popup.isPopupShowing(true);
    popup.AddDescriptionPopupBoardPosition(true, 0, false);
    view = &engine::LoadView("popups/BoardDescriptionPopup", nullptr, false);
    const auto textOf = [this](const char* name) { return view->Find(name)->GetComponent<engine::Text>()->text(); };

    // 5% of 50 is 2.5 and is rounded to 3, and 0% still gives a gain of 1. The extra share is
    // added to the percentage, so the last row is 10% of 25,000.
    const struct {
        float percentage, extra;
        std::int64_t bet;
        const char* gain;
    } vaults[] = {{5, 0, 100, "5"}, {5, 0, 50, "3"}, {0, 0, 100, "1"}, {.1f, 0, 1'000, "1"}, {5, 5, 25'000, "2,500"}};
    for (const auto& vault : vaults) {
        LevelInfoComponent level;
        level.Bet = vault.bet;
        level.ExtraVaultPercentage = vault.extra;
        popup.Put(level);
        contexts.playerData().ReplaceVaultInfo("", 0, 0, false, 0, 0, "", false, vault.percentage, "", "", false, "",
                                               "", "", {});
        // The same view is updated five times, which is why the checkers are counted afterwards:
        // if each update added its own, there would be more than 30, the 15 of either side.
        view->GetComponent<PopupView>()->Updated(popup.popupRequest(), popup);
        EXPECT_EQ(textOf("VaultGain"), vault.gain) << vault.percentage << "% of " << vault.bet;
    }

    int checkers = 0;
    for (const engine::SceneObject* child : view->Find("Board")->children())
        checkers += child->name() == "Checker" && child->activeSelf();
    EXPECT_EQ(checkers, 30) << "however often it is shown";
}

TEST_F(LobbyViewsTests, WhatTheServerHasSwitchedOnLiesOnTheSill) {
    using Switches = std::vector<BaseFeature Ftrs::*>;
    const Switches games{&Ftrs::Slotsminigame, &Ftrs::Holminigame},
        quests{&Ftrs::Slotsminigame, &Ftrs::Holminigame, &Ftrs::Questsfeature, &Ftrs::QuestsButton};
    // With quests on, their button takes the place of the slots, and a multiplier swaps it for the
    // large one. The names have to stand in the order in which the loop below looks for them, as
    // ElementsAreArray compares by position.
    const struct {
        Switches isOn;
        bool areQuestsLarge;
        std::vector<const char*> lies;
    } sills[] = {
        {{}, true, {}},
        {games, false, {"SlotsGameButton", "BlackjackGameButton", "HLGameButton"}},
        {quests, false, {"BlackjackGameButton", "HLGameButton", "QuestsButton"}},
        {quests, true, {"BlackjackGameButton", "HLGameButton", "SupersizedQuestsButton"}},
        {{&Ftrs::Questsfeature, &Ftrs::QuestsDaily}, false, {"TimedQuestsButton"}},
    };
    OpenLobby();
    for (const auto& sill : sills) {
        auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        // shared_ptr has no operator ->*, hence the plain pointer.
        for (const auto feature : sill.isOn) (config->Ftrs.get()->*feature).E = true;
        gameInfo.isMiniGamesFeatureEnabled(config->Ftrs->Holminigame.E);
        // The contexts last through all the rows, so a multiplier left by the row before has to
        // go.
        if (gameInfo.hasQuestsMultiplier()) gameInfo.RemoveQuestsMultiplier();
        if (sill.areQuestsLarge) gameInfo.ReplaceQuestsMultiplier(2, {});
        gameInfo.ReplaceConfig(config);
        Run(.2);
        std::vector<std::string> lies;
        for (const char* name : {"SlotsGameButton", "BlackjackGameButton", "RoulletGameButton", "HLGameButton",
                                 "QuestsButton", "SupersizedQuestsButton", "TimedQuestsButton", "ChallengeButton"})
            if (view->Find(name)->activeInHierarchy()) lies.push_back(name);
        EXPECT_THAT(lies, testing::ElementsAreArray(sill.lies));
    }
}

}  // namespace game
