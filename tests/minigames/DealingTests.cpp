/*
 * Deals cards on a small table and checks what ends up in its hands. The fixture supplies a view
 * with a CardTable and three heaps, for the right and left hand and the house, and SuitsOf reads
 * the cards of a heap. Deal brings cards in with a callback for the end, while Lay puts them down
 * without one. Clear empties the table between rounds.
 */
#include "minigames/blackjack/CardTable.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Text.h"
#include "minigames/blackjack/BlackJackHeapView.h"
#include "resources/Sounds.h"

namespace game {

class DealingTests : public Stepped {
protected:
    DealingTests() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
        Contexts::sharedInstance().Reset();
        Contexts::sharedInstance().dI().ReplaceSoundManagerHolder(&sounds);
        engine::ReadAssetTextsFrom([folder = engine::AssetTextsOfFolder("assets")](const std::string& path) {
            return path == "views/table.xml" ? R"(<View>
                <CardTable right="Right" left="Left" house="House"/>
                <Object name="Source"/>
                <Use name="Right" widget="cards/heap" points=""/><Use name="Left" widget="cards/heap" points=""/>
                <Use name="House" widget="cards/heap" points=""/></View>)"
                                             : folder(path);
        });
        view = &engine::LoadView("table");
    }
    ~DealingTests() override {
        // The view is destroyed before the contexts and the asset reader are put back.
        view->DestroyNow();
        engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
        Contexts::sharedInstance().Reset();
    }

    // The rank is left out, so cards in these tests have to differ by suit to be told apart.
    std::vector<CardSuitType> SuitsOf(const char* hand) {
        std::vector<CardSuitType> suits;
        for (const CardData& card : view->Find(hand)->GetComponent<BlackJackHeapView>()->cards())
            suits.push_back(card.Suit);
        return suits;
    }

    SoundsHeard sounds;
    engine::SceneObject* view;
};

TEST_F(DealingTests, ASplitPairLiesAsTheServerSays) {
    const CardData heart{CardSuitType::Hearts, CardRankType::Eight}, spade{CardSuitType::Spades, CardRankType::Eight};
    CardTable::Cards pair, split;
    // The hands are right, left and house. Before the split the left one is empty.
    pair.Hands = {{{{heart, spade}}, {}, {{heart}}}};
    // The next card is like the one that has moved.
    split.Hands = {{{{heart, spade}}, {{spade}}, {{heart}}}};
    split.IsSplit = true;
    auto& table = *view->GetComponent<CardTable>();
    // Four ways lead to the same table: with the pair seen before or not, and with the split dealt
    // or laid down at once.
    for (const bool wasPairSeen : {true, false})
        for (const bool isBack : {false, true}) {
            table.Clear();
            if (wasPairSeen) table.Deal(pair, [] {});
            // Lets the pair arrive before the split follows. Without a pair the table just stays
            // empty.
            Frames(20);
            isBack ? table.Lay(split) : table.Deal(split, [] {});
            Frames(20);
            EXPECT_THAT(SuitsOf("Right"), testing::ElementsAre(CardSuitType::Hearts, CardSuitType::Spades))
                << wasPairSeen << isBack;
            EXPECT_THAT(SuitsOf("Left"), testing::ElementsAre(CardSuitType::Spades)) << wasPairSeen << isBack;
        }
}

TEST_F(DealingTests, TheNextHandIsBrightAgain) {
    const CardData heart{CardSuitType::Hearts, CardRankType::Eight};
    CardTable::Cards split;
    split.Hands = {{{{heart}}, {{heart}}, {{heart}}}};
    split.IsSplit = true;
    // The left hand plays, so the points of the right one are dimmed.
    split.ActiveHand = HandSign::Left;
    auto& table = *view->GetComponent<CardTable>();
    const auto& points = *view->Find("Right")->Find("PointText")->GetComponent<engine::Text>();
    table.Lay(split);
    EXPECT_LT(points.alpha(), 1);
    table.Clear();
    // No frame runs in between, so Clear itself has to restore the brightness.
    EXPECT_EQ(points.alpha(), 1);
}

}  // namespace game
