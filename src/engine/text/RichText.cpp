/*
 * Turns text with tags such as <b> or <size=90%> into blocks of bare text, with spans that say
 * which bytes are bold, coloured and so on. Parse cuts the input at "<" and hands a possible tag
 * to Apply, which acts on it or refuses it; when refused, the "<" stays in the text. Open spans
 * are remembered by their index in the current block, and StartBlock ends them there and goes on
 * with them in the next. ParseColor serves the color tag and can be called by itself.
 */
#include "engine/text/RichText.h"

#include <algorithm>
#include <map>

#include "engine/text/ReadNumber.h"

namespace engine {

std::optional<Color> ParseColor(std::string_view text) {
    static const std::map<std::string_view, int> names{
        {"white", 0xFFFFFF},  {"black", 0x000000},  {"red", 0xFF0000},     {"green", 0x008000}, {"blue", 0x0000FF},
        {"yellow", 0xFFFF00}, {"orange", 0xFF8000}, {"purple", 0x800080},  {"grey", 0x808080},  {"gray", 0x808080},
        {"lime", 0x00FF00},   {"cyan", 0x00FFFF},   {"magenta", 0xFF00FF}, {"brown", 0xA52A2A}};
    const auto from = [](std::uint32_t rgba) {
        return Color{(rgba >> 24) / 255.f, (rgba >> 16 & 255) / 255.f, (rgba >> 8 & 255) / 255.f, (rgba & 255) / 255.f};
    };
    if (const auto found = names.find(text); found != names.end())
        return from(static_cast<std::uint32_t>(found->second) << 8 | 255);
    if (!text.starts_with('#')) return {};
    text.remove_prefix(1);
    std::string digits;
    // "#F80" is doubled to FF8800 and then gets the alpha FF. "#12" gives just four digits and is
    // refused below, as a colour needs eight.
    for (const char digit : text) digits.append(text.size() <= 4 ? 2 : 1, digit);
    if (digits.size() == 6) digits += "FF";
    std::uint32_t value = 0;
    const auto end = digits.data() + digits.size();
    const auto read = std::from_chars(digits.data(), end, value, 16);
    if (digits.size() != 8 || read.ec != std::errc() || read.ptr != end) return {};
    return from(value);
}

namespace {

struct Tag {
    std::string_view name, value;
    bool isEnd = false;
};

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '"')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '"' || text.back() == '/')) text.remove_suffix(1);
    return text;
}

/// The inside of <...>: "size=90%", "/size", "sprite name=coin".
Tag ReadTag(std::string_view inside) {
    Tag tag;
    if (inside.starts_with('/')) {
        tag.isEnd = true;
        inside.remove_prefix(1);
    }
    const std::size_t end = inside.find_first_of(" =");
    tag.name = inside.substr(0, end);
    // What stands between the tag's name and "=" is passed over, so "sprite=coin" and "sprite
    // name=coin" both give "coin".
    if (end != inside.npos) tag.value = Trimmed(inside.substr(inside.find('=', end) + 1));
    return tag;
}

struct Number {
    float value;
    std::string_view unit;
};

std::optional<Number> ReadNumber(std::string_view text) {
    Number number{};
    const auto read = engine::ReadNumber(text, number.value);
    if (read.ec != std::errc()) return {};
    number.unit = text.substr(static_cast<std::size_t>(read.ptr - text.data()));
    // "90%" becomes 0.9 and keeps its unit, by which SpanOf and Indent know a share.
    if (number.unit == "%") number.value /= 100;
    return number;
}

class Parser {
public:
    RichText Parse(std::string_view text) {
        while (!text.empty()) {
            const std::size_t start = text.find('<');
            block().text += text.substr(0, start);
            if (start == text.npos) break;
            text.remove_prefix(start);
            const std::size_t end = text.find('>');
            if (end != text.npos && Apply(ReadTag(text.substr(1, end - 1)))) {
                text.remove_prefix(end + 1);
            } else {
                // Just the "<" is passed over, because a real tag may begin before the ">" that
                // was found: in "x<y <b>z" the first try reads "y <b" and fails, the second finds
                // "b".
                block().text += '<';
                text.remove_prefix(1);
            }
        }
        CloseSpans();
        // What ends with a closing tag has no further line.
        if (_result.blocks.size() > 1 && block().text.empty()) _result.blocks.pop_back();
        return std::move(_result);
    }

private:
    using Kind = TextSpan::Kind;

    struct Open {
        std::string_view tag;
        std::size_t span;
    };

    RichText::Block& block() { return _result.blocks.back(); }

    /// False when it is no tag.
    bool Apply(const Tag& tag) {
        // Align and line-indent see to their own end tags, as they set up a block and open no
        // span.
        if (tag.name == "align") return Align(tag);
        if (tag.name == "line-indent") return Indent(tag);
        if (tag.name == "sprite") return AddSprite(tag);
        if (tag.isEnd) return Close(tag.name);
        const std::optional<TextSpan> span = SpanOf(tag);
        if (!span) return false;
        _open.push_back({tag.name, block().spans.size()});
        block().spans.push_back(*span);
        block().spans.back().start = block().text.size();
        return true;
    }

    static std::optional<TextSpan> SpanOf(const Tag& tag) {
        const std::string name(tag.value);
        if (tag.name == "b") return TextSpan{.kind = Kind::Bold};
        if (tag.name == "i") return TextSpan{.kind = Kind::Italic};
        if (tag.name == "u") return TextSpan{.kind = Kind::Underline};
        if (tag.name == "link") return TextSpan{.kind = Kind::Link, .name = name};
        if (tag.name == "style" || tag.name == "material") return TextSpan{.kind = Kind::Style, .name = name};
        if (tag.name == "color") {
            if (const auto color = ParseColor(tag.value)) return TextSpan{.kind = Kind::Color, .color = *color};
        }
        if (tag.name == "size" || tag.name == "voffset") {
            if (const auto number = ReadNumber(tag.value)) {
                return TextSpan{.kind = tag.name == "size" ? Kind::Size : Kind::Rise,
                                .number = number->value,
                                .isShare = number->unit == "%" || number->unit == "em"};
            }
        }
        return {};
    }

    bool Close(std::string_view name) {
        // Searches from the last one opened, and tags may overlap: "<b><i>x</b>y</i>" makes "xy"
        // with bold from 0 to 1 and italic from 0 to 2.
        const auto open =
            std::find_if(_open.rbegin(), _open.rend(), [&](const Open& open) { return open.tag == name; });
        // An end tag that closes nothing is dropped if its name is known and stays as text
        // otherwise. The "0" satisfies size and voffset, which need a number; color can't read it
        // and is therefore named.
        if (open == _open.rend()) return SpanOf({name, "0", false}).has_value() || name == "color";
        block().spans[open->span].end = block().text.size();
        _open.erase(std::next(open).base());
        return true;
    }

    void CloseSpans() {
        for (const Open& open : _open) block().spans[open.span].end = block().text.size();
    }

    /// Starts new lines with the spans that are still open.
    void StartBlock(std::optional<TextAlign> align) {
        // An empty block is used again, so a text that begins with an align tag gets no empty
        // block before it.
        if (!block().text.empty()) {
            CloseSpans();
            if (block().text.ends_with('\n')) block().text.pop_back();
            RichText::Block next;
            for (Open& open : _open) {
                next.spans.push_back(block().spans[open.span]);
                next.spans.back().start = 0;
                // The next block holds just the open spans, so their indices change: if the second
                // of two spans is still open, it moves from 1 to 0.
                open.span = next.spans.size() - 1;
            }
            _result.blocks.push_back(std::move(next));
        }
        block().align = align;
    }

    bool Align(const Tag& tag) {
        static const std::map<std::string_view, TextAlign> names{
            {"left", TextAlign::Left}, {"center", TextAlign::Center}, {"right", TextAlign::Right}};
        const auto found = names.find(tag.value);
        if (!tag.isEnd && found == names.end()) return false;
        StartBlock(tag.isEnd ? std::nullopt : std::optional(found->second));
        return true;
    }

    bool Indent(const Tag& tag) {
        const auto number = ReadNumber(tag.value);
        if (number) {
            // Holds for the whole block wherever the tag stands; a later one replaces it, and a
            // bare end tag leaves it as it is.
            block().indent = number->value;
            block().isIndentShare = number->unit == "%";
        }
        return number || tag.isEnd;
    }

    bool AddSprite(const Tag& tag) {
        const std::size_t start = block().text.size();
        block().text += "\uFFFC";
        // The placeholder U+FFFC takes three bytes in UTF-8: after "a" the span goes from 1 to 4.
        // It is complete at once and so isn't put into _open.
        block().spans.push_back(
            {.kind = Kind::Sprite, .start = start, .end = start + 3, .name = std::string(tag.value)});
        return true;
    }

    // Begins with one block, because block() needs a last one.
    RichText _result{{{}}};
    std::vector<Open> _open;
};

}  // namespace

RichText RichText::Parse(std::string_view text) {
    if (text.find('<') == text.npos) return Plain(std::string(text));
    return Parser().Parse(text);
}

}  // namespace engine
