#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// The members of an enumeration. EnumTypeOf(GameState::Lobby) finds the table of GameState.
struct EnumType {
    struct Member {
        int value;
        std::string_view name;
        /// Its form on the wire: the name, unless the server has its own.
        std::string_view wire;
    };

    std::span<const Member> members;
    bool isFlags;

    /// "Lobby", "Happy, Angry" for flags, "17" for a value without a member.
    std::string Name(int value) const;
    std::string Wire(int value) const;

    const Member* WithName(std::string_view name) const;
    const Member* WithWire(std::string_view text) const;
    /// By name in any case, or by number.
    std::optional<int> Parse(std::string_view text) const;
};

template <class TEnum>
concept Enum = requires(TEnum value) {
    EnumTypeOf(value);
};

template <Enum TEnum>
std::string ToText(TEnum value, std::string_view = {}) {
    return EnumTypeOf(value).Name(static_cast<int>(value));
}

/// The form that the server uses.
template <Enum TEnum>
std::string ToWire(TEnum value) {
    return EnumTypeOf(value).Wire(static_cast<int>(value));
}

/// The member of exactly this name.
template <Enum TEnum>
TEnum ToEnum(std::string_view name, TEnum defaultValue) {
    const EnumType::Member* member = EnumTypeOf(defaultValue).WithName(name);
    return member ? static_cast<TEnum>(member->value) : defaultValue;
}

template <Enum TEnum>
TEnum FromWire(std::string_view text, TEnum defaultValue) {
    const EnumType::Member* member = EnumTypeOf(defaultValue).WithWire(text);
    return member ? static_cast<TEnum>(member->value) : defaultValue;
}

/// By name in any case, or by number.
template <Enum TEnum>
std::optional<TEnum> ParseEnum(std::string_view text) {
    const std::optional<int> value = EnumTypeOf(TEnum()).Parse(text);
    return value ? std::optional(static_cast<TEnum>(*value)) : std::nullopt;
}

template <Enum TEnum>
std::vector<TEnum> ValuesOf() {
    std::vector<TEnum> values;
    for (const EnumType::Member& member : EnumTypeOf(TEnum()).members)
        values.push_back(static_cast<TEnum>(member.value));
    return values;
}

}  // namespace game
