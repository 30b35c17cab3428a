/*
 * Breaks rich text into lines, measures and aligns them, and paints them through the browser's
 * text functions. MakeBlocks does the layout: LooksOf works out the look at each place, Breaker
 * spreads the pieces over lines, JoinPieces merges neighbours, and Cut ends a line with dots. The
 * questions about links, indexes and the caret then read the finished lines, as does Draw. Drawing
 * goes through one shared sheet, so StartSheet comes first, letters and pictures next, shadow and
 * rim after them, and TakeSheet last.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/render/browser/Canvas.h"
#include "engine/text/Characters.h"

extern "C" {
double TextWidth(const char* font, double spacing, const char* text);
void StartSheet(int width, int height);
void PutText(const char* font, double spacing, const char* text, bool isLeftwards, bool isUnderlined,
             std::uint32_t color, double x, double y, double width, double density, double left, double top);
void PutPicture(const std::uint32_t* pixels, int pictureWidth, int pictureHeight, double x, double y, double width,
                double height, double density, double left, double top);
void PutShape(std::uint32_t color, double x, double y);
void TakeSheet(std::uint32_t* pixels);
}

namespace engine {

/// The page brings the fonts.
void UseFonts(const std::string&) {}

// Shared by all texts. A name without an entry is taken as the sprite's path itself.
static std::map<std::string, std::string> picturePaths;

static std::shared_ptr<const Sprite> PictureNamed(const std::string& name) {
    const auto path = picturePaths.find(name);
    return Sprite::Find(path == picturePaths.end() ? name : path->second);
}

/// They must be there before the first text that shows them.
void UseTextPictures(std::map<std::string, std::string> paths) {
    // Replaces the whole table, so names from an earlier call are gone.
    picturePaths = std::move(paths);
    for (const auto& [name, path] : picturePaths)
        if (const auto sprite = Sprite::Find(path)) sprite->texture->Prepare();
}

namespace {

// JoinPieces compares whole looks, so a field added here also keeps pieces apart where it differs.
struct Look {
    TextFont font;
    int weight;
    float size, spacing, rise = 0;
    Color color;
    bool isItalic = false, isUnderlined = false;
    std::string link{};
    std::shared_ptr<const Sprite> sprite{};

    friend bool operator==(const Look&, const Look&) = default;

    // The font as the browser reads it, such as "italic 700 28.000000px Vale Text, sans-serif".
    std::string name() const {
        static const std::map<TextFont, const char*> families{{TextFont::Text, "Vale Text, sans-serif"},
                                                              {TextFont::Display, "Vale Titles, serif"}};
        return std::string(isItalic ? "italic " : "") + std::to_string(weight) + ' ' + std::to_string(size) + "px " +
               families.at(font);
    }
    float WidthOf(const std::string& text) const {
        // A picture is 1.15 times the size high and keeps its proportions, whatever its text is:
        // at size 20 a sprite of 64 x 32 becomes 23 high and 46 wide.
        if (sprite) return size * 1.15f * sprite->size().x / sprite->size().y;
        return static_cast<float>(TextWidth(name().c_str(), spacing, text.c_str()));
    }
    /// From the top of its line to the foot of its letters, when the line is 1.2 times its size.
    float ascent() const { return size * (font == TextFont::Display ? .856f : .987f); }
};

/// Text of one look on one line.
struct Piece {
    std::string text;
    Look look;
    /// In the plain text, in bytes.
    std::size_t start;
    // Counted from the left end of the line, which is known only after alignment.
    float x = 0, width = 0;
};

// Red stands in the highest byte and alpha in the lowest: {1, .5, 0, 1} becomes 0xFF8000FF. Shares
// outside 0 to 1 are clamped first, so they can't spill into the next byte.
std::uint32_t Packed(Color color) {
    const auto part = [](float share) {
        return static_cast<std::uint32_t>(std::lround(std::clamp(share, 0.f, 1.f) * 255));
    };
    return part(color.r) << 24 | part(color.g) << 16 | part(color.b) << 8 | part(color.a);
}

/// Hebrew and Arabic letters.
bool IsLeftwards(const std::string& text) {
    // One such letter is enough to turn the whole piece.
    return std::ranges::any_of(ToCharacters(text), [](char32_t each) { return each >= 0x590 && each < 0x900; });
}

// Steps over the bytes that continue a character, so an index stays on a character's first byte.
// It moves at least one byte, so the index must be below the text's size.
std::size_t NextCharacter(const std::string& text, std::size_t at) {
    do ++at;
    while (at < text.size() && (text[at] & 0xC0) == 0x80);
    return at;
}

struct Line {
    std::vector<Piece> pieces{};
    float left = 0, top = 0, width = 0, height = 0, baseline = 0;
};

/// Where each look begins, and what it is.
std::map<std::size_t, Look> LooksOf(const RichText::Block& block, const TextStyle& style, float scale) {
    const Look plain{style.font, style.weight, style.size * scale, style.letterSpacing * scale, 0, style.color};
    // The entry at 0 makes sure that every place in the text has a look at or before it.
    std::map<std::size_t, Look> looks{{0, plain}};
    // Looks can change only where a span starts or ends. Bold over 0 to 5 and italic over 3 to 8
    // give entries at 0, 3, 5 and 8, and the one at 3 gets both.
    for (const TextSpan& span : block.spans)
        for (const std::size_t place : {span.start, span.end}) looks[place] = plain;
    for (auto& [start, look] : looks) {
        for (const TextSpan& span : block.spans) {
            // The end is exclusive, so the entry at a span's end is free of that span.
            if (start < span.start || start >= span.end) continue;
            using Kind = TextSpan::Kind;
            switch (span.kind) {
                case Kind::Bold: look.weight = 900; break;
                case Kind::Italic: look.isItalic = true; break;
                case Kind::Underline: look.isUnderlined = true; break;
                case Kind::Color: look.color = span.color; break;
                // Spans apply in their order, so shares multiply: two of .5 turn 28 into 7. A
                // plain number is in unscaled pixels.
                case Kind::Size: look.size = span.isShare ? look.size * span.number : scale * span.number; break;
                // Measured by the size reached so far; a size span later in the list doesn't
                // change it.
                case Kind::Rise: look.rise = span.isShare ? look.size * span.number : scale * span.number; break;
                case Kind::Link: look.link = span.name; break;
                case Kind::Sprite:
                    look.sprite = PictureNamed(span.name);
                    // Without a sprite the piece is measured and drawn as its text.
                    if (!look.sprite) LogWarning("There is no picture '" + span.name + "' to show in a text");
                    break;
                case Kind::Style:
                    // Takes over font, weight and color but leaves the size; an unknown name
                    // changes nothing.
                    if (const TextStyle* other = TextStyle::Find(span.name)) {
                        look.font = other->font;
                        look.weight = other->weight;
                        look.color = other->color;
                    }
            }
        }
    }
    return looks;
}

/// Puts pieces beside each other, and those that don't fit on the next line.
class Breaker {
public:
    // A width of 0 means no wrapping. The first line is made here, so there is a last line to add
    // to from the start.
    Breaker(std::vector<Line>& lines, float width, float indent) : _lines(lines), _width(width), _indent(indent) {
        BeginParagraph();
    }

    void Add(Piece piece) {
        if (piece.text == "\n") return BeginParagraph();
        piece.width = piece.look.WidthOf(piece.text);
        const bool isBlank = piece.text == " ";
        // The tenth of a pixel keeps a word that is too wide only by rounding. At width 100, a
        // word of 25 after 80 goes on the next line. Blanks never wrap; they may hang over the
        // edge.
        if (_width > 0 && !isBlank && _lines.back().width + piece.width > _width + .1f) {
            // A line that holds nothing yet isn't left behind empty. The new line starts at 0, as
            // the indent belongs to a paragraph's first line only.
            if (!_lines.back().pieces.empty()) _lines.emplace_back();
            while (piece.width > _width && NextCharacter(piece.text, 0) < piece.text.size()) piece = SplitOff(piece);
        }
        // Drops a blank that would open any line but the block's first, so that wrapped lines
        // start flush.
        if (isBlank && _lines.size() > 1 && _lines.back().pieces.empty()) return;
        Put(std::move(piece));
    }

private:
    // Put places a piece where the line's width ends, so the indent only has to be its starting
    // width.
    void BeginParagraph() { _lines.emplace_back().width = _indent; }

    void Put(Piece piece) {
        Line& line = _lines.back();
        piece.x = line.width;
        line.width += piece.width;
        line.pieces.push_back(std::move(piece));
    }

    /// As much of a long word as a line holds; the rest goes on.
    Piece SplitOff(Piece word) {
        // At least one character is taken even if it is too wide; otherwise the loop in Add would
        // never get on.
        std::size_t end = NextCharacter(word.text, 0);
        for (std::size_t next = end; next < word.text.size() && word.look.WidthOf(word.text.substr(0, next)) <= _width;
             next = NextCharacter(word.text, next))
            end = next;
        Piece rest = word;
        rest.text = word.text.substr(end);
        // Keeps the rest tied to its bytes in the plain text, which IndexAt and CaretAt rely on.
        rest.start += end;
        rest.width = rest.look.WidthOf(rest.text);
        word.text.resize(end);
        word.width = word.look.WidthOf(word.text);
        Put(std::move(word));
        _lines.emplace_back();
        return rest;
    }

    std::vector<Line>& _lines;
    float _width, _indent;
};

/// The browser orders and joins letters only within one text.
void JoinPieces(Line& line) {
    // Only neighbours of equal look are merged. Pictures stay apart, because a merged piece would
    // show its picture just once.
    std::vector<Piece> joined;
    for (Piece& piece : line.pieces) {
        if (!joined.empty() && joined.back().look == piece.look && !piece.look.sprite) {
            joined.back().text += piece.text;
            // Spans both parts as they were placed: one at 0 of width 40 and one at 40 of width 8
            // give 48, so the line's width still holds.
            joined.back().width = piece.x + piece.width - joined.back().x;
        } else {
            joined.push_back(std::move(piece));
        }
    }
    line.pieces = std::move(joined);
}

// Takes characters off the end until the dots fit too. A line without pieces stays as it is.
void Cut(Line& line, float width) {
    constexpr const char* Dots = "…";
    while (!line.pieces.empty()) {
        Piece& last = line.pieces.back();
        // What is left for this piece from its own start: at width 100, a piece at 60 has 40 for
        // its text and the dots.
        const float room = width - last.x;
        while (!last.text.empty() && last.look.WidthOf(last.text + Dots) > room) {
            std::size_t end = last.text.size();
            // Goes back to the first byte of the last character, so none is cut in half.
            do --end;
            while (end > 0 && (last.text[end] & 0xC0) == 0x80);
            last.text.resize(end);
        }
        // An emptied piece is dropped and the one before it tried. The only piece left gets the
        // dots even when they don't fit, so a cut always shows.
        if (!last.text.empty() || line.pieces.size() == 1) {
            while (last.text.ends_with(' ')) last.text.pop_back();
            last.text += Dots;
            last.width = last.look.WidthOf(last.text);
            line.width = last.x + last.width;
            return;
        }
        line.pieces.pop_back();
    }
}

}  // namespace

struct TextLayout::Block {
    std::vector<Line> lines{};
    bool isCut = false;
};

TextLayout::TextLayout(const RichText& text, const TextStyle& style, TextFit fit, float width, float height,
                       TextAlign align)
    : _style(style) {
    Fit(text, fit, width, height, align);
}

// Stands below Block, because destroying the blocks needs its full definition.
TextLayout::~TextLayout() = default;

// Starts afresh each time, so it can run again with another scale. Lines are stacked from the top
// first and aligned at the end.
void TextLayout::MakeBlocks(const RichText& text, TextFit fit, float width, float height, TextAlign align,
                            float scale) {
    _blocks.clear();
    _scale = scale;
    const bool wraps = fit == TextFit::Wrap || fit == TextFit::Shrink;
    float top = 0;
    for (const RichText::Block& source : text.blocks) {
        Block& block = _blocks.emplace_back();
        // Without wrapping, only line ends in the text begin a new line. An indent given as a
        // share is a part of the width.
        Breaker breaker(block.lines, wraps ? width : 0, source.isIndentShare ? source.indent * width : source.indent);
        const auto looks = LooksOf(source, _style, scale);
        // Pieces end at blanks, at line ends and where the look changes.
        for (std::size_t start = 0; start < source.text.size();) {
            // The look in force is the one before the first that starts later. With bold over 1 to
            // 5, "ab cd" becomes "a", "b", " " and "cd".
            const auto next = looks.upper_bound(start);
            std::size_t end = std::min(source.text.find_first_of(" \n", start), source.text.size());
            // A blank or line end makes a piece of its own, and the loop can't stand still.
            if (end == start) ++end;
            if (next != looks.end()) end = std::min(end, next->first);
            breaker.Add({source.text.substr(start, end - start), std::prev(next)->second, start});
            start = end;
        }
        for (std::size_t i = 0; i < block.lines.size(); ++i) {
            Line& line = block.lines[i];
            JoinPieces(line);
            // The text's own style is the least a line measures, so an empty line keeps its
            // height: size 28 gives 33.6.
            const Look plain{_style.font, _style.weight, _style.size * scale};
            line.height = plain.size * 1.2f;
            line.baseline = plain.ascent();
            for (const Piece& piece : line.pieces) {
                line.height = std::max(line.height, piece.look.size * 1.2f);
                line.baseline = std::max(line.baseline, piece.look.ascent());
            }
            const bool isLast = fit == TextFit::Shrink && height > 0 && i + 1 < block.lines.size() &&
                                top + line.height + block.lines[i + 1].height + _style.size * scale > height;
            if (isLast || (fit == TextFit::Ellipsis && width > 0 && line.width > width)) {
                Cut(line, width);
                block.isCut = true;
                // Drops what follows in this block, which also ends the loop.
                block.lines.resize(i + 1);
            }
            Line& kept = block.lines[i];
            // A blank that ends the line as a piece of its own must not count when the line is
            // centered or set right.
            while (kept.pieces.size() > 1 && kept.pieces.back().text == " ") {
                kept.width -= kept.pieces.back().width;
                kept.pieces.pop_back();
            }
            kept.top = top;
            // From here on the baseline counts from the top of the layout, not of its line.
            kept.baseline += top;
            top += kept.height;
            // The very first line starts from 0, since the size may still be that of an earlier
            // run.
            _size.x = std::max(i == 0 && &block == &_blocks.front() ? 0 : _size.x, kept.width);
        }
    }
    _size.y = top;
    // Without a given width the widest line sets the room, and that is known only now. In a room
    // of 400, a line of 300 starts at 50 when centered and at 100 when set right.
    const float room = width > 0 ? width : _size.x;
    for (std::size_t i = 0; i < _blocks.size(); ++i) {
        const TextAlign side = text.blocks[i].align.value_or(align);
        for (Line& line : _blocks[i].lines)
            line.left = (room - line.width) * (side == TextAlign::Left ? 0.f : side == TextAlign::Center ? .5f : 1.f);
    }
}

// Halfway between the top of the first line's capitals and the foot of the last line. One line of
// the Text font at size 28 has its baseline at 27.6 and capitals of 20.2, so the middle is about
// 17.6. It needs at least one block.
float TextLayout::middle() const {
    const float capitals = _style.size * _scale * (_style.font == TextFont::Display ? .66f : .72f);
    return (_blocks.front().lines.front().baseline - capitals + _blocks.back().lines.back().baseline) / 2;
}

bool TextLayout::isCut() const { return std::ranges::any_of(_blocks, &Block::isCut); }

std::optional<std::string> TextLayout::LinkAt(Vector2 point) const {
    for (const Block& block : _blocks)
        for (const Line& line : block.lines)
            for (const Piece& piece : line.pieces)
                if (!piece.look.link.empty() &&
                    Rectangle{line.left + piece.x, line.top, piece.width, line.height}.Contains(point))
                    return piece.look.link;
    return {};
}

// Looks at the first line only and answers in bytes of the plain text. Past the end it gives the
// end of the last piece, and 0 if there is none.
std::size_t TextLayout::IndexAt(Vector2 point) const {
    const Line& line = _blocks.front().lines.front();
    std::size_t index = 0;
    for (const Piece& piece : line.pieces) {
        float before = line.left + piece.x;
        for (std::size_t at = 0; at < piece.text.size();) {
            const std::size_t next = NextCharacter(piece.text, at);
            // Measures from the piece's start instead of character by character, as letters next
            // to each other can change their widths.
            const float after = line.left + piece.x + piece.look.WidthOf(piece.text.substr(0, next));
            // The middle of a character decides: for one from 10 to 20, a point at 14 is before it
            // and one at 16 after it.
            if (point.x < (before + after) / 2) return piece.start + at;
            before = after;
            at = next;
        }
        index = piece.start + piece.text.size();
    }
    return index;
}

Rectangle TextLayout::CaretAt(std::size_t index) const {
    const Line& line = _blocks.front().lines.front();
    float x = line.left;
    // The last piece that starts at or before the index wins. An index past its end puts the caret
    // behind the text, and without pieces it stands at the line's left.
    for (const Piece& piece : line.pieces)
        if (index >= piece.start)
            x = line.left + piece.x + piece.look.WidthOf(piece.text.substr(0, index - piece.start));
    return {x, line.top, 0, line.height};
}

/// As large as the lines and their rim. Letters may hang over.
TextLayout::Drawing TextLayout::EmptyDrawing(float density, int firstRow, int lastRow) const {
    float left = 1e6, right = -1e6;
    for (const Block& block : _blocks) {
        for (const Line& line : block.lines) {
            left = std::min(left, line.left);
            right = std::max(right, line.left + line.width);
        }
    }
    // Room for outline, shadow, overhanging letters and one pixel of the picture. Outline 2,
    // shadow 3, size 28 and density 2 give 2 + 3 + 4.2 + .5 = 9.7.
    const float rim = _style.outline + std::max(std::abs(_style.shadow.x), std::abs(_style.shadow.y)) +
                      _style.size * .15f + 1 / density;
    constexpr float Widest = 4000;
    // Rounded outwards to whole pixels. The rows limit the picture to a band of the text; lastRow
    // must be at least one below the band's start, since clamp needs its bounds in order.
    const Vector2 first{std::floor((left - rim) * density),
                        std::max(std::floor(-rim * density), static_cast<float>(firstRow))};
    const Vector2 last{std::min(std::ceil((right + rim) * density), first.x + Widest),
                       std::clamp(std::ceil((_size.y + rim) * density), first.y + 1, static_cast<float>(lastRow))};
    return {Picture(std::max(1, static_cast<int>(last.x - first.x)), static_cast<int>(last.y - first.y)),
            first * (1 / density)};
}

TextLayout::Drawing TextLayout::Draw(float density, int firstRow, int lastRow) const {
    Drawing drawing = EmptyDrawing(density, firstRow, lastRow);
    const Vector2 origin = drawing.origin;
    StartSheet(drawing.picture.width, drawing.picture.height);
    for (const Block& block : _blocks) {
        for (const Line& line : block.lines) {
            for (const Piece& piece : line.pieces) {
                const Look& look = piece.look;
                // Y grows downwards, so a rise is subtracted.
                const float x = line.left + piece.x, y = line.baseline - look.rise;
                if (!look.sprite) {
                    PutText(look.name().c_str(), look.spacing, piece.text.c_str(), IsLeftwards(piece.text),
                            look.isUnderlined, Packed(look.color), x, y, piece.width, density, origin.x, origin.y);
                } else if (look.sprite->texture->isThere()) {
                    // ToCanvas works in place, so it gets a copy and the texture keeps its own
                    // pixels.
                    Picture picture = look.sprite->texture->picture();
                    ToCanvas(picture);
                    // At size 20 the picture reaches 18.4 above the baseline and 4.6 below it.
                    PutPicture(picture.pixels.data(), picture.width, picture.height, x, y - look.size * .92f,
                               piece.width, look.size * 1.15f, density, origin.x, origin.y);
                }
            }
        }
    }
    // PutShape gets no letters, only a color and a way in pixels of the picture. The style's y
    // points up, hence the minus.
    if (_style.shadowColor.a > 0)
        PutShape(Packed(_style.shadowColor), _style.shadow.x * density, -_style.shadow.y * density);
    // The rim is the shape set 16 times around a circle. Outline 4 at density 2 gives a radius of
    // 8 pixels, and step 4 lies at (0, 8).
    constexpr int Steps = 16;
    for (int step = 0; _style.outline > 0 && step < Steps; ++step) {
        const float angle = 2 * std::numbers::pi_v<float> * step / Steps, way = _style.outline * density;
        PutShape(Packed(_style.outlineColor), way * std::cos(angle), way * std::sin(angle));
    }
    // Fills exactly the size that StartSheet was given; FromCanvas then converts the pixels in
    // place.
    TakeSheet(drawing.picture.pixels.data());
    FromCanvas(drawing.picture);
    return drawing;
}

}  // namespace engine
