
/*
 * Checks two small duties of the lobby: announcing an unlocked board, and putting away the tooltip
 * on experience after a touch. The fixture sets up three boards with their icon entities and
 * enters the lobby. A test then changes the contexts, runs a single frame with Step and looks at
 * what came of it.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Requests.h"
#include "backend/records/Level.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "gameinfo/LevelInfos.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "views/LobbyLevelIconListView.h"
#include "views/TopBarPanelView.h"

namespace game {

FeatureRules LobbyFeatures;

class LobbyFeaturesTests : public RequestTests {
protected:
    LobbyFeaturesTests() {
        std::vector<Level> levels(3);
        for (int i = 0; i < 3; ++i) levels[i].LevelId = i + 1;
        UpdateLevelInfos(contexts.gameInfo(), levels);
        for (const char* index : {"1", "2", "3"})
            contexts.gameResources().CreateEntity().AddLevelIconResource(index, nullptr, nullptr);
        systems.Add(LobbyFeatures, contexts);
        gameFlow.ReplaceGameState(GameState::Lobby);
        Step();
    }

    void Step() {
        Frame();
        systems.Execute();
        systems.Cleanup();
    }

    // Raises the request anew on each call and gives it one frame. The answer is the index of the
    // board on the popup, or "none" if there is no such popup, so a popup left open by an earlier
    // call would be read again.
    std::string AnnouncedBoard() {
        gameFlow.isTryShowBoardUnlockPopup(true);
        Step();
        const PopupEntity* popup = GetPopupEntity(popups, LobbyPopup::LevelUnlocked);
        return popup ? popup->levelInfo().Index : "none";
    }

    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();
    ecs::Feature systems;
};

TEST_F(LobbyFeaturesTests, OnlyTheNewestBoardIsAnnouncedWhenNothingElseShows) {
    for (const char* index : {"2", "3"}) gameFlow.CreateEntity().AddBoardUnlocked(index, false);
    PopupEntity& other = *OpenPopup(popups, PlatformPopup::Settings);
    EXPECT_EQ(AnnouncedBoard(), "none");
    other.Destroy();
    // Both unlocked boards are still waiting here: a try that is turned down must not use them up,
    // or the last one in the lobby would find nothing.
    GameFlowEntity& level = gameFlow.CreateEntity();
    level.AddShowLevelUp(3, 0);
    EXPECT_EQ(AnnouncedBoard(), "none") << "it would lie under the celebration";
    level.Destroy();
    gameFlow.ReplaceGameState(GameState::Gameplay);
    EXPECT_EQ(AnnouncedBoard(), "none");
    gameFlow.ReplaceGameState(GameState::Lobby);
    EXPECT_EQ(AnnouncedBoard(), "3");

    GetPopupEntity(popups, LobbyPopup::LevelUnlocked)->Destroy();
    EXPECT_EQ(AnnouncedBoard(), "none") << "the older one is forgotten";
}

TEST_F(LobbyFeaturesTests, ATouchElsewherePutsTheExperienceAway) {
    using namespace ViewsLookup;
    const struct {
        int view, element;
        bool staysOpen;
    } touches[] = {{TopBarPanelViewName, TopBarPanelView::XPBar, true},
                   {TopBarPanelViewName, TopBarPanelView::AvatarButton, true},
                   {TopBarPanelViewName, TopBarPanelView::SettingsButton, false},
                   {LobbyLevelIconListViewName, 0, false}};
    for (const auto& touch : touches) {
        // Shown again for each touch, since the one before may have closed it.
        gameFlow.ReplaceLobbyXPTooltipShowed(true);
        contexts.input().CreateEntity().AddMouseUp(touch.view, 0);
        // Element 0 means a touch on no control, so only the release of the mouse is sent.
        // Otherwise release and click arrive in the same frame, as Step comes after both.
        if (touch.element)
            contexts.input().CreateEntity().AddInputEvent(touch.view, "", touch.element, InputEventType::PointerClick,
                                                          nullptr);
        Step();
        EXPECT_EQ(gameFlow.lobbyXPTooltipShowed().Visible, touch.staysOpen) << touch.element;
    }
}

}  // namespace game
