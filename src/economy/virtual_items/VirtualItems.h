#pragma once

#include <string>

#include "backend/gameplayhub/Method.h"
#include "economy/VirtualItemType.h"
#include "engine/assets/Assets.h"
#include "match/GameplayPlayerType.h"

/// What players own and show at the table: dice, cups, mascots and blessings.
namespace game {

class Contexts;
class GameInfoContext;
class GameResourcesContext;
class VirtualItemsContext;
class VirtualItemsEntity;
struct VirtualItemComponent;
struct VirtualStoreItemResourceComponent;

/// Null when the catalogue doesn't have it.
const VirtualItemComponent* FindVirtualItem(GameInfoContext& gameInfo, int id);
/// Null until it has been loaded.
const VirtualStoreItemResourceComponent* FindItemIcon(GameResourcesContext& resources, int id);

/// How many uses an item has: "X3", "10".
std::string ToUsesFormat(int uses);

/// The bundle with its looks: "dice/red_dice", "cups/permanent/golden_cup".
std::string BundleNameOf(const VirtualItemComponent& item);

/// What that side uses of a kind in this match; null when it uses none.
VirtualItemsEntity* FindUsedItem(VirtualItemsContext& items, VirtualItemType type, GameplayPlayerType player);
/// From now on that side uses it instead of what it had of the kind.
void SetVirtualItem(VirtualItemsContext& items, int itemId, VirtualItemType type, GameplayPlayerType player);
/// Null while it isn't loaded.
engine::AssetBundlePtr FindItemBundle(VirtualItemsContext& items, int itemId);
/// Tells both sides of the match that the player uses an item, or no longer does.
void TellOfItem(Contexts& contexts, gameplayhub::Method method, int itemId);

}  // namespace game
