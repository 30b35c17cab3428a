#pragma once

namespace game {

struct SpecialSaleComponent;
struct UpdSpecialsale;

/// A sale as the game keeps it. Its end is by this device's clock, whatever that says.
SpecialSaleComponent ToSpecialSale(const UpdSpecialsale& data);

}  // namespace game
