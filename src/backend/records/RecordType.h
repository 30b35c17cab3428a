/*
 * Describes each type that a record may hold by a ValueType made at compile time. It has a kind,
 * on which readers and writers switch, and functions that reach into lists and optionals through
 * untyped pointers. The descriptions point to one another: a list of optional numbers leads from
 * List to Optional to Int, and a record leads to its fields and their types. Whoever follows them
 * must pass memory of exactly the described type.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

/// Tables that tell how records are kept in memory and what they look like as JSON. One reader and one writer serve
/// every record.
namespace engine {
struct Color;
}

namespace game {

// Names are enough here, since the tables only compare these types or point to them.
class BIAttributes;
struct EnumType;
struct Guid;
struct RecordType;

/// How a value travels where its type alone doesn't tell.
enum class FieldMode { Plain, EnumNumber, EnumName, EnumAny, TextNumber, Base64Json, TextJson, HtmlColor, Needed };

// Which pointers are set depends on the kind: `enumeration` for Enum, `record` for Record,
// `element` and the four functions for List and Optional. The others are null. Make() fills the
// members by position, so their order matters.
struct ValueType {
    /// List and Optional hold values of the type `element`: any number, or none or one.
    // clang-format off
    enum class Kind {
        Flag, Int, Unsigned, Int64, Unsigned64, Float, Double, Text, Guid, Color, Enum, Record, Attributes, Flags, List,
        Optional
    };
    // clang-format on

    Kind kind;
    const EnumType& (*enumeration)() = nullptr;
    const RecordType* record = nullptr;
    const ValueType* element = nullptr;
    // For an Optional, 0 or 1.
    std::size_t (*count)(const void* holder) = nullptr;
    // The position must be below the count; an Optional ignores it.
    const void* (*at)(const void* holder, std::size_t position) = nullptr;
    // Makes a value with defaults and returns where it is, to be filled there. In a list the
    // address holds only until the next add, which may move the elements. An Optional loses the
    // value it had.
    void* (*add)(void* holder) = nullptr;
    // A list must not be empty here, while an Optional may be.
    void (*removeLast)(void* holder) = nullptr;
};

struct RecordField {
    const char* key;
    // In bytes from the start of the record.
    std::size_t offset;
    const ValueType* type;
    FieldMode mode;
};

struct RecordType {
    const char* name;
    // Only a view: the array of fields must live as long as the table is used.
    std::span<const RecordField> fields;
};

template <class T>
struct ValueTypeOf;

// One variable for each type, so that its address can serve as `element` or as the type of a
// field.
template <class T>
constexpr ValueType valueType = ValueTypeOf<T>::Make();

// Chooses the kind by the C++ type. Enums come first, then whatever has a static member `type`,
// which makes it a record. Another type stops the compilation, as the assertion depends on T and
// is checked only when that branch is chosen.
template <class T>
struct ValueTypeOf {
    static constexpr ValueType Make() {
        using Kind = ValueType::Kind;
        if constexpr (std::is_enum_v<T>)
            return {Kind::Enum, []() -> const EnumType& { return EnumTypeOf(T()); }};
        else if constexpr (requires { T::type; })
            return {Kind::Record, nullptr, &T::type};
        else if constexpr (std::is_same_v<T, bool>)
            return {Kind::Flag};
        else if constexpr (std::is_same_v<T, int>)
            return {Kind::Int};
        else if constexpr (std::is_same_v<T, unsigned>)
            return {Kind::Unsigned};
        else if constexpr (std::is_same_v<T, std::int64_t>)
            return {Kind::Int64};
        else if constexpr (std::is_same_v<T, std::uint64_t>)
            return {Kind::Unsigned64};
        else if constexpr (std::is_same_v<T, float>)
            return {Kind::Float};
        else if constexpr (std::is_same_v<T, double>)
            return {Kind::Double};
        else if constexpr (std::is_same_v<T, std::string>)
            return {Kind::Text};
        else if constexpr (std::is_same_v<T, Guid>)
            return {Kind::Guid};
        else if constexpr (std::is_same_v<T, engine::Color>)
            return {Kind::Color};
        else if constexpr (std::is_same_v<T, BIAttributes>)
            return {Kind::Attributes};
        else
            static_assert(!sizeof(T), "records can't hold this type");
    }
};

// This vector packs its flags into bits, so none has an address that `at` or `add` could return.
// Hence a kind of its own without functions.
template <>
struct ValueTypeOf<std::vector<bool>> {
    static constexpr ValueType Make() { return {ValueType::Kind::Flags}; }
};

template <class T>
struct ValueTypeOf<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr ValueType Make() {
        return {ValueType::Kind::List,
                nullptr,
                nullptr,
                &valueType<T>,
                [](const void* list) { return static_cast<const List*>(list)->size(); },
                [](const void* list, std::size_t position) -> const void* {
                    return static_cast<const List*>(list)->data() + position;
                },
                [](void* list) -> void* { return &static_cast<List*>(list)->emplace_back(); },
                [](void* list) { static_cast<List*>(list)->pop_back(); }};
    }
};

/// An optional or a shared pointer.
template <class T, class TValue>
struct OptionalValueTypeOf {
    static constexpr ValueType Make() {
        return {ValueType::Kind::Optional,
                nullptr,
                nullptr,
                &valueType<TValue>,
                [](const void* holder) -> std::size_t { return *static_cast<const T*>(holder) ? 1 : 0; },
                [](const void* holder, std::size_t) -> const void* { return &**static_cast<const T*>(holder); },
                [](void* holder) -> void* {
                    // A shared pointer gets a new object, so others who share the one before keep
                    // it unchanged.
                    if constexpr (std::is_same_v<T, std::shared_ptr<TValue>>)
                        *static_cast<T*>(holder) = std::make_shared<TValue>();
                    else
                        *static_cast<T*>(holder) = TValue();
                    // The first star reaches the holder, the second the value in it.
                    return &**static_cast<T*>(holder);
                },
                [](void* holder) { static_cast<T*>(holder)->reset(); }};
    }
};

template <class T>
struct ValueTypeOf<std::optional<T>> : OptionalValueTypeOf<std::optional<T>, T> {};

template <class T>
struct ValueTypeOf<std::shared_ptr<T>> : OptionalValueTypeOf<std::shared_ptr<T>, T> {};

}  // namespace game
