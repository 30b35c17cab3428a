#pragma once

#include <optional>
#include <string>

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"

namespace engine {

enum class VerticalAlign { Top, Middle, Bottom };

/// Shows a text in one of the styles.
class Text : public Graphic, public LayoutSource {
public:
    static const ComponentClass type;

    Text();
    ~Text() override;

    const std::string& text() const { return _text; }
    void text(std::string text) { _text = std::move(text); }
    /// Logs an error when there is no style of that name. A colour or size of its own holds whatever the style.
    void style(const std::string& name);
    void style(TextStyle style) { _style = std::move(style); }
    TextStyle style() const;
    Color color() const override;
    void color(Color color) override;
    void fontSize(float size) { _size = size; }
    void outlineColor(Color color) { _style.outlineColor = color; }

    TextAlign align = TextAlign::Left;
    VerticalAlign verticalAlign = VerticalAlign::Middle;
    TextFit fit = TextFit::Shrink;
    /// It has the tags of RichText. Never for what people write, such as their names.
    bool isRich = false;
    /// For names, codes and what people write: drawn letter by letter. All other words are drawn as sentences.
    bool isVerbatim = false;

    /// On one line.
    float PreferredWidth() const override;
    float PreferredHeight() const override;
    /// There is no room for all of it.
    bool isCut() const;

    /// The id of the link at that point of the world.
    std::optional<std::string> LinkAt(Vector2 point);
    /// For typing, in bytes of a text without tags; the caret is in the object's own space.
    std::size_t IndexAt(Vector2 point);
    Rectangle CaretAt(std::size_t index);

    void Draw(Painter& painter) override;

private:
    struct Drawn;
    struct Natural {
        std::string text;
        TextStyle style;
        bool isRich;
        float width;
    };

    const TextLayout& layout() const;
    /// Of the layout's top left corner, in the object's own space.
    Vector2 Corner() const;
    RichText Parsed() const;

    std::string _text;
    TextStyle _style;
    std::optional<float> _size;
    std::optional<Color> _color;
    mutable std::unique_ptr<Drawn> _drawn;
    mutable std::optional<Natural> _natural;
};

}  // namespace engine
