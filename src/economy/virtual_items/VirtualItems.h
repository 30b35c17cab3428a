#pragma once

#include <string>

/// What players own and show at the table: dice, cups, mascots and blessings.
namespace game {

class GameInfoContext;
class GameResourcesContext;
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

}  // namespace game
