/*
 * Checks what the player sees when the game state changes. One test counts camera renderings while
 * a picture of the outgoing screen covers the new one and fades; the other checks that an object
 * is active only in the states its switch lists. Both drive the shared contexts, which the fixture
 * resets at its end so that no state reaches later tests.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/Views.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"

namespace game {

FeatureRules ViewFeature;

struct ScreenChangeTests : Views {
    ~ScreenChangeTests() override { contexts.Reset(); }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(ScreenChangeTests, ThePictureOfTheOldScreenIsTakenBeforeItGoes) {
    contexts.Reset();
    GameFlowContext& gameFlow = contexts.gameFlow();
    engine::SceneObject& view =
        Load("<View><Canvas/><Camera/><ScreenChangeView camera='.' image='.'/><RawImage/></View>");
    auto& image = *view.GetComponent<engine::RawImage>();
    int pictures = 0;
    const auto counting = view.GetComponent<engine::Camera>()->rendered([&](engine::Unit) { ++pictures; });

    gameFlow.ReplaceGameState(GameState::Preloader);
    // Neither the first state nor the same state set again takes a picture; the count rises only
    // when Lobby follows Preloader.
    gameFlow.ReplaceGameState(GameState::Preloader);
    EXPECT_EQ(pictures, 0);
    gameFlow.ReplaceGameState(GameState::Lobby);
    EXPECT_EQ(pictures, 1);
    Frames(2);
    gameFlow.ReplaceGameState(GameState::Gameplay);  // while the last one still fades
    // Three frames after the second change the picture is still up, and after six it is gone,
    // although the first fade had already run for two.
    Frames(3);
    EXPECT_TRUE(image.enabled());
    Frames(3);
    EXPECT_FALSE(image.enabled()) << "nothing is left in front of the match";
}

TEST_F(ScreenChangeTests, AScreenIsThereInItsStatesOnly) {
    ecs::Feature views;
    ViewFeature(views, contexts);
    engine::SceneObject& screen =
        *Load("<View><ScreenSwitch states='Preloader, Lobby'/><Object name='Screen'/></View>").Find("Screen");
    const auto isThereIn = [&](GameState state) {
        contexts.gameFlow().ReplaceGameState(state);
        // The rules run after each change, before the object is looked at.
        views.Execute();
        return screen.activeSelf();
    };
    EXPECT_FALSE(isThereIn(GameState::SignIn));
    EXPECT_TRUE(isThereIn(GameState::Lobby));
    EXPECT_FALSE(isThereIn(GameState::Gameplay));
    EXPECT_TRUE(isThereIn(GameState::Preloader));
}

}  // namespace game
