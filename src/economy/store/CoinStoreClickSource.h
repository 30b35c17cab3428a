/*
 * Text constants for the source argument of OpenCoinsStore and CoinStorePurchaseRequest.
 * StoreFeature keeps the source of the latest opening, and it goes along when a package is bought
 * in the store popup.
 */
#pragma once

/// Where the coin store was opened from.
namespace game::CoinStoreClickSource {

inline constexpr char BuyPanel[] = "Buy Panel";
inline constexpr char Bankroll[] = "Bankroll";
inline constexpr char DROP_POTENTIAL[] = "Drop Potential";
inline constexpr char SpecialSale[] = "Special sale";
inline constexpr char Announcement[] = "Announcement";
inline constexpr char SPIN_WHEEL[] = "Spin Wheel";
inline constexpr char MINI_GAMES_UNLOCK[] = "Mini Games Unlock";
inline constexpr char OutOfCoinsRegular[] = "New OutOfCoins";
inline constexpr char WEB_TAB[] = "WebTab";

}  // namespace game::CoinStoreClickSource
