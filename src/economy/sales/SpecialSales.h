#pragma once

#include "engine/assets/Assets.h"

namespace game {

class Contexts;
struct SpecialSaleComponent;
struct UpdSpecialsale;

/// A sale as the game keeps it. Its end is by this device's clock, whatever that says.
SpecialSaleComponent ToSpecialSale(const UpdSpecialsale& data);

/// Opens its popup, unless that is open already. Without a picture there must be several offers.
void ShowSpecialSale(Contexts& contexts, const SpecialSaleComponent& sale, const engine::SpritePtr& background);

/// The sale of the week, if there is one and its picture has come.
bool ShowTimedSpecialSale(Contexts& contexts);

/// Offers the sale that waits since something has happened, if one does.
bool ShowPendingSpecialSale(Contexts& contexts);

}  // namespace game
