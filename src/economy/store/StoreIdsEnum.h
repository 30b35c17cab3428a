#pragma once

/// The store that a purchase belongs to, as the server calls it.
namespace game::StoreIdsEnum {

inline constexpr char AFTER_CRASH[] = "afterCrash";
inline constexpr char MissingCoins[] = "missing coins";
inline constexpr char SpinWheel[] = "spinwheel";
inline constexpr char MiniGamesUnlock[] = "minigamesunlock";
inline constexpr char QuestsUnlock[] = "questsunlock";
inline constexpr char VaultOpen[] = "vaultopen";

}  // namespace game::StoreIdsEnum
