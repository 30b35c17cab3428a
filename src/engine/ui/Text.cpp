#include "engine/ui/Text.h"

#include "engine/Log.h"
#include "engine/scene/Fields.h"

namespace engine {

static EnumNames EnumTypeOf(TextAlign) {
    static constexpr EnumNames::Member members[] = {{0, "left"}, {1, "center"}, {2, "right"}};
    return {members};
}

static EnumNames EnumTypeOf(TextFit) {
    static constexpr EnumNames::Member members[] = {{0, "shrink"}, {1, "wrap"}, {2, "ellipsis"}, {3, "free"}};
    return {members};
}

const ComponentClass Text::type = Describe<Text>("Text", {
    {"style", static_cast<void (Text::*)(const std::string&)>(&Text::style)},
    {"text", &Text::_text},
    {"color", static_cast<void (Text::*)(Color)>(&Text::color)},
    {"size", &Text::size},
    {"align", &Text::align},
    {"height", &Text::height},
    {"fit", &Text::fit},
    {"rich", &Text::isRich},
}, {}, &Graphic::type);

/// What was laid out last, and its picture.
struct Text::Drawn {
    std::string text;
    TextStyle style;
    Vector2 room;
    TextAlign align;
    TextFit fit;
    bool isRich;

    std::unique_ptr<TextLayout> layout;
    std::shared_ptr<Texture> texture;
    Vector2 origin;
    float density = 0, wantedDensity = 0;

    bool Fits(const Text& now, Vector2 size) const {
        return layout && room == size && align == now.align && fit == now.fit && isRich == now.isRich &&
               text == now._text && style == now._style;
    }
};

Text::Text() : _style(*TextStyle::Find("body-light")) { receivesHits = false; }

Text::~Text() = default;

Color Text::color() const {
    Color color = _style.color;
    color.a = alpha();
    return color;
}

void Text::color(Color color) {
    alpha(color.a);
    color.a = 1;
    _style.color = color;
}

void Text::style(const std::string& name) {
    if (const TextStyle* found = TextStyle::Find(name)) {
        _style = *found;
    } else {
        LogError("There is no text style '" + name + "'");
    }
}

RichText Text::Parsed() const { return isRich ? RichText::Parse(_text) : RichText::Plain(_text); }

const TextLayout& Text::layout() const {
    const Vector2 room = transform().size();
    if (!_drawn) _drawn = std::make_unique<Drawn>();
    if (!_drawn->Fits(*this, room)) {
        *_drawn = {_text, _style, room, align, fit, isRich, {}, nullptr, {}, 0, 0};
        _drawn->layout = std::make_unique<TextLayout>(Parsed(), _style, fit, room.x, room.y, align);
    }
    return *_drawn->layout;
}

float Text::PreferredWidth() const { return TextLayout(Parsed(), _style).size().x; }

float Text::PreferredHeight() const { return layout().size().y; }

Vector2 Text::Corner() const {
    const Rectangle area = transform().rectangle();
    const TextLayout& text = layout();
    // Letters look centred when their capitals are.
    const float hold = height > .5f ? Lerp(text.middle(), 0.f, 2 * height - 1) : Lerp(text.size().y, text.middle(), 2 * height);
    return {area.x, area.y + area.height * height + hold};
}

std::optional<std::string> Text::LinkAt(Vector2 point) {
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
    return {corner.x + caret.x, corner.y - caret.top(), caret.width, caret.height};
}

void Text::Draw(Painter& painter) {
    if (_text.empty()) return;
    const TextLayout& text = layout();
    Drawn& drawn = *_drawn;
    const float density = painter.density();
    // While something grows or shrinks, its letters do so as a picture; they are drawn anew once it rests.
    if (!drawn.texture || (density != drawn.density && density == drawn.wantedDensity)) {
        if (density <= 0) return;
        TextLayout::Drawing drawing = text.Draw(density);
        drawn.origin = drawing.origin;
        drawn.density = density;
        drawn.texture = std::make_shared<Texture>("text", std::move(drawing.picture));
    }
    drawn.wantedDensity = density;
    painter.DrawText(drawn.texture, Corner() + Vector2(drawn.origin.x, -drawn.origin.y), drawn.density, alpha());
}

}  // namespace engine
