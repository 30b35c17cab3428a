#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {

/// A random number that names one thing in the whole world. All zeros: none.
struct Guid {
    std::array<std::uint8_t, 16> bytes{};

    static Guid New();
    /// "{...}", "(...)" and a text without hyphens will do too.
    static std::optional<Guid> Parse(std::string_view text);

    friend auto operator<=>(const Guid&, const Guid&) = default;
};

/// "0f8fad5b-d9cb-469f-a165-70867728950e"
std::string ToText(const Guid& guid, std::string_view format = {});

}  // namespace game
