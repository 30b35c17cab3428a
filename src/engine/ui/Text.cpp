/*
 * Lays out a text for the size of its object and paints it as pictures, one for each strip in
 * sight. Setters only store values; layout() compares them with what was laid out last and starts
 * afresh on a difference, which also throws the pictures away. Measuring, hit tests, the caret and
 * Draw all go through that one layout, while PreferredWidth keeps a measure of its own. Layouts
 * count y downwards from their top left corner and objects count it upwards, so Corner() and a
 * change of sign join the two.
 */
#include "engine/ui/Text.h"

#include "engine/Log.h"
#include "engine/scene/Fields.h"
#include "engine/text/Sentence.h"

namespace engine {

static EnumNames EnumTypeOf(TextAlign) {
    static constexpr EnumNames::Member members[] = {{0, "left"}, {1, "center"}, {2, "right"}};
    return {members};
}

static EnumNames EnumTypeOf(TextFit) {
    static constexpr EnumNames::Member members[] = {
        {0, "shrink"}, {1, "line"}, {2, "wrap"}, {3, "ellipsis"}, {4, "free"}};
    return {members};
}

static EnumNames EnumTypeOf(VerticalAlign) {
    // The numbers must stay those of the enumerators, Top 0, Middle 1 and Bottom 2, if
    // VerticalAlign is ever reordered.
    static constexpr EnumNames::Member members[] = {{0, "top"}, {1, "middle"}, {2, "bottom"}};
    return {members};
}

static void ReadValue(std::string_view text, const ViewScope& scope, TextStyle& value) {
    const TextStyle* style = TextStyle::Find(std::string(text));
    // Fail must not return, because the next line reads through the pointer.
    if (!style) scope.Fail("there is no text style '" + std::string(text) + "'");
    value = *style;
}

const ComponentClass Text::type = Describe<Text>("Text",
                                                 {{"style", &Text::_style},
                                                  {"text", &Text::_text},
                                                  {"color", &Text::color},
                                                  {"font-size", &Text::fontSize},
                                                  {"align", &Text::align},
                                                  {"vertical", &Text::verticalAlign},
                                                  {"fit", &Text::fit},
                                                  {"rich", &Text::isRich},
                                                  {"verbatim", &Text::isVerbatim}},
                                                 {}, &Graphic::type);

/// Long texts are drawn in strips, in pixels of the window.
constexpr int StripHeight = 900;

/// What was laid out last, and its pictures.
struct Text::Drawn {
    std::string text;
    TextStyle style;
    Vector2 room;
    TextAlign align;
    TextFit fit;
    bool isRich;

    std::unique_ptr<TextLayout> layout;
    /// From top to bottom; those out of sight have no texture.
    struct Strip {
        std::shared_ptr<Texture> texture;
        Vector2 origin;
    };
    std::vector<Strip> strips;
    // The density that the strips were made for, and the one that the last frame asked for.
    float density = 0, wantedDensity = 0;

    // verticalAlign is left out on purpose: it moves only the corner, so the layout and its
    // pictures stay good.
    bool Fits(const Text& now, Vector2 size) const {
        return layout && room == size && align == now.align && fit == now.fit && isRich == now.isRich &&
               text == now._text && style == now.style();
    }
};

// The style has to be known before the first Text is made, since what Find returns is dereferenced
// at once.
Text::Text() : _style(*TextStyle::Find("body-light")) { receivesHits = false; }

Text::~Text() = default;

TextStyle Text::style() const {
    TextStyle style = _style;
    style.size = _size.value_or(style.size);
    style.color = _color.value_or(style.color);
    style.isVerbatim = isVerbatim;
    return style;
}

Color Text::color() const {
    Color color = _color.value_or(_style.color);
    color.a = alpha();
    return color;
}

void Text::color(Color color) {
    alpha(color.a);
    // Opacity is kept apart through alpha(), so a fade leaves style() equal and needs no new
    // layout or pictures.
    color.a = 1;
    _color = color;
}

void Text::style(const std::string& name) {
    if (const TextStyle* found = TextStyle::Find(name)) {
        _style = *found;
    } else {
        LogError("There is no text style '" + name + "'");
    }
}

RichText Text::Parsed() const {
    RichText text = isRich ? RichText::Parse(_text) : RichText::Plain(_text);
    // Tags are parsed first, so AsSentence gets the words of a block and not the markup.
    if (!isVerbatim)
        for (RichText::Block& block : text.blocks) block.text = AsSentence(block.text);
    return text;
}

const TextLayout& Text::layout() const {
    const Vector2 room = transform().size();
    if (!_drawn) _drawn = std::make_unique<Drawn>();
    // Empty strips and a density of 0 make the next Draw build its pictures anew. The returned
    // reference holds only until something here differs again.
    if (!_drawn->Fits(*this, room)) {
        *_drawn = {_text, style(), room, align, fit, isRich, nullptr, {}, 0, 0};
        _drawn->layout = std::make_unique<TextLayout>(Parsed(), _drawn->style, fit, room.x, room.y, align);
    }
    return *_drawn->layout;
}

// The room isn't part of the key, so an object that is resized to this width doesn't have to be
// measured again.
float Text::PreferredWidth() const {
    // Layouts ask in every frame.
    if (!_natural || _natural->text != _text || !(_natural->style == style()) || _natural->isRich != isRich) {
        _natural = {_text, style(), isRich, TextLayout(Parsed(), style()).size().x};
    }
    return _natural->width;
}

float Text::PreferredHeight() const { return layout().size().y; }

bool Text::isCut() const { return layout().isCut() || PreferredHeight() > transform().size().y; }

Vector2 Text::Corner() const {
    const Rectangle area = transform().rectangle();
    const TextLayout& text = layout();
    switch (verticalAlign) {
        case VerticalAlign::Top: return {area.x, area.top()};
        // With the area's y at 10 and a text 30 high the corner is at 40, so the text ends at 10.
        case VerticalAlign::Bottom: return {area.x, area.y + text.size().y};
        // Letters look centred when their capitals are.
        case VerticalAlign::Middle: return {area.x, area.center().y + text.middle()};
    }
    return {};
}

std::optional<std::string> Text::LinkAt(Vector2 point) {
    // With the corner at y 40, a point at y 25 gives -15 here and 15 downwards in the layout.
    const Vector2 way = transform().worldToLocal().Point(point).xy() - Corner();
    return layout().LinkAt({way.x, -way.y});
}

std::size_t Text::IndexAt(Vector2 point) {
    const Vector2 way = transform().worldToLocal().Point(point).xy() - Corner();
    return layout().IndexAt({way.x, -way.y});
}

Rectangle Text::CaretAt(std::size_t index) {
    const Rectangle caret = layout().CaretAt(index);
    const Vector2 corner = Corner();
    // In the layout top() is the caret's lower edge. With the corner at 40, a caret at y 5 and 20
    // high gets y 15 and reaches up to 35.
    return {corner.x + caret.x, corner.y - caret.top(), caret.width, caret.height};
}

void Text::Draw(Painter& painter) {
    if (_text.empty()) return;
    // This has to come before _drawn is read, because layout() creates it.
    const TextLayout& text = layout();
    Drawn& drawn = *_drawn;
    const float density = painter.density();
    if (density <= 0) return;
    // While something grows or shrinks, its letters do so as a picture; they are drawn anew once it rests.
    if (drawn.strips.empty() || (density != drawn.density && density == drawn.wantedDensity)) {
        drawn.density = density;
        // 2000 pixels make 1 + 2 strips, the last one partly empty; even the lowest text gets one.
        drawn.strips.assign(1 + static_cast<std::size_t>(text.size().y * density / StripHeight), {});
    }
    drawn.wantedDensity = density;

    const Vector2 corner = Corner();
    const float height = StripHeight / drawn.density, rim = 20;
    // A line that is too long for its room may stand out on either side.
    const float excess = std::max(0.f, text.size().x - drawn.room.x) + rim;
    for (std::size_t i = 0; i < drawn.strips.size(); ++i) {
        Drawn::Strip& strip = drawn.strips[i];
        const float bottom = corner.y - height * static_cast<float>(i + 1);
        // Strips out of sight give their texture back and are drawn again when they return, so a
        // long text holds only what shows.
        if (!painter.Shows({corner.x - excess, bottom - rim, drawn.room.x + 2 * excess, height + 2 * rim})) {
            strip.texture.reset();
            continue;
        }
        if (!strip.texture) {
            const int first = static_cast<int>(i) * StripHeight, last = first + StripHeight;
            const bool isLast = i + 1 == drawn.strips.size();
            // The first and last strips reach one strip height further out, so that what letters
            // paint beyond the layout's edges isn't cut. A lone strip covers -900 to 1800.
            TextLayout::Drawing drawing =
                text.Draw(drawn.density, i == 0 ? -StripHeight : first, isLast ? last + StripHeight : last);
            strip = {std::make_shared<Texture>("text", std::move(drawing.picture)), drawing.origin};
        }
        // The density is the picture's own, not the painter's, so an older picture keeps its right
        // size while the text grows or shrinks.
        painter.DrawText(strip.texture, corner + Vector2(strip.origin.x, -strip.origin.y), drawn.density, look());
    }
}

}  // namespace engine
