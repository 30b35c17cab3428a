/*
 * Checks which events are posted for friends to read, and when. The fixture runs the share systems
 * over a win, a closed popup or a new level and collects what reached the Facebook provider. A win
 * is recorded first and posted when its popup closes, so the tests call Win before Close. Nothing
 * is posted until sharing is enabled.
 */
#include "Application.h"
#include "TemporaryFolder.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Requests.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/Social.h"
#include "engine/platform/Preferences.h"
#include "match/GameplayPlayerType.h"
#include "platform/Providers.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

FeatureRules ShareFeature;

class ShareTests : public RequestTests {
protected:
    ShareTests() {
        systems.Add(ShareFeature, contexts);
        contexts.gameInfo().CreateEntity().Put(PlayerInfoComponent{.Id = 1007, .Type = GameplayPlayerType::Player});
    }

    /// What friends have read since the last time.
    std::string Posted() {
        systems.Execute();
        std::string text;
        // Taking the posts also empties the list, so each call sees only what is new.
        for (const Share& share : std::exchange(providers.facebook.posts, {})) {
            text += share.Event;
            for (int detail : share.Details) text += ' ' + std::to_string(detail);
        }
        return text;
    }

    std::string Close(PopupAlias alias) {
        PopupEntity& popup = contexts.popup().CreateEntity();
        // Each popup carries board 4, but only the one for an unlocked level posts it.
        popup.AddBoardUnlocked("4", false);
        ReplacePopupRequest(popup, alias, false);
        return Posted();
    }

    void Win(const std::string& board, std::int64_t winner) {
        GameplayContext& gameplay = contexts.gameplay();
        // Removes the board of the previous win, so the systems find a single one.
        for (GameplayEntity& level : gameplay.GetGroup(GameplayMatcher::LevelInfo()).entities()) level.Destroy();
        gameplay.CreateEntity().Put(LevelInfoComponent{.Index = board, .IsChallenge = true});
        gameplay.Put(MatchResultComponent{.WinnerId = winner, .WinType = MatchWinType::Gammon});
        systems.Execute();
    }

    // Members are built in this order: the preferences need the folder, and the services need
    // both.
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    EngineServices services{contexts, preferences, nullptr, folder.path()};
    Providers providers{contexts.plugins()};
    ecs::Feature systems;
};

TEST_F(ShareTests, FriendsHearOnlyOfWhatWentWellAndOnlyIfThePlayerLikes) {
    Win("12_3", 1007);
    EXPECT_EQ(Close(MatchPopup::EndGameYouWon), "");
    contexts.social().ReplaceShareEnabled(true);

    // Won again now that sharing is on. Board 12_3 is posted as 12, without the part after the
    // underscore.
    Win("12_3", 1007);
    EXPECT_EQ(Close(MatchPopup::EndGameYouWon), "page.feeds.postUserWon 12 2");
    EXPECT_EQ(Close(MatchPopup::EndGameYouWon), "") << "each win once";
    // The winner is not player 1007, so there is nothing to tell.
    Win("5", 17);
    EXPECT_EQ(Close(MatchPopup::EndGameYouWon), "");

    EXPECT_EQ(Close(LobbyPopup::LevelUnlocked), "page.feeds.unlockLocation 4");
    // Level 9 passes in silence while level 10 is posted.
    contexts.gameFlow().CreateEntity().AddShowLevelUp(9, 0);
    EXPECT_EQ(Posted(), "");
    contexts.gameFlow().CreateEntity().AddShowLevelUp(10, 0);
    EXPECT_EQ(Posted(), "page.feeds.levelUp 10");

    TestApplication page;
    // With a page around the game the event goes to the page as a call, and the provider gets no
    // post.
    page.hasPage = true;
    contexts.dI().ReplaceApplicationHolder(&page);
    Win("7", 1007);
    EXPECT_EQ(Close(MatchPopup::EndGameYouWon), "") << "the page around the game tells it in its own way";
    EXPECT_THAT(page.calls, testing::ElementsAre("page.feeds.postUserWon(7, 2)"));
}

}  // namespace game
