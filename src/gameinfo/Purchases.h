#pragma once

#include <string_view>
#include <vector>

#include "util/WideEnums.h"

/// What the player is offered, and is buying.
namespace game {

class GameInfoContext;
class PopupEntity;
struct Prize;
struct PurchaseInProgressComponent;
struct SpecialSaleComponent;
struct SpinWheelPrize;
struct StoreItemComponent;

/// The last purchase of a product in this run; null without one.
const PurchaseInProgressComponent* GetPurchaseInProgress(GameInfoContext& gameInfo, std::string_view productId);

/// What the store in a popup has, in the server's order.
std::vector<StoreItemComponent> GetSortedStoreItems(GameInfoContext& gameInfo, const PopupEntity& popup);

/// The popup for the special sale that is on.
PopupAlias GetSpecialSalePopupAlias(GameInfoContext& gameInfo);
bool IsExtendedSpecialSale(const SpecialSaleComponent& sale);

std::vector<SpinWheelPrize> ConvertPrizes(const std::vector<Prize>& prizes);

}  // namespace game
