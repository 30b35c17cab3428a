/*
 * Keeps the table of things that a player can own, and answers the requests to list, buy, equip
 * and use them. The table is the same for everybody; what a player has lies in Inventory, one
 * OwnedItem for an id, joined to the table by that id. Purchases and prizes both come in through
 * Add, and uses go out through SpendUse, whether a request or a match result calls for it. Adding,
 * equipping, taking off and using up set UpdViStore in the player's EventsUpdate.
 */
#include "server/answers/Items.h"

#include <algorithm>

#include "backend/records/EventsUpdate.h"
#include "backend/records/PurchaseVirtualItemResult.h"
#include "backend/requests/GetStoreItemsRequest.h"
#include "backend/requests/GetVirtualItemsStoreRequest.h"
#include "backend/requests/PurchaseVirtualItemRequest.h"
#include "backend/requests/SelectVirtualItemRequest.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/StoreItemAckRequest.h"
#include "backend/requests/UseVirtualItemRequest.h"
#include "practice/Experience.h"
#include "practice/Inventory.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

// Inventories keep these ids, so a row can't simply be dropped or renumbered: select looks up the
// owned items here, and one unknown id would refuse the whole request with 404. Heather dice cost
// 1'500 coins for 10 uses, from level 6 on.
constexpr Item items[] = {
    {1, "Dice", "Ivory", 200, 10, 1, "dice/ivory-store"},
    {2, "Dice", "Walnut", 400, 10, 2, "dice/walnut-store"},
    {3, "Dice", "Ebony", 800, 10, 4, "dice/ebony-store"},
    {4, "Dice", "Heather", 1'500, 10, 6, "dice/heather-store"},
    {5, "Dice", "Garnet", 3'000, 10, 9, "dice/garnet-store"},
    {6, "Dice", "Gold", 0, 25, 1, "dice/gold-store"},
    {11, "Cups", "Leather", 300, 10, 1, "cups/leather-store"},
    {12, "Cups", "Walnut", 600, 10, 3, "cups/walnut-store"},
    {13, "Cups", "Copper", 1'200, 10, 5, "cups/copper-store"},
    {14, "Cups", "Velvet", 2'500, 10, 8, "cups/velvet-store"},
    {15, "Cups", "Heirloom", 40'000, 1, 12, "cups/copper-store", nullptr, Item::Permanent},
    {21, "Mascots", "Snail", 500, 5, 1, "mascots/snail"},
    {22, "Mascots", "Frog", 900, 5, 3, "mascots/frog"},
    {23, "Mascots", "Hedgehog", 1'600, 5, 5, "mascots/hedgehog"},
    {24, "Mascots", "Robin", 2'800, 5, 7, "mascots/robin"},
    {31, "Blessings", "Clover", 250, 5, 1, "blessings/clover", "blessing_clover"},
    {32, "Blessings", "Stone", 450, 5, 2, "blessings/stone", "blessing_stone"},
    {33, "Blessings", "Bell", 900, 5, 4, "blessings/bell", "blessing_bell"},
    {34, "Blessings", "Lantern", 1'800, 5, 6, "blessings/lantern", "blessing_lantern"},
    {35, "Blessings", "Laurel", 2, 10, 1, "objects/laurel", "blessing_bell", Item::ForDollars},
    {41, "Gifts", "A small present", 100, 1, 1, "gifts/present"},
};

const Item& ItemWithId(int id) {
    const auto item = std::ranges::find(items, id, &Item::id);
    if (item == std::end(items)) throw Refusal(404);
    return *item;
}

std::string FullNameOf(const Item& item) {
    // The category is a plain pointer, so a string_view is needed to compare the text and not the
    // address. Item 13 becomes "Copper shaker", while item 31 stays "Clover".
    const char* kind = std::string_view(item.category) == "Dice"   ? " dice"
                       : std::string_view(item.category) == "Cups" ? " shaker"
                                                                   : "";
    return std::string(item.name) + kind;
}

std::string PictureOf(const PracticeServer& server, const Item& item) {
    return server.http.url() + "/art/" + item.picture + ".png";
}

/// Null when the player has never had one.
static OwnedItem* Find(Player& player, int id) {
    // The result points into the vector itself, so it must not be kept across Add, whose
    // emplace_back may move all the items.
    auto& owned = player.Get<Inventory>().Items;
    const auto found = std::ranges::find(owned, id, &OwnedItem::Id);
    return found == owned.end() ? nullptr : &*found;
}

static OwnedItem& Add(Player& player, int id, int uses) {
    // A used-up item keeps its entry and its Spent count, so getting it again adds to that entry
    // and makes no second one: 3 uses left and 10 bought are 13.
    OwnedItem* owned = Find(player, id);
    if (!owned) owned = &player.Get<Inventory>().Items.emplace_back(OwnedItem{.Id = id});
    owned->Uses += uses;
    player.Get<EventsUpdate>().UpdViStore = true;
    return *owned;
}

void GiveItem(Player& player, int id, int uses) {
    Add(player, ItemWithId(id).id, uses).IsNew = true;
    auto& won = player.Get<Inventory>().LastWon;
    // Erasing before inserting keeps each id once, the newest in front: after 5, 3, 1, winning 3
    // again gives 3, 5, 1.
    std::erase(won, id);
    won.insert(won.begin(), id);
}

std::vector<int> FavouriteItems(Player& player) {
    // A copy is sorted, so the inventory keeps its own order. Items never spent drop out, and
    // equals stay as they were: Spent counts of 2, 0, 5, 2 give the third, the first and the
    // fourth.
    std::vector<OwnedItem> items = player.Get<Inventory>().Items;
    std::erase_if(items, [](const OwnedItem& item) { return !item.Spent; });
    std::ranges::stable_sort(items, std::greater(), &OwnedItem::Spent);
    std::vector<int> ids;
    for (const OwnedItem& item : items) ids.push_back(item.Id);
    return ids;
}

std::vector<int> LastWonItems(Player& player) { return player.Get<Inventory>().LastWon; }

std::vector<int> ItemsInUse(PracticeServer& server, std::int64_t id) {
    std::vector<int> inUse;
    if (Player* player = server.players.Find(id)) {
        for (const OwnedItem& owned : player->Get<Inventory>().Items)
            if (owned.IsInUse) inUse.push_back(owned.Id);
    } else if (IsOn(server, "unitycups")) {
        // Each of the folk has favourites, but not of every kind.
        const int taste = static_cast<int>(id);
        // The choice follows from the id alone, so it is the same whenever somebody asks. Id 4
        // gets dice 5, mascot 21, shaker 14 and blessing 32; id 7 gets dice 3, mascot 24 and
        // blessing 33, but no shaker, being odd.
        inUse = {1 + taste % 5, 21 + taste % 4};
        if (taste % 2 == 0) inUse.push_back(12 + taste / 2 % 3);
        if (taste % 3 == 1) inUse.push_back(31 + taste / 3 % 4);
    }
    return inUse;
}

void TakeOff(Player& player, int id) {
    if (OwnedItem* owned = Find(player, id)) owned->IsInUse = false;
    player.Get<EventsUpdate>().UpdViStore = true;
}

static void SpendUse(Player& player, int id) {
    OwnedItem* owned = Find(player, id);
    if (!owned || !owned->Uses) return;
    // Spent goes up for permanent items too, which lets them be favourites, but their Uses stay.
    // For the others the last use also takes the item off, so that nothing with 0 uses remains
    // equipped.
    ++owned->Spent;
    if (ItemWithId(id).kind == Item::Permanent) return;
    if (!--owned->Uses) owned->IsInUse = false;
    player.Get<EventsUpdate>().UpdViStore = true;
}

static const Answer<GetVirtualItemsStoreRequest> catalogue([](Call& call, const GetVirtualItemsStoreRequest&) {
    virtualitems::Store store;
    for (const Item& item : items) {
        virtualitems::StoreItem shown;
        shown.ID = item.id;
        shown.Category = item.category;
        shown.Name = item.name;
        shown.CanUse = true;
        shown.IsPermanent = item.kind == Item::Permanent;
        shown.IconUrl = PictureOf(call.server, item);
        if (item.sound) shown.SoundUrl = call.server.http.url() + "/sounds/" + item.sound + ".ogg";
        store.StoreItems.push_back(std::move(shown));
    }
    return store;
});

static ItemState StateOf(const Item& item, const OwnedItem* owned, int level) {
    // Uses left count before the level, so an item that was won early can be used below its
    // minLevel. Once used up, it is for sale or locked again: at level 3, garnet dice with a
    // minLevel of 9 are Locked.
    if (owned && owned->Uses)
        return owned->IsInUse ? ItemState::Equipped : owned->IsNew ? ItemState::New : ItemState::ReadyToUse;
    return level < item.minLevel ? ItemState::Locked : ItemState::ReadyToBuy;
}

static const Answer<GetStoreItemsRequest> stock([](Call& call, const GetStoreItemsRequest&) {
    const int level = call.player->Get<practice::Experience>().Level;
    itemstore::Store store;
    for (const Item& item : items) {
        const OwnedItem* owned = Find(*call.player, item.id);
        itemstore::StoreItem shown;
        shown.ID = item.id;
        shown.MinXPLevel = item.minLevel;
        shown.Price = static_cast<float>(item.price);
        shown.Currency = item.kind == Item::ForDollars ? "Dollars" : "Coins";
        shown.UsesPerPurchase = item.uses;
        shown.UsesLeft = owned ? owned->Uses : 0;
        shown.IsInStore = item.price > 0;
        shown.IsInUse = owned && owned->IsInUse;
        shown.State = StateOf(item, owned, level);
        store.StoreItems.push_back(std::move(shown));
    }
    return store;
});

static const Answer<PurchaseVirtualItemRequest> purchase([](Call& call, const PurchaseVirtualItemRequest& request) {
    const Item& item = ItemWithId(request.ItemID);
    const OwnedItem* owned = Find(*call.player, item.id);
    const bool isForSale = item.price && item.kind != Item::ForDollars;
    const bool isHad = item.kind == Item::Permanent && owned && owned->Uses;
    if (!isForSale || isHad || call.player->Get<practice::Experience>().Level < item.minLevel) throw Refusal(403);
    // The checks come first, then the coins, then the uses, so an exception out of MoveCoins
    // leaves the inventory as it was.
    MoveCoins(*call.player, -item.price);
    Add(*call.player, item.id, item.uses);
    return PurchaseVirtualItemResult{true};
});

/// One of each category can be in use.
static const Answer<SelectVirtualItemRequest> select([](Call& call, const SelectVirtualItemRequest& request) {
    OwnedItem* chosen = Find(*call.player, request.ItemID);
    // An item without uses can still be taken off, just not put on.
    if (!chosen || (request.Use && !chosen->Uses)) throw Refusal(404);
    const std::string_view category = ItemWithId(request.ItemID).category;
    for (OwnedItem& owned : call.player->Get<Inventory>().Items)
        if (ItemWithId(owned.Id).category == category) owned.IsInUse = false;
    // The loop has cleared the chosen item as well, so this has to come after it.
    chosen->IsInUse = request.Use;
    chosen->IsNew = false;
    call.player->Get<EventsUpdate>().UpdViStore = true;
});

static const Answer<UseVirtualItemRequest> use([](Call& call, const UseVirtualItemRequest& request) {
    const OwnedItem* owned = Find(*call.player, request.ItemId);
    if (request.Hash != ItemHash(request.UserId, request.ItemId) || !owned || !owned->IsInUse) throw Refusal(403);
    SpendUse(*call.player, request.ItemId);
});

/// A use lasts for a match, however often the item was shown.
static const ResultPart spend("", [](PracticeServer&, Player& player, const MatchResult& result) {
    for (const int item : result.itemsUsed) SpendUse(player, item);
});

static const Answer<StoreItemAckRequest> seen([](Call& call, const StoreItemAckRequest& request) {
    for (OwnedItem& owned : call.player->Get<Inventory>().Items)
        if (std::ranges::count(request.ItemIds, owned.Id)) owned.IsNew = false;
});

}  // namespace game::practice
