#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/render/Picture.h"
#include "engine/text/RichText.h"
#include "engine/text/TextStyle.h"

namespace engine {

enum class TextFit {
    Shrink,    ///< down to 80 %, figures further, then wrapped, then cut with an ellipsis
    Line,      ///< as small as it must be, then cut
    Wrap,      ///< at full size, however high it gets
    Ellipsis,  ///< one line, cut where the room ends
    Free,      ///< one line, whatever the room
};

/// The folder with our fonts; the system's are never used.
void UseFonts(const std::string& folder);
/// Packed pictures by the names that <sprite> tags give them; other names are paths themselves.
void UseTextPictures(std::map<std::string, std::string> paths);

/// A text put into lines, in pixels of the 1920 x 1080 screen with y downwards from its top left corner.
class TextLayout {
public:
    /// No width means all the room in the world, no height likewise.
    TextLayout(const RichText& text, const TextStyle& style, TextFit fit = TextFit::Free, float width = 0,
               float height = 0, TextAlign align = TextAlign::Left);
    ~TextLayout();

    Vector2 size() const { return _size; }
    /// How far below its top the capitals and figures have their middle.
    float middle() const;
    bool isCut() const;

    /// The id of the link at that point, or nothing.
    std::optional<std::string> LinkAt(Vector2 point) const;

    /// For typing: between two characters, counted in bytes of the plain text.
    std::size_t IndexAt(Vector2 point) const;
    Rectangle CaretAt(std::size_t index) const;

    struct Drawing {
        Picture picture;
        /// Of the picture's top left corner.
        Vector2 origin;
    };
    /// With so many pixels to one of the screen. Of a long text only some rows, in pixels from its top.
    Drawing Draw(float density, int firstRow = -1000, int lastRow = 4000) const;

private:
    struct Block;

    void Fit(const RichText& text, TextFit fit, float width, float height, TextAlign align);
    void MakeBlocks(const RichText& text, TextFit fit, float width, float height, TextAlign align, float scale);
    Vector2 Measure() const;

    /// As large as the letters and their rim.
    Drawing EmptyDrawing(float density, int firstRow, int lastRow) const;

    TextStyle _style;
    std::vector<Block> _blocks;
    Vector2 _size;
    float _scale = 1;
};

}  // namespace engine
