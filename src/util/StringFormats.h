#pragma once

/// Texts with places for values.
namespace game::StringFormats {

inline constexpr char XpFormat[] = "{0} / {1}";

}  // namespace game::StringFormats
