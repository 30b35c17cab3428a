#pragma once

/// Stands for the opponent until the real one is known.
namespace game::OpponentDefaults {

inline constexpr char DefaultId[] = "defaultId";
inline constexpr char DefaultFbId[] = "defaultFbId";
inline constexpr char DefaultName[] = "Imeginary friend";

}  // namespace game::OpponentDefaults
