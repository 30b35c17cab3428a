/*
 * Translates enumeration values to text and back by searching a type's member table from the top.
 * Name and Wire share Joined and differ only in the field they read; where two members have the
 * same value, the first in the table wins.
 */
#include "util/Enum.h"

#include <algorithm>
#include <charconv>

namespace game {
namespace {

bool EqualInAnyCase(std::string_view a, std::string_view b) {
    const auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

const EnumType::Member* FindMember(std::span<const EnumType::Member> members, auto condition) {
    const auto found = std::ranges::find_if(members, condition);
    return found == members.end() ? nullptr : &*found;
}

// An exact member comes first, so a named combination keeps its own name. Otherwise flags are
// joined: with only Happy = 1 and Angry = 2, 3 gives "Happy, Angry", but 5 leaves a bit unnamed
// and is written "5".
std::string Joined(const EnumType& type, int value, std::string_view EnumType::Member::*form) {
    if (const auto* member = FindMember(type.members, [&](const auto& member) { return member.value == value; }))
        return std::string(member->*form);
    std::string text;
    int rest = value;
    for (const EnumType::Member& member : type.members) {
        // A member of value 0 would match any value, since value & 0 is 0.
        if (!type.isFlags || member.value == 0 || (value & member.value) != member.value) continue;
        text += (text.empty() ? "" : ", ") + std::string(member.*form);
        rest &= ~member.value;
    }
    return text.empty() || rest ? std::to_string(value) : text;
}

}  // namespace

std::string EnumType::Name(int value) const { return Joined(*this, value, &Member::name); }

std::string EnumType::Wire(int value) const { return Joined(*this, value, &Member::wire); }

const EnumType::Member* EnumType::WithName(std::string_view name) const {
    return FindMember(members, [&](const Member& member) { return member.name == name; });
}

const EnumType::Member* EnumType::WithWire(std::string_view text) const {
    return FindMember(members, [&](const Member& member) { return member.wire == text; });
}

std::optional<int> EnumType::Parse(std::string_view text) const {
    if (const auto* member =
            FindMember(members, [&](const Member& member) { return EqualInAnyCase(member.name, text); }))
        return member->value;
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must fill the whole text: "17" is accepted even without a member, "17x" or an
    // overflow isn't. Joined flags aren't read back.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

}  // namespace game
