/*
 * Writes C++ values as JSON or form fields by following the same tables as the reader. Write picks
 * the format by kind and calls itself again through WriteRecord and WriteList. The field's mode
 * and the style go down together: the mode comes from the table, the style from the entry point.
 * Lists and records packed into a text switch to the plain style for all they hold.
 */
#include <cmath>

#include "backend/records/Json.h"
#include "backend/reports/BIAttributes.h"
#include "ecs/Json.h"
#include "engine/Math.h"
#include "engine/platform/Codecs.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Guid.h"

namespace game {
namespace {

/// In a request's body every value is a quoted text, and a blank follows each colon; in a form it is the bare text.
enum class Style { Plain, Body, Form };

std::string Write(const void* source, const ValueType& type, FieldMode mode, Style style);

// Only a form gets the text bare; elsewhere it becomes a JSON text.
std::string Quoted(std::string_view text, Style style = Style::Plain) {
    return style == Style::Form ? std::string(text) : ecs::ToJson(text);
}

// The number 7 is written as 7 in plain JSON, as "7" in a body or with the mode TextNumber, and as
// a bare 7 in a form. T must be the type that the source really has.
template <class T>
std::string WriteNumber(const void* source, FieldMode mode, Style style) {
    const std::string number = Format("{0}", *static_cast<const T*>(source));
    return style != Style::Plain || mode == FieldMode::TextNumber ? Quoted(number, style) : number;
}

// Bodies and forms get True and False as texts, plain JSON its own literals.
std::string WriteFlag(bool flag, Style style) {
    if (style != Style::Plain) return Quoted(flag ? "True" : "False", style);
    return flag ? "true" : "false";
}

// Enums go out by name unless the mode asks for the number, which then follows the rules for
// numbers: quoted in a body, bare in plain JSON.
std::string WriteEnum(int value, const EnumType& type, FieldMode mode, Style style) {
    if (mode != FieldMode::EnumNumber) return Quoted(type.Name(value), style);
    return WriteNumber<int>(&value, mode, style);
}

// Writes # and eight digits, alpha included, a form that ParseHtmlColor can read back: red 1,
// green 0.5, blue 0, alpha 1 becomes "#FF8000FF".
std::string WriteColor(const engine::Color& color) {
    std::string text = "#";
    for (const float part : {color.r, color.g, color.b, color.a}) {
        constexpr char digits[] = "0123456789ABCDEF";
        // Parts outside 0 to 1 are clamped, as they would otherwise index past the sixteen digits.
        // Rounding makes 0.5 * 255 = 127.5 into 128, which is 80.
        const long value = std::lround(std::clamp(part, 0.f, 1.f) * 255);
        text += {digits[value / 16], digits[value % 16]};
    }
    return Quoted(text);
}

/// Puts members or elements behind one another.
class Sequence {
public:
    // An empty _text means that nothing has been added yet, so the first piece must not be empty,
    // or the comma behind it would be missing.
    void Add(const std::string& text) { _text += (_text.empty() ? "" : ",") + text; }
    void AddMember(std::string_view key, const std::string& value, Style style) {
        Add(Quoted(key) + (style == Style::Body ? ": " : ":") + value);
    }
    std::string Between(char start, char end) const { return start + _text + end; }

private:
    std::string _text;
};

// Writes every field in the order of the table, also those that still have their default.
std::string WriteRecord(const void* record, const RecordType& type, Style style) {
    Sequence members;
    for (const RecordField& field : type.fields) {
        const void* source = static_cast<const char*>(record) + field.offset;
        members.AddMember(field.key, Write(source, *field.type, field.mode, style), style);
    }
    return members.Between('{', '}');
}

// A value is either a text or has entries of its own, which are written by the same method one
// level down. The blank behind the colon is there in every style.
std::string WriteAttributes(const BIAttributes::Entries& entries) {
    Sequence members;
    for (const auto& [key, value] : entries)
        members.AddMember(key, value.text() ? Quoted(*value.text()) : WriteAttributes(value.entries()), Style::Body);
    return members.Between('{', '}');
}

// The elements are plain whatever surrounds the list: in a body, a number is "7" but a list of
// numbers is [7,8]. The mode still applies to each element.
std::string WriteList(const void* list, const ValueType& type, FieldMode mode) {
    Sequence elements;
    for (std::size_t i = 0; i < type.count(list); ++i)
        elements.Add(Write(type.at(list, i), *type.element, mode, Style::Plain));
    return elements.Between('[', ']');
}

std::string Write(const void* source, const ValueType& type, FieldMode mode, Style style) {
    using Kind = ValueType::Kind;
    switch (type.kind) {
        case Kind::Flag: return WriteFlag(*static_cast<const bool*>(source), style);
        case Kind::Int: return WriteNumber<int>(source, mode, style);
        case Kind::Unsigned: return WriteNumber<unsigned>(source, mode, style);
        case Kind::Int64: return WriteNumber<std::int64_t>(source, mode, style);
        case Kind::Unsigned64: return WriteNumber<std::uint64_t>(source, mode, style);
        case Kind::Float: return WriteNumber<float>(source, mode, style);
        case Kind::Double: return WriteNumber<double>(source, mode, style);
        case Kind::Text: return Quoted(*static_cast<const std::string*>(source), style);
        case Kind::Guid: return Quoted(ToText(*static_cast<const Guid*>(source)));
        case Kind::Color: return WriteColor(*static_cast<const engine::Color*>(source));
        // Reads the enum's memory as an int, the counterpart of how the reader stores it.
        case Kind::Enum: return WriteEnum(*static_cast<const int*>(source), type.enumeration(), mode, style);
        case Kind::Attributes: return WriteAttributes(static_cast<const BIAttributes*>(source)->entries());
        case Kind::Flags: {
            Sequence flags;
            for (const bool flag : *static_cast<const std::vector<bool>*>(source))
                flags.Add(WriteFlag(flag, Style::Plain));
            return flags.Between('[', ']');
        }
        case Kind::List: return WriteList(source, type, mode);
        case Kind::Optional:
            // An optional leaves no trace of its own: its value is written as if it stood there
            // directly. An empty one is "" in a body and null elsewhere; the reader takes both for
            // nothing, except for texts.
            if (type.count(source) > 0) return Write(type.at(source, 0), *type.element, mode, style);
            return style == Style::Body ? "\"\"" : "null";
        case Kind::Record: {
            // The inner record is written as plain JSON first and then quoted as a whole, so
            // {"a":1} travels as "{\"a\":1}".
            if (mode == FieldMode::TextJson) return Quoted(WriteRecord(source, *type.record, Style::Plain));
            if (mode == FieldMode::Base64Json)
                return Quoted(engine::ToBase64(WriteRecord(source, *type.record, Style::Plain)));
            return WriteRecord(source, *type.record, style);
        }
    }
    return {};
}

}  // namespace

std::string WriteJson(const void* value, const ValueType& type) {
    return Write(value, type, FieldMode::Plain, Style::Plain);
}

std::string WriteRequestBody(const void* record, const RecordType& type) {
    return WriteRecord(record, type, Style::Body);
}

// Gives one pair for each field of the record, in the order of the table. The keys stay as they
// are; percent-encoding is not done here.
std::vector<std::pair<std::string, std::string>> WriteForm(const void* record, const RecordType& type) {
    std::vector<std::pair<std::string, std::string>> fields;
    for (const RecordField& field : type.fields) {
        const void* source = static_cast<const char*>(record) + field.offset;
        fields.emplace_back(field.key, Write(source, *field.type, field.mode, Style::Form));
    }
    return fields;
}

}  // namespace game
