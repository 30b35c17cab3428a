#pragma once

/// The scenes of the game, as their files are named.
namespace game::SceneName {

inline constexpr char Splash[] = "Splash";
inline constexpr char Main[] = "Main";
inline constexpr char LuckyHeist[] = "LuckyHeist";
inline constexpr char TreasurePortal[] = "TreasurePortal";

}  // namespace game::SceneName
