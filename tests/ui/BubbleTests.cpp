/*
 * Runs the bubble feature over a small scene with a message bubble and a wallet bubble, and judges
 * it by the texts left on active objects. A test puts requests into the popup context, lets time
 * go by with Pass, and reads the outcome with Shown. The contexts are shared by the whole program,
 * so the fixture empties them before and after each test.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/Views.h"
#include "engine/platform/Files.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"

namespace game {

FeatureRules BubbleFeature;

class BubbleTests : public Views {
protected:
    BubbleTests() {
        contexts.Reset();
        files["animators/bubble.xml"] = engine::ReadFile("assets/animators/bubble.xml").value_or("");
        view = &Load(R"(
            <View>
              <BubbleManager/>
              <Object name="Message" active="false" animator="bubble">
                <InfoBubbleView message="Text"/>
                <Object name="Panel"><CanvasGroup/><Text name="Text"/></Object>
              </Object>
              <Object name="Wallet" active="false" animator="bubble">
                <WalletBubbleView coins="Panel"/>
                <Text name="Panel"><CanvasGroup/><CounterComponent/></Text>
              </Object>
            </View>)");
        BubbleFeature(systems, contexts);
    }
    ~BubbleTests() override {
        // The frame carries out the destruction while the contexts are still filled; only then are
        // they emptied.
        view->Destroy();
        Frame();
        contexts.Reset();
    }

    /// So many tenths of a second.
    void Pass(int frames) {
        // The engine's frame comes first, so the systems see the state that this frame has left.
        while (frames-- > 0) {
            Frame();
            systems.Execute();
        }
    }

    std::vector<std::string> Shown() {
        std::vector<std::string> texts;
        for (const engine::Text* text : view->GetComponentsInChildren<engine::Text>()) texts.push_back(text->text());
        return texts;
    }

    Contexts& contexts = Contexts::sharedInstance();
    ecs::Feature systems;
    engine::SceneObject* view = nullptr;
};

TEST_F(BubbleTests, TheNewestMessageIsShownForAWhile) {
    for (const char* message : {"one", "two"}) {
        ShowInfoBubble(contexts.popup(), message);
        Pass(20);
        EXPECT_THAT(Shown(), testing::ElementsAre(message));
    }
    // "two" was still there after 20 passes, or 2 seconds, and is gone after 35.
    Pass(15);
    EXPECT_THAT(Shown(), testing::IsEmpty());
}

TEST_F(BubbleTests, TheWalletCountsToTheBalanceAndStaysUntilItIsClosed) {
    PlayerDataEntity& player = CreatePlayerProfileEntity(contexts.playerData(), 7);
    player.ReplaceWallet(1000);
    // The second amount is above 2,147,483,647, so a 32-bit count would break here. It is counted
    // up from 1,100, where the first round left the wallet.
    for (const std::int64_t coins : {1'100L, 3'000'000'000L}) {
        PopupEntity& request = contexts.popup().CreateEntity();
        request.AddWalletMessageInfo(player.wallet().Coins, .5f);
        // Long enough that the bubble cannot run out during the 102 passes before CloseBubble.
        request.AddBubbleDuration(2147483648);
        request.AddShowBubble(BubbleAlias::Wallet);
        Pass(2);
        EXPECT_THAT(Shown(), testing::ElementsAre(std::to_string(player.wallet().Coins)));
        player.ReplaceWallet(coins);
        Pass(100);
        EXPECT_THAT(Shown(), testing::ElementsAre(std::to_string(coins)));
        CloseBubble(contexts.popup(), BubbleAlias::Wallet);
        Pass(5);
        EXPECT_THAT(Shown(), testing::IsEmpty());
    }
}

TEST_F(BubbleTests, OneThatIsAskedForAgainStaysForAsLongAgain) {
    for (int i = 0; i < 2; ++i) {
        contexts.popup().CreateEntity().AddShowBubble(BubbleAlias::Wallet);
        Pass(20);
    }
    // By now 40 passes have gone since the first request but only 20 since the second. There is
    // one text, as the same bubble is kept.
    EXPECT_EQ(Shown().size(), 1u);
    Pass(15);
    EXPECT_THAT(Shown(), testing::IsEmpty());
}

}  // namespace game
