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
        std::string_view text;
    };

    std::span<const Member> members;
    bool isFlags;

    /// "Lobby", "Happy, Angry" for flags, "17" for a value without a member.
    std::string Name(int value) const;
    std::string Text(int value) const;

    const Member* WithName(std::string_view name) const;
    const Member* WithText(std::string_view text) const;
    /// By name in any case, or by number.
    std::optional<int> Parse(std::string_view text) const;
};

template <class TEnum>
std::string NameOf(TEnum value) {
    return EnumTypeOf(value).Name(static_cast<int>(value));
}

template <class TEnum>
std::string TextOf(TEnum value) {
    return EnumTypeOf(value).Text(static_cast<int>(value));
}

/// The member of exactly this name.
template <class TEnum>
TEnum ToEnum(std::string_view name, TEnum defaultValue) {
    const EnumType::Member* member = EnumTypeOf(defaultValue).WithName(name);
    return member ? static_cast<TEnum>(member->value) : defaultValue;
}

/// The member that has this form on the wire.
template <class TEnum>
TEnum FromText(std::string_view text, TEnum defaultValue) {
    const EnumType::Member* member = EnumTypeOf(defaultValue).WithText(text);
    return member ? static_cast<TEnum>(member->value) : defaultValue;
}

/// By name in any case, or by number.
template <class TEnum>
std::optional<TEnum> ParseEnum(std::string_view text) {
    const std::optional<int> value = EnumTypeOf(TEnum()).Parse(text);
    return value ? std::optional(static_cast<TEnum>(*value)) : std::nullopt;
}

template <class TEnum>
std::vector<TEnum> ValuesOf() {
    std::vector<TEnum> values;
    for (const EnumType::Member& member : EnumTypeOf(TEnum()).members) values.push_back(static_cast<TEnum>(member.value));
    return values;
}

}  // namespace game
