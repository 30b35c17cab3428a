/*
 * Follows an opponent's roll from the items used with it to the fall of the dice. RollWith names
 * the items and then lets the roll arrive; a blessing is shown first, then a cup, and only then
 * the dice. No screen is there to play the animations, so the tests replace the components
 * themselves to report an ending, or let time run out. Reports reads back why an item wasn't
 * shown.
 */
#include "app/Timers.h"
#include "backend/reports/BIAttributes.h"
#include "contexts/BI.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "engine/assets/AssetBundle.h"
#include "engine/platform/Files.h"
#include "match/Match.h"

namespace game {
namespace {

constexpr int clover = 31, cup = 14;

/// Before the dice fall, the test shows what the players have, or doesn't.
class RollShowTests : public MatchTests {
protected:
    RollShowTests() {
        // The config and the items must be in place before Start. The category given here makes
        // the clover a blessing and the cup a cup.
        contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>(
            ConfigSignature{.Ftrs = std::make_shared<Ftrs>(Ftrs{.EngineCupsFeature = {true}})}));
        contexts.gameInfo().CreateEntity().Put(VirtualItemComponent{.Id = clover, .Category = Categories::Blessings});
        contexts.gameInfo().CreateEntity().Put(VirtualItemComponent{.Id = cup, .Category = Categories::Cups});
        Start();
    }

    void Load(int item) {
        // Read once and shared by the tests. The clover gets the same bundle as the cup, since
        // only its presence matters here.
        static const auto bundle =
            std::make_shared<engine::AssetBundle>("cups/velvet", engine::ReadFile("bundles/cups/velvet").value());
        items.CreateEntity().AddVirtualItemAssetBundle(item, bundle, VirtualItemType::Cups, 0);
    }
    void RollWith(std::vector<int> itemIds) {
        Turn(Bot);
        // The items have to be known before the dice arrive, or there would be nothing to show
        // ahead of them.
        items.ReplaceRollVirtualItemsUsed(std::move(itemIds), GameplayPlayerType::Opponent);
        CreateEvent(contexts.backend()).AddDiceRolled(GameplayPlayerType::Opponent, {3, 1});
        Step();
    }
    /// What wasn't shown, and why.
    std::vector<std::string> Reports() {
        std::vector<std::string> reports;
        for (const BIEntity& event : contexts.bI().GetGroup(BIMatcher::BIEventAttributes()).entities()) {
            if (event.bIEvent().Name != "VirtualItemNotShown") continue;
            const auto& entries = event.bIEventAttributes().Attributes->entries();
            // Puts the item's number and the reason together, as in "31 NoBundle".
            reports.push_back(*entries[0].second.text() + " " + *entries[3].second.text());
        }
        return reports;
    }

    VirtualItemsContext& items = contexts.virtualItems();
};

TEST_F(RollShowTests, TheBlessingComesFirstThenTheCupThenTheDice) {
    Load(clover);
    Load(cup);
    // There is no item 99. It neither delays the dice nor gets a report.
    RollWith({clover, cup, 99});
    ASSERT_TRUE(items.hasBlessingAnimation());
    EXPECT_FALSE(items.hasCupsAnimation() || gameplay.isShowDiceDrop());

    // Stands in for the screen: with this flag the blessing is over and the cup may follow.
    items.ReplaceBlessingAnimation(clover, GameplayPlayerType::Opponent, false);
    Step();
    ASSERT_TRUE(items.hasCupsAnimation());
    EXPECT_FALSE(gameplay.isShowDiceDrop());

    items.ReplaceCupsAnimation(cup, nullptr, GameplayPlayerType::Opponent, true);
    Step(1);
    EXPECT_TRUE(gameplay.isShowDiceDrop() && gameplay.isThrowDiceFromCup());
    Step();
    EXPECT_FALSE(items.hasBlessingAnimation() || items.hasCupsAnimation());
    EXPECT_THAT(Reports(), testing::IsEmpty());
}

TEST_F(RollShowTests, WhatIsNotShownHoldsUpNobody) {
    StartTimer(contexts.timers(), TimerName::WaitBundleLoad, TimeSpan::FromSeconds(3));
    VirtualItemsEntity& loading = items.CreateEntity();
    loading.AddVirtualItemBundleIsLoading(clover);
    RollWith({clover});
    EXPECT_FALSE(gameplay.isShowDiceDrop());
    // The bundle is no longer loading but never came, so the dice stop waiting on the next step.
    loading.Destroy();
    Step();
    EXPECT_TRUE(gameplay.isShowDiceDrop());
    EXPECT_THAT(Reports(), testing::ElementsAre("31 NoBundle"));
}

TEST_F(RollShowTests, TheDiceFallThoughNothingEverEnds) {
    Load(clover);
    Load(cup);
    RollWith({clover, cup});
    // 90 steps aren't enough for both waits to run out, 110 are. Each item then gets its own
    // report.
    Step(90);
    EXPECT_FALSE(gameplay.isShowDiceDrop());
    Step(20);
    EXPECT_TRUE(gameplay.isShowDiceDrop());
    EXPECT_THAT(Reports(), testing::ElementsAre("31 Timeout", "14 Timeout"));
}

/// The server is ahead: the last roll is still to be shown when the match is over.
TEST_F(RollShowTests, TheLastRollIsShownToo) {
    Load(clover);
    RollWith({clover});
    MatchComponent match = gameplay.match();
    match.Status = MatchStatus::Finished;
    gameplay.Put(match);
    Step();
    EXPECT_TRUE(items.hasBlessingAnimation());
    // A finished match still shows its last roll, but a resigned one drops the blessing and
    // doesn't go on to the dice.
    match.Status = MatchStatus::Resign;
    gameplay.Put(match);
    Step();
    EXPECT_FALSE(items.hasBlessingAnimation() || gameplay.isShowDiceDrop());
}

}  // namespace
}  // namespace game
