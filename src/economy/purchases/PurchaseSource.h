#pragma once

/// What a purchase was started from, as the server calls it.
namespace game::PurchaseSource {

inline constexpr char SpinWheel[] = "Spin Wheel";
inline constexpr char CoinsStore[] = "Buy Panel";
inline constexpr char Vault[] = "Vault Open";
inline constexpr char SpecialSale[] = "Special sale";
inline constexpr char Quests[] = "Quests Feature Unlock";
inline constexpr char MiniGames[] = "Mini Games Unlock";

}  // namespace game::PurchaseSource
