#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "util/Enum.h"
#include "util/Format.h"

namespace game {

/// What an analytics event tells besides its name: keys and values in order. Every value travels as a text.
///
///     BIAttributes{{"item_id", 12}, {"source", "Spin Wheel"}}
class BIAttributes {
public:
    class Value {
    public:
        Value(std::string text) : _content(std::move(text)) {}
        Value(const char* text) : _content(std::string(text)) {}
        Value(BIAttributes nested) : _content(std::move(nested._entries)) {}
        template <std::same_as<bool> TFlag>
        Value(TFlag flag) : _content(std::string(flag ? "True" : "False")) {}
        template <std::integral TNumber>
        requires(!std::same_as<TNumber, bool>) Value(TNumber number) : _content(std::to_string(number)) {}
        template <class TOther>
        requires(std::floating_point<TOther> || std::is_enum_v<TOther>) Value(TOther value) : _content(ToText(value)) {}

        /// Null when the value has entries of its own.
        const std::string* text() const { return std::get_if<std::string>(&_content); }
        const std::vector<std::pair<std::string, Value>>& entries() const { return std::get<1>(_content); }

    private:
        std::variant<std::string, std::vector<std::pair<std::string, Value>>> _content;
    };
    using Entries = std::vector<std::pair<std::string, Value>>;

    BIAttributes() = default;
    BIAttributes(std::initializer_list<std::pair<std::string, Value>> entries) : _entries(entries) {}

    void Add(std::string key, Value value);
    void Add(const BIAttributes& more);
    const Entries& entries() const { return _entries; }

private:
    Entries _entries;
};

}  // namespace game
