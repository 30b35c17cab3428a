#pragma once

/// Stands for the opponent until the real one is known.
namespace game::OpponentDefaults {

inline constexpr int DefaultId = -1;
inline constexpr char DefaultFbId[] = "defaultFbId";
inline constexpr char DefaultName[] = "Imeginary friend";

}  // namespace game::OpponentDefaults
