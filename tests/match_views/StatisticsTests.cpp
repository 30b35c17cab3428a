/*
 * Fills the player's data bit by bit and checks that the open profile popup keeps up. Tests create
 * the profile, load the popup, add what a server would send and run the view's systems once.
 * TextOf and PicturesIn read back what is shown.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/PlayerData.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"

namespace game {

FeatureRules ViewFeature;

class StatisticsTests : public Stepped {
protected:
    StatisticsTests() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
        contexts.Reset();
        views.Add(ViewFeature, contexts);
    }
    ~StatisticsTests() override {
        // A test has to load the view, because it is destroyed here without asking whether there
        // is one.
        view->DestroyNow();
        contexts.Reset();
    }

    std::string TextOf(const char* name) { return view->Find(name)->GetComponent<engine::Text>()->text(); }
    /// The pictures that show there, in their order.
    std::string PicturesIn(const std::string& place) {
        std::string names;
        for (engine::Image* image : view->Find(place)->GetComponentsInChildren<engine::Image>())
            names += image->sprite()->name + " ";
        return names;
    }

    Contexts& contexts = Contexts::sharedInstance();
    PlayerDataContext& player = contexts.playerData();
    ecs::Feature views;
    engine::SceneObject* view = nullptr;
};

TEST_F(StatisticsTests, TheProfileFollowsWhatTheServerSays) {
    PlayerDataEntity& profile = CreatePlayerProfileEntity(player, 1007);
    view = &engine::LoadView("popups/PlayerProfile");
    // An unknown streak shows a dash, which is not the same as a streak of 0.
    EXPECT_EQ(TextOf("HighestWinStreak"), "–");
    EXPECT_EQ(PicturesIn("LastGames"), "");

    // One is the singular, while 0 and 2 take the plural.
    for (const auto& [streak, text] : {std::pair(0, "0 WINS"), {1, "1 WIN"}, {2, "2 WINS"}}) {
        profile.ReplaceHighestWinStreak(streak);
        views.Execute();
        EXPECT_EQ(TextOf("HighestWinStreak"), text);
    }
    // Added out of order, so the row has to sort by the order number. The game with order 1 is the
    // lost one and belongs in the middle.
    for (const int order : {2, 0, 1}) player.CreateEntity().AddResultOfTheLastGame(order, order != 1);
    for (const int order : {1, 0})
        player.CreateEntity().Put(
            FavouriteItem{7, order, engine::Sprite::Find(order ? "mascots/frog" : "dice/gold-store")});
    views.Execute();
    EXPECT_EQ(PicturesIn("LastGames"), "profile/won profile/lost profile/won ");
    // Two favourites are sorted the same way, and the third place keeps its placeholder picture.
    EXPECT_EQ(PicturesIn("Favourites"), "dice/gold-store mascots/frog frames/score-pip ");
}

}  // namespace game
