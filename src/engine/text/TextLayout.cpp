/*
 * Lays out tagged text with Pango and draws it with Cairo into a picture in memory. The
 * constructor has Fit choose a scale, and MakeBlocks turns the blocks of the text into Pango
 * layouts stacked from top to bottom, with the tags as attributes. Measuring, link and caret
 * queries and Draw then work on those layouts. All layouts share one Pango context, which is made
 * for the first of them and fixes the fonts from then on. Drawing puts shadow and outline down
 * first and the letters over them.
 */
#include "engine/text/TextLayout.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <numbers>

#include "engine/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

namespace engine {

// Read once, when the first layout makes the shared context. UseFonts has no effect on the fonts
// after that.
static std::string fontFolder = "assets/fonts";

void UseFonts(const std::string& folder) { fontFolder = folder; }

// Looked up while a layout is made, so new paths don't change the texts that are laid out already.
static std::map<std::string, std::string> picturePaths;

void UseTextPictures(std::map<std::string, std::string> paths) { picturePaths = std::move(paths); }

/// Emoji are pictures of one size, to be scaled like letters. Chinese, Japanese and Korean have one weight, and bold
/// ones are made from it.
constexpr const char* FontRules = R"(
<alias binding="same"><family>emoji</family><prefer><family>Noto Color Emoji</family></prefer></alias>
<match target="font">
  <test name="outline" compare="eq"><bool>false</bool></test>
  <edit name="pixelsizefixupfactor" mode="assign">
    <divide><name target="pattern">pixelsize</name><name target="font">pixelsize</name></divide>
  </edit>
  <edit name="matrix" mode="assign"><times><name>matrix</name><matrix>
    <name>pixelsizefixupfactor</name><double>0</double><double>0</double><name>pixelsizefixupfactor</name>
  </matrix></times></edit>
  <edit name="size" mode="assign"><divide><name>size</name><name>pixelsizefixupfactor</name></divide></edit>
</match>
<match target="font">
  <test name="family"><string>WenQuanYi Micro Hei</string></test>
  <test name="weight" target="pattern" compare="more_eq"><const>bold</const></test>
  <edit name="embolden" mode="assign"><bool>true</bool></edit>
</match>
</fontconfig>)";

static void DrawSprite(cairo_t* target, PangoAttrShape* shape, gboolean isPath, gpointer);

static PangoContext* MakeContext() {
    FcConfig* fonts = FcConfigCreate();
    // The opening tag stands here and its closing one at the end of FontRules, because the folder
    // for the cache is known only at run time.
    const std::string rules = std::string("<fontconfig><cachedir>") + fontFolder + "/cache</cachedir>" + FontRules;
    FcConfigParseAndLoadFromMemory(fonts, reinterpret_cast<const FcChar8*>(rules.c_str()), FcTrue);
    const auto* folder = reinterpret_cast<const FcChar8*>(fontFolder.c_str());
    if (!FcConfigAppFontAddDir(fonts, folder) || !FcConfigGetFonts(fonts, FcSetApplication)) {
        LogError("There are no fonts in " + fontFolder);
    }
    FcConfigSetCurrent(fonts);  // Cairo would read the system's fonts otherwise
    // The FreeType kind is asked for by name, since the cast to a fontconfig map below needs a map
    // of that family.
    PangoFontMap* map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map), fonts);
    // Gives up our own reference; the font map and fontconfig's current setting keep theirs. The
    // same goes for the map, which the context holds on to.
    FcConfigDestroy(fonts);
    PangoContext* context = pango_font_map_create_context(map);
    g_object_unref(map);

    // Letters keep their widths at every size, so that a text breaks into the same lines in every window.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(context, FALSE);
    pango_cairo_context_set_shape_renderer(context, DrawSprite, nullptr, nullptr);
    return context;
}

static PangoContext* Context() {
    static PangoContext* context = MakeContext();
    return context;
}

/// Reading a description costs more than a short text does.
static const PangoFontDescription* Font(TextFont font, int weight) {
    // Descriptions stay here for the whole run, so callers and layouts may keep the pointers
    // without owning them. No size is set in them: that is added to a copy for a layout, and a
    // style tag leaves the size around it alone.
    static std::map<std::pair<TextFont, int>, PangoFontDescription*> fonts;
    PangoFontDescription*& found = fonts[{font, weight}];
    if (!found) {
        found = pango_font_description_new();
        pango_font_description_set_family_static(
            found, font == TextFont::Display
                       ? "Vollkorn,Noto Naskh Arabic,Noto Serif Hebrew,Noto Sans,WenQuanYi Micro Hei,Noto Color Emoji"
                       : "Lato,Noto Sans Arabic,Noto Sans Hebrew,Noto Sans,WenQuanYi Micro Hei,Noto Color Emoji");
        pango_font_description_set_weight(found, static_cast<PangoWeight>(weight));
    }
    return found;
}

// Pango counts in 1024ths of a pixel, so 1.5 pixels are 1536 units. Rounding to the nearest keeps
// negative values, such as offsets above the baseline, as exact as positive ones.
static int Units(float pixels) { return static_cast<int>(std::lround(pixels * PANGO_SCALE)); }

static float Pixels(int units) { return static_cast<float>(units) / PANGO_SCALE; }

// One Pango layout and its place within the whole text. The layout's own coordinates begin at left
// and top, so these are subtracted from a point before Pango is asked about it and added to what
// Pango answers.
struct TextLayout::Block {
    std::unique_ptr<PangoLayout, void (*)(gpointer)> layout{nullptr, g_object_unref};
    float left = 0, top = 0;
    // Pango gets no attribute for a link, so the spans are kept here for LinkAt to search.
    std::vector<TextSpan> links;

    // The logical area, which counts line heights and spaces, not just the ink. Stacking blocks by
    // ink would let the gaps depend on which letters have tails.
    Vector2 size() const {
        PangoRectangle area;
        pango_layout_get_extents(layout.get(), nullptr, &area);
        return {Pixels(area.width), Pixels(area.height)};
    }
};

/// Pictures in a text are as high as its letters with their tails.
static PangoAttribute* SpriteAttribute(const std::string& name, float size) {
    // A name without an entry is taken as the path itself. If there is no such sprite either, the
    // text keeps a blank square of the same height, which DrawSprite leaves empty.
    const auto path = picturePaths.find(name);
    const auto sprite = Sprite::Find(path == picturePaths.end() ? name : path->second);
    const Vector2 room = sprite ? sprite->size() : Vector2(1, 1);
    const float height = size * 1.15f;
    // The area is relative to the baseline, with y downwards. At size 100 it begins 92 above and
    // is 115 high, so 23 lie below; a picture twice as wide as high takes 230 in width.
    const PangoRectangle area{0, Units(-size * .92f), Units(height * room.x / room.y), Units(height)};
    if (!sprite) LogWarning("There is no picture '" + name + "' to show in a text");
    // Pango copies and frees attributes as it sees fit, so every copy owns a shared pointer of its
    // own. This keeps the sprite alive as long as a layout may draw it.
    return pango_attr_shape_new_with_data(
        &area, &area, new std::shared_ptr<const Sprite>(sprite),
        [](gconstpointer data) -> gpointer {
            return new std::shared_ptr<const Sprite>(*static_cast<const std::shared_ptr<const Sprite>*>(data));
        },
        [](gpointer data) { delete static_cast<std::shared_ptr<const Sprite>*>(data); });
}

static void DrawSprite(cairo_t* target, PangoAttrShape* shape, gboolean isPath, gpointer) {
    const auto& sprite = *static_cast<const std::shared_ptr<const Sprite>*>(shape->data);
    if (isPath || !sprite) return;
    // Pango leaves the current point on the baseline at the picture's left edge, and the ink
    // rectangle is relative to that.
    double x = 0, y = 0;
    cairo_get_current_point(target, &x, &y);
    const Picture& picture = sprite->texture->picture();
    // Cairo borrows these pixels instead of copying them. They are only read as a source here,
    // which is why the const may be cast away, and the surface is gone before the function
    // returns.
    cairo_surface_t* pixels = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(picture.pixels.data())), CAIRO_FORMAT_ARGB32,
        picture.width, picture.height, picture.width * 4);
    const double scale = Pixels(shape->ink_rect.height) / picture.height;
    // Without saving and restoring, the letters after the picture would be drawn with its scale
    // and its pixels as their colour.
    cairo_save(target);
    cairo_translate(target, x + Pixels(shape->ink_rect.x), y + Pixels(shape->ink_rect.y));
    cairo_scale(target, scale, scale);
    cairo_set_source_surface(target, pixels, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(target), CAIRO_FILTER_GOOD);
    cairo_paint(target);
    cairo_restore(target);
    cairo_surface_destroy(pixels);
}

/// Whatever fonts a line takes its letters from.
static PangoAttribute* LineHeight(float size) { return pango_attr_line_height_new_absolute(Units(size * 1.2f)); }

// Pango's colours have 16 bits a channel and no alpha, so a share of .5 becomes 32768 and the
// alpha needs an attribute of its own.
static PangoAttribute* ColorAttribute(Color color) {
    const auto part = [](float share) { return static_cast<guint16>(std::lround(share * 65535)); };
    return pango_attr_foreground_new(part(color.r), part(color.g), part(color.b));
}

/// Each later attribute wins over the earlier ones.
static std::vector<PangoAttribute*> AttributesOf(const TextSpan& span, float size, float scale) {
    using Kind = TextSpan::Kind;
    switch (span.kind) {
        case Kind::Bold: return {pango_attr_weight_new(PANGO_WEIGHT_HEAVY)};
        case Kind::Italic: return {pango_attr_style_new(PANGO_STYLE_ITALIC)};
        case Kind::Underline: return {pango_attr_underline_new(PANGO_UNDERLINE_SINGLE)};
        case Kind::Color:
            // Pango takes an alpha of 0 as not set and would draw the text opaque. The least
            // value, 1 of 65535, makes a fully transparent colour invisible as intended.
            return {
                ColorAttribute(span.color),
                pango_attr_foreground_alpha_new(static_cast<guint16>(std::max(1l, std::lround(span.color.a * 65535))))};
        case Kind::Size:
            // Pixels given in a tag shrink with the whole text: at scale .8 a size of 30 becomes
            // 24. A share needs no scale, since the size passed in has it already.
            size = span.isShare ? size * span.number : scale * span.number;
            return {pango_attr_size_new_absolute(Units(size)), LineHeight(size)};
        case Kind::Rise: return {pango_attr_rise_new(Units(span.isShare ? size * span.number : scale * span.number))};
        case Kind::Sprite: return {SpriteAttribute(span.name, size)};
        // A style inside a text changes the font, weight and colour, but not size, outline or
        // shadow. An unknown name leaves the text as it is.
        case Kind::Style:
            if (const TextStyle* style = TextStyle::Find(span.name)) {
                return {pango_attr_font_desc_new(Font(style->font, style->weight)), ColorAttribute(style->color)};
            }
            return {};
        case Kind::Link: return {};
    }
    return {};
}

static PangoAttrList* AttributesOf(const RichText::Block& block, const TextStyle& style, float scale) {
    PangoAttrList* list = pango_attr_list_new();
    // Has no range set, so it covers the whole text. The line height of a size tag is inserted
    // later and wins within its span.
    pango_attr_list_insert(list, LineHeight(style.size * scale));
    if (style.letterSpacing != 0)
        pango_attr_list_insert(list, pango_attr_letter_spacing_new(Units(style.letterSpacing * scale)));
    // The size spans met so far with their results in pixels. A size has to come before the
    // pictures and rises inside it in the list, or they are measured by the style's size.
    std::vector<std::pair<const TextSpan*, float>> sizes;
    for (const TextSpan& span : block.spans) {
        // A share is one of the size around it.
        float size = style.size * scale;
        for (const auto& [outer, outerSize] : sizes)
            if (outer->start <= span.start && span.start < outer->end) size = outerSize;
        // Sizes don't multiply when nested: a share of .5 within one of 2 gives half the style's
        // size, not the full one. So the size found above is replaced by the style's.
        if (span.kind == TextSpan::Kind::Size) {
            sizes.emplace_back(&span, span.isShare ? style.size * scale * span.number : scale * span.number);
            size = style.size * scale;
        }
        for (PangoAttribute* attribute : AttributesOf(span, size, scale)) {
            // Spans and Pango both count in bytes of UTF-8, so the places are passed on unchanged.
            // The list takes over the attribute on insertion, and the caller of this function has
            // to release the list.
            attribute->start_index = static_cast<guint>(span.start);
            attribute->end_index = static_cast<guint>(span.end);
            pango_attr_list_insert(list, attribute);
        }
    }
    return list;
}

TextLayout::TextLayout(const RichText& text, const TextStyle& style, TextFit fit, float width, float height,
                       TextAlign align)
    : _style(style) {
    Fit(text, fit, width, height, align);
}

// Defined here because destroying the vector needs the whole Block, which the header only
// declares.
TextLayout::~TextLayout() = default;

// Builds all blocks anew at one scale, and Fit may call it twice, so nothing of an earlier pass
// may remain. The height matters for Shrink alone; the other fits let a text grow downwards.
void TextLayout::MakeBlocks(const RichText& text, TextFit fit, float width, float height, TextAlign align,
                            float scale) {
    static const std::map<TextAlign, PangoAlignment> alignments{{TextAlign::Left, PANGO_ALIGN_LEFT},
                                                                {TextAlign::Center, PANGO_ALIGN_CENTER},
                                                                {TextAlign::Right, PANGO_ALIGN_RIGHT}};
    _blocks.clear();
    _scale = scale;
    float top = 0;
    for (const RichText::Block& source : text.blocks) {
        Block& block = _blocks.emplace_back();
        PangoLayout* layout = pango_layout_new(Context());
        block.layout.reset(layout);
        block.top = top;
        std::ranges::copy_if(source.spans, std::back_inserter(block.links),
                             [](const TextSpan& span) { return span.kind == TextSpan::Kind::Link; });
        // The copy shares the family names with the cached description, and just its size is its
        // own. The layout makes a copy for itself, so this one can be freed at once.
        PangoFontDescription* font = pango_font_description_copy_static(Font(_style.font, _style.weight));
        pango_font_description_set_absolute_size(font, Units(_style.size * scale));
        pango_layout_set_font_description(layout, font);
        pango_font_description_free(font);
        pango_layout_set_text(layout, source.text.c_str(), static_cast<int>(source.text.size()));
        PangoAttrList* attributes = AttributesOf(source, _style, scale);
        pango_layout_set_attributes(layout, attributes);
        pango_attr_list_unref(attributes);
        pango_layout_set_alignment(layout, alignments.at(source.align.value_or(align)));
        // An indent given as a share needs the width: .02 of 500 pixels are 10, and without a
        // width it comes to nothing.
        pango_layout_set_indent(layout, Units(source.isIndentShare ? source.indent * width : source.indent));
        pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
        // Measured before a width is set, when nothing wraps yet; afterwards the true width of the
        // line would be lost.
        const float natural = block.size().x;
        // The one unit more keeps a text that fits exactly from wrapping because of rounding. A
        // free text that is too wide gets no width at all, as Pango would break it into lines.
        if (width > 0 && (fit != TextFit::Free || natural <= width)) pango_layout_set_width(layout, Units(width) + 1);
        if (width > 0 && fit == TextFit::Free && natural > width) {
            const TextAlign side = source.align.value_or(align);
            // Pango can't align a line without a width, so the block itself is moved. A centred
            // text of 400 pixels in a room of 300 starts at -50 and sticks out equally on both
            // sides.
            block.left = (width - natural) * (side == TextAlign::Left ? 0.f : side == TextAlign::Center ? .5f : 1.f);
        }
        if (fit == TextFit::Ellipsis) pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
        // Blocks further down get what the ones above have left. The height is kept at 1 or more
        // because Pango reads a negative one as a number of lines; a first line is shown even if
        // it is higher.
        if (fit == TextFit::Shrink && height > 0) {
            pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
            pango_layout_set_height(layout, Units(std::max(1.f, height - top)));
        }
        top += block.size().y;
    }
    _size = Measure();
}

// Blocks are stacked without gaps, so the bottom of the last one is the height of all. The width
// is that of the widest, regardless of how far blocks were moved sideways.
Vector2 TextLayout::Measure() const {
    Vector2 size;
    for (const Block& block : _blocks) {
        const Vector2 room = block.size();
        size = {std::max(size.x, room.x), block.top + room.y};
    }
    return size;
}

// Halfway between the top of the first line's capitals and the last line's baseline. With capitals
// 36 high and baselines at 48 and 108 that is (48 - 36 + 108) / 2 = 60. The text must have at
// least one block.
float TextLayout::middle() const {
    const auto& [first, last] = std::pair(&_blocks.front(), &_blocks.back());
    PangoLayoutIter* line = pango_layout_get_iter(last->layout.get());
    // The step fails on the last line and leaves the iterator there, which is the line whose
    // baseline is wanted.
    while (pango_layout_iter_next_line(line)) {
    }
    const float lowest = last->top + Pixels(pango_layout_iter_get_baseline(line));
    pango_layout_iter_free(line);
    const float capitals = _style.size * _scale * (_style.font == TextFont::Display ? .66f : .72f);
    return (first->top + Pixels(pango_layout_get_baseline(first->layout.get())) - capitals + lowest) / 2;
}

bool TextLayout::isCut() const {
    return std::ranges::any_of(_blocks,
                               [](const Block& block) { return pango_layout_is_ellipsized(block.layout.get()); });
}

std::optional<std::string> TextLayout::LinkAt(Vector2 point) const {
    for (const Block& block : _blocks) {
        int index = 0, trailing = 0;
        // Pango finds the nearest letter even for a point outside the text and tells so by
        // returning false. Such points are skipped, or the empty room beside a link would count as
        // part of it.
        if (!pango_layout_xy_to_index(block.layout.get(), Units(point.x - block.left), Units(point.y - block.top),
                                      &index, &trailing))
            continue;
        const auto at = static_cast<std::size_t>(index);
        for (const TextSpan& link : block.links)
            if (at >= link.start && at < link.end) return link.name;
    }
    return {};
}

std::size_t TextLayout::IndexAt(Vector2 point) const {
    PangoLayout* layout = _blocks.front().layout.get();
    int index = 0, trailing = 0;
    // Here the result is ignored on purpose: a click beside the text puts the caret at the nearest
    // place. Only the first block is looked at, and its top is 0, so y needs no change.
    pango_layout_xy_to_index(layout, Units(point.x - _blocks.front().left), Units(point.y), &index, &trailing);
    const char* text = pango_layout_get_text(layout);
    // In the right half of a letter trailing is the number of characters to pass, and the caret
    // goes behind them. They are stepped over one by one because a character may take several
    // bytes: behind a two-byte one, the index grows by 2.
    const char* place = text + index;
    while (trailing-- > 0) place = g_utf8_next_char(place);
    return static_cast<std::size_t>(place - text);
}

Rectangle TextLayout::CaretAt(std::size_t index) const {
    PangoRectangle caret;
    pango_layout_get_cursor_pos(_blocks.front().layout.get(), static_cast<int>(index), &caret, nullptr);
    return {_blocks.front().left + Pixels(caret.x), Pixels(caret.y), 0, Pixels(caret.height)};
}

/// Draws on our own pixels.
class Sheet {
public:
    Sheet(Picture& picture, Vector2 origin, Vector2 density)
        : _surface(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.pixels.data()),
                                                       CAIRO_FORMAT_ARGB32, picture.width, picture.height,
                                                       picture.width * 4)),
          _cairo(cairo_create(_surface)) {
        // The scale comes first, so the origin is given in the text's pixels: with density 2 and
        // origin -3.5, the point 0 lands on pixel 7. The picture must outlive the sheet, which
        // draws straight into its memory.
        cairo_scale(_cairo, density.x, density.y);
        cairo_translate(_cairo, -origin.x, -origin.y);
    }
    ~Sheet() {
        cairo_destroy(_cairo);
        cairo_surface_destroy(_surface);
    }
    operator cairo_t*() const { return _cairo; }
    cairo_surface_t* surface() const {
        cairo_surface_flush(_surface);
        return _surface;
    }

private:
    // Declared before the context, since members are initialised in this order and the context is
    // made from the surface.
    cairo_surface_t* _surface;
    cairo_t* _cairo;
};

/// Cairo puts letters on whole pixels, which makes the gaps between them uneven. So they are drawn on narrower ones.
constexpr int FineSteps = 4;

// Averages four neighbours into one pixel. The pointer runs on from row to row, so the wide
// picture has to be exactly FineSteps times as wide as the narrow one.
static Picture Narrowed(const Picture& wide) {
    Picture narrow(wide.width / FineSteps, wide.height);
    const std::uint32_t* fine = wide.pixels.data();
    for (std::uint32_t& pixel : narrow.pixels) {
        // Two channels are summed at once, 16 bits apart, and a sum of at most 1022 can't reach
        // the next. The 2 in both halves rounds: 255, 255, 0 and 0 make 512, which gives 128. The
        // masks below remove what the division carries down from the upper channel.
        std::uint32_t even = 0x20002, odd = 0x20002;
        for (int i = 0; i < FineSteps; ++i, ++fine) {
            even += *fine & 0xFF00FF;
            odd += *fine >> 8 & 0xFF00FF;
        }
        pixel = (even / FineSteps & 0xFF00FF) | (odd / FineSteps & 0xFF00FF) << 8;
    }
    return narrow;
}

// Both pictures have the same size and colours multiplied by their alpha, so what is below is
// dimmed by the alpha above and the two are added.
static void PutOver(Picture& below, const Picture& above) {
    for (std::size_t i = 0; i < below.pixels.size(); ++i) {
        const std::uint32_t through = 255 - (above.pixels[i] >> 24), old = below.pixels[i];
        const auto faded = [through](std::uint32_t parts) {
            // Divides by 255 with rounding and without a division, two channels at a time: 200 *
            // 127 + 128 is 25528, a 256th of that is 99, and 25627 / 256 gives 100.
            parts = (parts & 0xFF00FF) * through + 0x800080;
            return (parts + (parts >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
        };
        below.pixels[i] = above.pixels[i] + (old ? faded(old) + (faded(old >> 8) << 8) : 0);
    }
}

TextLayout::Drawing TextLayout::EmptyDrawing(float density, int firstRow, int lastRow) const {
    constexpr float Far = 1e6;
    Vector2 from{Far, Far}, to{-Far, -Far};
    for (const Block& block : _blocks) {
        PangoRectangle ink;
        pango_layout_get_extents(block.layout.get(), &ink, nullptr);
        const Vector2 first{block.left + Pixels(ink.x), block.top + Pixels(ink.y)};
        from = {std::min(from.x, first.x), std::min(from.y, first.y)};
        to = {std::max(to.x, first.x + Pixels(ink.width)), std::max(to.y, first.y + Pixels(ink.height))};
    }
    // The ink doesn't include outline and shadow, so the picture gets room for both on all sides,
    // and one more pixel for soft edges.
    const float rim = _style.outline + std::max(std::abs(_style.shadow.x), std::abs(_style.shadow.y)) + 1 / density;
    // Whole pixels, so that the letters stay where they are when the picture is moved onto the screen's.
    constexpr float Widest = 4000;
    const Vector2 first{std::floor((from.x - rim) * density),
                        std::max(std::floor((from.y - rim) * density), static_cast<float>(firstRow))};
    const Vector2 last{std::min(std::ceil((to.x + rim) * density), first.x + Widest),
                       std::clamp(std::ceil((to.y + rim) * density), first.y + 1, static_cast<float>(lastRow))};
    // At least one row remains even if the wanted rows miss the ink above them. The origin goes
    // back to the text's pixels: an edge at -3.3 with density 2 is rounded from -6.6 to -7 and
    // returned as -3.5.
    return {Picture(static_cast<int>(last.x - first.x), static_cast<int>(last.y - first.y)), first * (1 / density)};
}

/// The letters' shape, put down many times round a circle, outlines pictures and emoji too.
static void DrawRim(Picture& picture, Picture letters, const TextStyle& style, float density) {
    const Sheet mask(letters, {}, {1, 1}), sheet(picture, {}, {1, 1});
    const auto put = [&](Color color, float x, float y) {
        cairo_set_source_rgba(sheet, color.r, color.g, color.b, color.a);
        // Only the alpha of the letters counts, not their colours. In styles y points upwards, so
        // a shadow of {0, -3} falls three pixels below the letters. Both pictures are in final
        // pixels already, hence the density.
        cairo_mask_surface(sheet, mask.surface(), x * density, -y * density);
    };
    // The shadow goes first, so that the outline covers it where they meet.
    if (style.shadowColor.a > 0) put(style.shadowColor, style.shadow.x, style.shadow.y);
    constexpr int Steps = 16;
    for (int step = 0; style.outline > 0 && step < Steps; ++step) {
        const float angle = 2 * std::numbers::pi_v<float> * step / Steps;
        put(style.outlineColor, style.outline * std::cos(angle), style.outline * std::sin(angle));
    }
}

TextLayout::Drawing TextLayout::Draw(float density, int firstRow, int lastRow) const {
    Drawing drawing = EmptyDrawing(density, firstRow, lastRow);
    const auto letters = [&](Color color) {
        // Only the width is multiplied, so letters may begin at quarters of a pixel across while
        // rows stay whole. The sheet's density is stretched the same way, and Narrowed undoes
        // both.
        Picture wide(drawing.picture.width * FineSteps, drawing.picture.height);
        const Sheet sheet(wide, drawing.origin, {density * FineSteps, density});
        // The colour for letters that have none from a tag or style within the text; colour
        // attributes win over it.
        cairo_set_source_rgba(sheet, color.r, color.g, color.b, 1);
        for (const Block& block : _blocks) {
            cairo_move_to(sheet, block.left, block.top);
            pango_cairo_show_layout(sheet, block.layout.get());
        }
        cairo_surface_flush(sheet.surface());
        return Narrowed(wide);
    };
    // The letters for the rim are drawn apart from the final ones, and black will do because they
    // serve as a mask. This has to happen before PutOver, which lays the coloured letters on top.
    if (_style.shadowColor.a > 0 || _style.outline > 0)
        DrawRim(drawing.picture, letters({0, 0, 0, 1}), _style, density);
    PutOver(drawing.picture, letters(_style.color));
    return drawing;
}

}  // namespace engine
