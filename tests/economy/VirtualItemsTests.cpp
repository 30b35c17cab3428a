/*
 * Runs the item store's rules against canned answers to web requests and a bundle loader that
 * reads from a temporary folder. A test names the bundles of the manifest, raises the update flag
 * with Ask, supplies the catalogue and the stock with Answer, and then reads what the virtual
 * items context holds. Requests have to be made before they can be answered, so Ask comes first.
 * Step drives the rules by hand, frame by frame.
 */
#include "PackBundles.h"
#include "app/Features.h"
#include "backend/Requests.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "engine/assets/AssetBundle.h"
#include "engine/render/Sprite.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Enum.h"

namespace game {

FeatureRules VirtualItemsStoreFeature, VirtualItemsFeature, VirtualItemsAssetBundlesFeature;

namespace {

class Bundles final : public IAssetBundleLoader {
public:
    engine::Observable<bool> WhenManifestLoaded() const override { return engine::rx::Just(true); }
    const std::vector<std::string>& ManifestBundlesNames() const override { return names; }
    engine::Observable<engine::AssetBundlePtr> LoadFromBundleName(const std::string& name,
                                                                  const std::function<void(float)>&) override {
        // A missing file gives a stream that never emits, so that bundle simply stays unloaded and
        // no error is raised.
        const auto file = engine::ReadFile(folder / ("packed/" + name));
        return file ? engine::rx::Just(std::make_shared<const engine::AssetBundle>(name, *file))
                    : engine::rx::Never<engine::AssetBundlePtr>();
    }
    void UnloadFromBundleName(const std::string&) override {}

    std::vector<std::string> names;
    TemporaryFolder folder;
};

class VirtualItemsTests : public RequestTests {
protected:
    VirtualItemsTests() {
        contexts.dI().ReplaceAssetBundleLoaderHolder(&bundles);
        contexts.gameFlow().isAppLaunchInProgress(true);
        systems.Add(VirtualItemsStoreFeature, contexts);
        systems.Add(VirtualItemsFeature, contexts);
        systems.Add(VirtualItemsAssetBundlesFeature, contexts);
        systems.Initialize();
    }

    // Several frames let a change made by one rule be taken up by another in a later frame.
    void Step() {
        for (int i = 0; i < 3; ++i) {
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }
    // The old calls go first, because Call returns the first match and would otherwise hand back a
    // request from an earlier round.
    void Ask() {
        core.calls.clear();
        gameInfo.isVirtualItemsStoreUpdateRequired(true);
        Step();
    }
    DebugWebRequestCore::Call& Call(const std::string& path) {
        for (DebugWebRequestCore::Call& call : core.calls)
            if (call.request.url.find(path) != std::string::npos) return call;
        throw std::runtime_error("Nobody has asked for " + path);
    }
    /// What an item is, then what the player has of it.
    void Answer(const std::vector<std::pair<std::string, std::string>>& items) {
        // Ids follow the position, from 1, and are the same in both texts. An item with an empty
        // second text uses up its id but is left out of the stock. The first item needs a stock
        // text, since the comma is dropped for id 1 alone.
        std::string catalogue, stock;
        for (int id = 1; const auto& [item, sold] : items) {
            const std::string comma = id == 1 ? "" : ",";
            catalogue += comma + R"({"id":)" + std::to_string(id) + "," + item + "}";
            if (!sold.empty())
                stock += comma + R"({"id":)" + std::to_string(id) + R"(,"currency":"Coins",)" + sold + "}";
            ++id;
        }
        Call("getVirtualItems").Answer(R"({"items":[)" + catalogue + "]}");
        Call("getItemsStore").Answer(R"({"data":[)" + stock + "]}");
        Step();
    }
    std::string Shown() {
        std::string shown;
        for (const auto& [category, items] : contexts.virtualItems().sortedItemsToShow().SortedItems) {
            shown += ToText(category) + ":";
            for (const StoreItemInfo& item : items) shown += " " + item.Name + " " + std::to_string(item.Counter);
            shown += "; ";
        }
        return shown;
    }

    GameInfoContext& gameInfo = contexts.gameInfo();
    Bundles bundles;
    // Declared after bundles and so destroyed before it, while the loader that the rules use still
    // exists.
    ecs::Feature systems;
};

TEST_F(VirtualItemsTests, TheStoreShowsWhatCanBeHadAndFirstWhatIsInUse) {
    // Names are given but no files, so the list must not wait for a bundle to load.
    bundles.names = {"dice/ivory", "dice/gold", "dice/ebony", "dice/garnet", "dice/permanent/heirloom", "cups/copper"};
    Ask();
    Answer({
        {R"("category":"Blessings","name":"Unseen")", R"("state":1,"isInStore":true)"},
        {R"("category":"Mascots","name":"Snail")", R"("state":1,"isInStore":true,"usesPerPurchase":5)"},
        {R"("category":"Dice","name":"Ivory")", R"("state":1,"price":200,"isInStore":true,"usesPerPurchase":10)"},
        {R"("category":"Dice","name":"Ebony")", R"("state":1,"price":800,"isInStore":true,"usesPerPurchase":10)"},
        {R"("category":"Dice","name":"Garnet")", R"("state":0,"price":900,"isInStore":true,"usesPerPurchase":10)"},
        {R"("category":"Dice","name":"Gold")", R"("state":3,"usesLeft":3,"usesPerPurchase":10)"},
        {R"("category":"Dice","name":"Heirloom","isPermanent":true)", R"("state":4,"usesLeft":1)"},
        {R"("category":"Dice","name":"Gold")", R"("state":2)"},
        {R"("category":"Dice","name":"Ivory")", ""},
        {R"("category":"Cups","name":"Copper")", R"("state":1,"isInStore":true)"},
        {R"("category":"Gifts","name":"Present")", R"("state":1,"isInStore":true)"},
    });
    // Among the dice, Heirloom with state 4 leads, then Gold with three uses left, then those for
    // sale from 800 down to 200, and Garnet, of state 0, last despite its price of 900. The number
    // is usesLeft where that is given and usesPerPurchase otherwise. Copper stays out although its
    // bundle is named.
    EXPECT_EQ(Shown(), "Dice: Heirloom 1 Gold 3 Ebony 10 Ivory 10 Garnet 10; Mascots: Snail 5; ");
    EXPECT_EQ(contexts.virtualItems().GetGroup(VirtualItemsMatcher::NewVirtualItem()).count(), 1u);

    // An empty catalogue together with a failed stock request must not clear the store. Answer
    // gave eleven items, one of them without stock, and ten are still held.
    Ask();
    Call("getVirtualItems").Answer(R"({"items":[]})");
    Call("getItemsStore").Fail(404);
    Step();
    EXPECT_EQ(gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).count(), 10u) << "without an answer all stays";
}

/// They would be stuck in the air.
TEST_F(VirtualItemsTests, DiceWithoutAllTheirFacesAreNotThrown) {
    engine::WriteFile(bundles.folder / "assets/art/index.tsv", "face\t1\t1\t0\t0\t0\t0\t1\t0\t0\t0\t0\t0\n");
    engine::WriteFile(bundles.folder / "assets/art/face.png", "");
    // The comprehension gives Ivory twelve names, 1 to 6 and tumble-1 to tumble-6, all with the
    // same picture; Gold gets just the 1. The result goes to the packed folder, where Bundles
    // looks.
    PackBundles(bundles.folder, R"(
faces = {f'{look}{number}': 'art/face' for look in ('', 'tumble-') for number in range(1, 7)}
def bundles():
    return {'dice/ivory': faces, 'dice/gold': {'1': 'art/face'}}
)",
                "packed");
    bundles.names = {"dice/ivory", "dice/gold"};
    Ask();
    Answer({{R"("category":"Dice","name":"Ivory")", R"("state":2)"},
            {R"("category":"Dice","name":"Gold")", R"("state":2)"}});
    VirtualItemsContext& items = contexts.virtualItems();
    SetVirtualItem(items, 1, VirtualItemType::Dice, GameplayPlayerType::Player);
    SetVirtualItem(items, 2, VirtualItemType::Dice, GameplayPlayerType::Opponent);
    Step();
    EXPECT_TRUE(FindItemBundle(items, 1));
    // Gold's bundle was packed too, so it is turned down for its missing faces and not for want of
    // a file.
    EXPECT_FALSE(FindItemBundle(items, 2));
}

/// The mark of a new item stays until the server has heard that it was seen.
TEST_F(VirtualItemsTests, NewItemsAreSeenKindByKind) {
    bundles.names = {"dice/ivory", "dice/gold"};
    Ask();
    Answer({{R"("category":"Dice","name":"Ivory")", R"("state":3,"usesLeft":3)"},
            {R"("category":"Dice","name":"Gold")", R"("state":3,"usesLeft":3)"},
            {R"("category":"Mascots","name":"Snail")", R"("state":3,"usesLeft":3)"}});
    const auto marks = contexts.virtualItems().GetGroup(VirtualItemsMatcher::NewVirtualItem());
    // Replacing the category counts as a change even when the value stays the same, which is what
    // makes the second look at Dice ask again.
    const auto look = [&](Categories category) {
        core.calls.clear();
        contexts.virtualItems().ReplaceCurrentInventoryCategory(category);
        Step();
    };
    EXPECT_EQ(marks.count(), 3u);
    // None of the new items is a cup, so there is nothing to report.
    look(Categories::Cups);
    EXPECT_TRUE(core.calls.empty());
    look(Categories::Dice);
    ASSERT_EQ(core.calls.size(), 1u);
    // Both dice, ids 1 and 2, go out in one request; the Snail, id 3, is of another category.
    EXPECT_THAT(core.calls[0].request.body, testing::HasSubstr("[1,2]"));
    core.calls[0].Fail(404);
    Step();
    EXPECT_EQ(marks.count(), 3u);
    look(Categories::Dice);
    core.calls.at(0).Answer("{}");
    Step();
    // The two dice lose their marks once the answer is in; the Snail keeps its own, as Mascots
    // were not looked at.
    EXPECT_EQ(marks.count(), 1u);
}

}  // namespace
}  // namespace game
