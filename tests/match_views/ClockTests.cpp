/*
 * Follows the opponent's clock through turns, the end of a match and a rematch. The fixture loads
 * that player's widget alone on a level with a time limit for the match, and Show runs one pass of
 * the view's systems. A test replaces the match, turn or timer in gameplay, calls Show and reads
 * the clock.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Text.h"
#include "match/GameplayPlayerType.h"

namespace game {

FeatureRules ViewFeature;

/// The opponent's, on a board where five minutes are for all moves.
class ClockTests : public Stepped {
protected:
    ClockTests() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
        contexts.Reset();
        gameplay.CreateEntity().Put(LevelInfoComponent{.AgainstTheClock = true, .SecondsPerMatch = 300});
        engine::ReadAssetTextsFrom([folder = engine::AssetTextsOfFolder("assets")](const std::string& path) {
            return path == "views/opponent.xml" ? "<View><Use widget=\"match/player\" side=\"Opponent\"/></View>"
                                                : folder(path);
        });
        clock = engine::LoadView("opponent").Find("Clock")->GetComponent<engine::Text>();
        systems.Add(ViewFeature, contexts);
        systems.Initialize();
    }
    ~ClockTests() override {
        engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
        contexts.Reset();
    }

    void Show() {
        Frame();
        systems.Execute();
        systems.Cleanup();
    }

    Contexts& contexts = Contexts::sharedInstance();
    GameplayContext& gameplay = contexts.gameplay();
    ecs::Feature systems;
    engine::Text* clock;
};

TEST_F(ClockTests, ItRestsInTheOtherSidesTurnAndARematchWindsItUp) {
    gameplay.ReplaceMatch(1, MatchStatus::Started, {}, false);
    gameplay.ReplaceMoveOrder(GameplayPlayerType::Opponent, 1);
    Show();
    // Taken before a timer exists, as the colour to compare the later ones with.
    const engine::Color calm = clock->color();
    // In milliseconds, 31 seconds used and 269 left of the 300. The clock shows 4 * 60 + 29 = 269
    // as 04:29.
    gameplay.CreateEntity().AddGameTimer(GameplayPlayerType::Opponent, 31'000, 269'000, true);
    Show();
    EXPECT_EQ(clock->text(), "04:29");
    EXPECT_NE(clock->color(), calm) << "half a minute is long";

    // The timer is still there but the turn is the player's, so the time stays and the warning
    // colour goes.
    gameplay.ReplaceMoveOrder(GameplayPlayerType::Player, 2);
    Show();
    EXPECT_EQ(clock->text(), "04:29");
    EXPECT_EQ(clock->color(), calm);

    gameplay.ReplaceMatch(1, MatchStatus::Finished, {}, false);
    Show();
    EXPECT_EQ(clock->text(), "04:29");
    // The old timer still says 269 seconds. The new match number has to outweigh it and bring back
    // the full 300, shown as 05:00.
    gameplay.ReplaceMatch(2, MatchStatus::Started, {}, false);
    Show();
    EXPECT_EQ(clock->text(), "05:00");
}

}  // namespace game
