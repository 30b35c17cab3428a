/*
 * Shows the stake panel of a match and reads the text it has after given times, taps and bets. The
 * fixture fills the shared contexts, loads a view that holds nothing but the panel, and keeps its
 * text in words. A test changes the contexts or taps, lets Run pass the time, then reads words.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "views/BetScorePanelView.h"

namespace game {

FeatureRules InputFeature, ViewFeature;

class BetPanelTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
    }

    BetPanelTests() {
        contexts.Reset();
        CreatePlayerProfileEntity(contexts.playerData(), 1007).AddWallet(300);
        CreateOpponentProfileEntity(contexts.opponentData(), 1).AddWallet(5000);
        contexts.opponentData().entities()[0].AddScore(2);
        gameplay.CreateEntity().Put(LevelInfoComponent{.Bet = 200, .MaxBet = 10'000});
        gameplay.ReplaceDoubleInfo(0, GameplayPlayerType::None, 200, {});
        // One path gets a made-up view and the rest still comes from the folder. The destructor
        // puts the plain folder back, or later tests would read through this function.
        engine::ReadAssetTextsFrom([folder = engine::AssetTextsOfFolder("assets")](const std::string& path) {
            return path == "views/stake.xml" ? "<View><Use widget=\"match/stake\"/></View>" : folder(path);
        });
        words = engine::LoadView("stake").Find("Words")->GetComponent<engine::Text>();
        systems.Add(InputFeature, contexts);
        systems.Add(ViewFeature, contexts);
        systems.Initialize();
    }
    ~BetPanelTests() override {
        engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
        contexts.Reset();
    }

    void Run(double seconds) {
        // Ten passes make a second, so Run(1.5) makes 15 and the Run(.2) of a tap makes 2.
        for (int i = 0; i < seconds * 10; ++i) {
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }
    void Tap() {
        contexts.input().CreateEntity().AddInputEvent(ViewsLookup::BetScorePanelViewName, "",
                                                      ViewsLookup::BetScorePanelView::SwitchButton,
                                                      InputEventType::PointerClick, nullptr);
        Run(.2);
    }

    Contexts& contexts = Contexts::sharedInstance();
    // Taken from contexts, so it has to be declared after it.
    GameplayContext& gameplay = contexts.gameplay();
    ecs::Feature systems;
    engine::Text* words;
};

TEST_F(BetPanelTests, PagesTakeTurnsUntilThePlayerTurnsThemAndANewBetShowsAtOnce) {
    // The most is the bet plus the smaller wallet: 200 + 300 = 500. The opponent's score of 2
    // stands first.
    const std::vector<std::string> pages{"2/0", "Bet 200", "Max bet 500", "2/0"};
    for (const std::string& page : pages) {
        // A page stays three seconds, so this looks at the middle of it.
        Run(1.5);
        EXPECT_EQ(words->text(), page);
        Run(1.5);
    }
    // Three pages, so three taps lead once around.
    Tap();
    Tap();
    Tap();
    Run(9);
    EXPECT_EQ(words->text(), "Bet 200");

    gameplay.ReplaceDoubleInfo(1, GameplayPlayerType::Opponent, 400, DoubleStatus::Successful);
    Run(1);
    EXPECT_EQ(words->text(), "Bet 400");
    // Four seconds after the new bet the next page is due, with 400 + 300 = 700.
    Run(3);
    EXPECT_EQ(words->text(), "Max bet 700");

    // The panel has to live on without the opponent's wallet and score.
    OpponentProfile(contexts.opponentData()).Destroy();
    Run(9);
    EXPECT_EQ(words->text(), "Max bet 700");
}

}  // namespace game
