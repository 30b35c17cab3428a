/*
 * Fills C++ values from the server's JSON by following the tables of their types. Read picks the
 * conversion by kind; records, lists and optionals call it again for what they hold. A Manner goes
 * down with the value: each record field sets its mode anew, while the forgiveness stays as the
 * entry point chose it. What can't be read travels up as an exception until a list, an optional or
 * a forgiving record stops it with a warning.
 */
#include <boost/json.hpp>
#include <charconv>

#include "backend/records/Json.h"
#include "backend/reports/BIAttributes.h"
#include "engine/Math.h"
#include "engine/platform/Codecs.h"
#include "util/Enum.h"
#include "util/Guid.h"
#include "util/JsonValue.h"
#include "util/Logger.h"

namespace game {
namespace {

using boost::json::value;

const Logger logger("Json");

constexpr char LeftOut[] = "Left out what can't be read: {0}";

struct Manner {
    FieldMode mode = FieldMode::Plain;
    /// A member that can't be read keeps its default, and the others are read on.
    bool isForgiving = false;
};

// Declared ahead because reading is recursive: Read calls ReadRecord, ReadList and ReadOptional,
// and these call Read.
void Read(const value& json, void* target, const ValueType& type, Manner manner);

/// A text, or nothing for other values.
std::string_view TextOf(const value& json) {
    return json.is_string() ? std::string_view(json.get_string()) : std::string_view();
}

/// The server may write True and False.
std::string WithSmallLiterals(std::string_view text) {
    std::string result(text);
    bool isQuoted = false;
    for (std::size_t i = 0; i < result.size(); ++i) {
        // Skips the character behind a backslash, so that an escaped quote doesn't end the text.
        // In {"a":"\"T","b":True} only the last T becomes small.
        if (isQuoted && result[i] == '\\')
            ++i;
        else if (result[i] == '"')
            isQuoted = !isQuoted;
        else if (!isQuoted && (result[i] == 'T' || result[i] == 'F'))
            result[i] += 'a' - 'A';
    }
    return result;
}

// Reads as far as the digits go: "12abc" gives 12. An empty text, one that starts with something
// else and a number too large for 64 bits give 0 and no exception. A value that isn't a text is
// converted as usual.
std::int64_t ReadTextNumber(const value& json) {
    const std::string_view text = TextOf(json);
    std::int64_t number = 0;
    if (!json.is_string()) return ConvertToType<std::int64_t>(json);
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// Numbers are taken without checking that the enum has such a member. For texts the mode decides
// about unknown names: EnumName turns them into 0, the other modes throw, so that the caller can
// leave the value out. An empty text is 0 in both cases.
int ReadEnum(const value& json, const EnumType& type, FieldMode mode) {
    const std::string_view text = TextOf(json);
    if (!json.is_string() || mode == FieldMode::EnumNumber) return ConvertToType<int>(json);
    if (mode == FieldMode::EnumName) {
        const EnumType::Member* member = type.WithName(text);
        return member ? member->value : 0;
    }
    const std::optional<int> number = text.empty() ? 0 : type.Parse(text);
    if (!number) throw std::runtime_error(Format("there is no \"{0}\"", text));
    return *number;
}

// Null gives the default Guid; a text that can't be parsed throws.
Guid ReadGuid(const value& json) {
    const std::optional<Guid> guid = json.is_null() ? Guid() : Guid::Parse(TextOf(json));
    if (!guid) throw std::runtime_error(Format("{0} isn't a GUID", boost::json::serialize(json)));
    return *guid;
}

// Takes one of the names below, in small letters, or # with six or eight hex digits; nothing for
// other texts, also for the short form with three digits.
std::optional<engine::Color> ParseHtmlColor(std::string_view text) {
    static constexpr std::pair<std::string_view, std::uint32_t> names[] = {
        {"aqua", 0x00ffffff},   {"black", 0x000000ff},     {"blue", 0x0000ffff},    {"brown", 0xa52a2aff},
        {"cyan", 0x00ffffff},   {"darkblue", 0x0000a0ff},  {"fuchsia", 0xff00ffff}, {"green", 0x008000ff},
        {"grey", 0x808080ff},   {"lightblue", 0xadd8e6ff}, {"lime", 0x00ff00ff},    {"magenta", 0xff00ffff},
        {"maroon", 0x800000ff}, {"navy", 0x000080ff},      {"olive", 0x808000ff},   {"orange", 0xffa500ff},
        {"purple", 0x800080ff}, {"red", 0xff0000ff},       {"silver", 0xc0c0c0ff},  {"teal", 0x008080ff},
        {"white", 0xffffffff},  {"yellow", 0xffff00ff}};
    std::uint32_t rgba = 0;
    if (const auto named = std::ranges::find(names, text, [](const auto& name) { return name.first; });
        named != std::end(names)) {
        rgba = named->second;
    } else {
        if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
        const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), rgba, 16);
        // The digits must reach the end of the text, or "#12345g" would pass as 0x12345.
        if (error != std::errc() || end != text.data() + text.size()) return {};
        // Six digits have no alpha, so they move up one byte and become opaque: "#ff8000" turns
        // into 0xff8000ff, which is red 1, green 128/255, blue 0, alpha 1.
        if (text.size() == 7) rgba = rgba << 8 | 0xff;
    }
    const auto part = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xff) / 255; };
    return engine::Color{part(24), part(16), part(8), part(0)};
}

// Goes through the table and not through the JSON: members that the table doesn't know are
// ignored, and fields that the JSON lacks keep their value. Null leaves the whole record as it is.
void ReadRecord(const value& json, void* record, const RecordType& type, Manner manner) {
    if (json.is_null()) return;
    const boost::json::object* object = json.if_object();
    if (!object) throw std::runtime_error(Format("{0} must be an object", type.name));
    for (const RecordField& field : type.fields) {
        const value* member = object->if_contains(field.key);
        // The key may also come with "m_" in front; the plain key wins if both are there.
        if (!member) member = object->if_contains("m_" + std::string(field.key));
        if (!member) continue;
        try {
            // The offset leads to the field's memory, whose type must be the one in the table, as
            // nothing checks it at run time.
            Read(*member, static_cast<char*>(record) + field.offset, *field.type, {field.mode, manner.isForgiving});
        } catch (const std::exception& failure) {
            // Each record on the way up puts its name and key in front, so the message ends up as
            // a path to the value that failed.
            const std::string reason = Format("{0}.{1}: {2}", type.name, field.key, failure.what());
            if (!manner.isForgiving || field.mode == FieldMode::Needed) throw std::runtime_error(reason);
            logger.Warning(LeftOut, reason);
        }
    }
}

// Nested objects become nested attributes. Arrays have no counterpart there and are kept as their
// JSON text, so [1,2] becomes the text "[1,2]". Throws if the value isn't an object.
BIAttributes ReadAttributes(const value& json) {
    BIAttributes attributes;
    for (const auto& [key, member] : json.as_object()) {
        if (member.is_object())
            attributes.Add(key, ReadAttributes(member));
        else
            attributes.Add(key,
                           member.is_array() ? boost::json::serialize(member) : ConvertToType<std::string>(member));
    }
    return attributes;
}

/// Adds the value to its holder, or leaves the holder as it was.
void ReadInto(void* holder, const value& json, const ValueType& type, Manner manner) {
    try {
        // The element is made first, with default values, and filled in place. If reading fails it
        // is already in the holder and has to be taken out again.
        Read(json, type.add(holder), *type.element, manner);
    } catch (const std::exception& failure) {
        type.removeLast(holder);
        // A server may know more than this client. Numbers keep their places, so none may be missing.
        if (type.element->kind != ValueType::Kind::Record && type.element->kind != ValueType::Kind::Enum) throw;
        logger.Warning(LeftOut, failure.what());
    }
}

// Replaces the content of the list; null empties it. The mode of the field applies to each
// element.
void ReadList(const value& json, void* list, const ValueType& type, Manner manner) {
    while (type.count(list) > 0) type.removeLast(list);
    if (json.is_null()) return;
    try {
        // Throws if the value isn't an array. As in any other failure that ReadInto passes on, the
        // list is then emptied, so that no half-read list remains.
        for (const value& element : json.as_array()) ReadInto(list, element, type, manner);
    } catch (...) {
        while (type.count(list) > 0) type.removeLast(list);
        throw;
    }
}

// Empties the holder first, so an earlier value never outlives a failure.
void ReadOptional(const value& json, void* holder, const ValueType& type, Manner manner) {
    type.removeLast(holder);
    // An empty text also stands for nothing, except where the optional holds a text: there, null
    // and "" go on to be read as a value.
    const bool isNothing = json.is_null() || (json.is_string() && TextOf(json).empty());
    if (isNothing && type.element->kind != ValueType::Kind::Text) return;
    // A colour that can't be read leaves the optional empty; without this check, Read would put
    // the default colour in it.
    if (manner.mode == FieldMode::HtmlColor && !ParseHtmlColor(TextOf(json))) return;
    ReadInto(holder, json, type, manner);
}

// The target must really be a T: the kind in the table is the only thing that says so.
template <class T>
void Set(void* target, T value) {
    *static_cast<T*>(target) = std::move(value);
}

// Writes the value to the target by the kind of its type. Only some kinds look at the mode:
// numbers as text, enums and records that are packed into a text.
void Read(const value& json, void* target, const ValueType& type, Manner manner) {
    const FieldMode mode = manner.mode;
    using Kind = ValueType::Kind;
    switch (type.kind) {
        case Kind::Flag: return Set(target, ConvertToType<bool>(json));
        case Kind::Int:
            return Set(target, mode == FieldMode::TextNumber ? static_cast<int>(ReadTextNumber(json))
                                                             : ConvertToType<int>(json));
        case Kind::Unsigned: return Set(target, ConvertToType<unsigned>(json));
        case Kind::Int64:
            return Set(target,
                       mode == FieldMode::TextNumber ? ReadTextNumber(json) : ConvertToType<std::int64_t>(json));
        case Kind::Unsigned64: return Set(target, ConvertToType<std::uint64_t>(json));
        case Kind::Float: return Set(target, ConvertToType<float>(json));
        case Kind::Double: return Set(target, ConvertToType<double>(json));
        case Kind::Text: return Set(target, ConvertToType<std::string>(json));
        case Kind::Guid: return Set(target, ReadGuid(json));
        case Kind::Color: return Set(target, ParseHtmlColor(TextOf(json)).value_or(engine::Color()));
        // Stored as an int, so the enums that records hold must be as large as an int.
        case Kind::Enum: return Set(target, ReadEnum(json, type.enumeration(), mode));
        case Kind::Attributes: return Set(target, ReadAttributes(json));
        // Without a pointer to a single flag there is no element to fill in place, so the flags
        // are gathered first and set together. Any failure leaves the target untouched.
        case Kind::Flags: {
            std::vector<bool> flags;
            for (const value& flag : json.as_array()) flags.push_back(ConvertToType<bool>(flag));
            return Set(target, std::move(flags));
        }
        case Kind::List: return ReadList(json, target, type, manner);
        case Kind::Optional: return ReadOptional(json, target, type, manner);
        case Kind::Record:
            // Here the record is a text that holds JSON of its own, which has to be parsed before
            // its members can be found.
            if (mode == FieldMode::TextJson)
                return ReadRecord(ParseJson(TextOf(json), {}), target, *type.record, manner);
            if (mode == FieldMode::Base64Json) {
                const std::optional<std::string> text = engine::FromBase64(TextOf(json));
                if (!text) throw std::runtime_error("this isn't Base64");
                return ReadRecord(ParseJson(*text, {}), target, *type.record, manner);
            }
            return ReadRecord(json, target, *type.record, manner);
    }
}

}  // namespace

value ParseJson(std::string_view text, boost::json::storage_ptr memory) {
    std::string decoded;
    // The decoded text must live in a variable of its own, since the view only points to it.
    if (text.starts_with('%')) text = decoded = engine::UrlDecode(text);
    boost::json::parser parser(memory);
    boost::system::error_code error;
    std::size_t length = parser.write_some(text.data(), text.size(), error);
    // Only a text that fails as it stands is copied and tried again with small literals, so that
    // valid JSON doesn't pay for it. The parser must be reset before it takes another text.
    if (error) {
        const std::string small = WithSmallLiterals(text);
        parser.reset(memory);
        length = parser.write_some(small.data(), small.size(), error);
    }
    // The parser stops behind the first complete value without an error, so what follows has to be
    // noticed by the length.
    if (error || length < text.size())
        throw std::runtime_error(Format("This isn't JSON from character {0} on: {1}", length + 1,
                                        error ? error.message() : "there is more text behind the end"));
    return parser.release();
}

void ReadJson(const value& json, void* target, const ValueType& type) { Read(json, target, type, {}); }

void ReadJson(std::string_view text, void* target, const ValueType& type) {
    // Holds the whole parsed tree and frees it at once. It must be declared before the tree is
    // made, as the tree's memory belongs to it.
    boost::json::monotonic_resource memory;
    ReadJson(ParseJson(text, &memory), target, type);
}

void ReadAnswer(const value& json, void* target, const ValueType& type) {
    Read(json, target, type, {.isForgiving = true});
}

}  // namespace game
