/*
 * Finds the scale at which a text fits a width: it is laid out at full size, measured, and laid
 * out again smaller if it proves too wide.
 */
#include <algorithm>
#include <cmath>

#include "engine/text/TextLayout.h"

namespace engine {

/// Figures can't be parted: they get as small as they must.
static bool IsAmount(const RichText& text) {
    return text.blocks.size() == 1 && text.blocks.front().text.find_first_not_of("+-.,0123456789") == std::string::npos;
}

void TextLayout::Fit(const RichText& text, TextFit fit, float width, float height, TextAlign align) {
    const bool shrinks = fit == TextFit::Shrink || fit == TextFit::Line;
    if (!shrinks || width <= 0) {
        MakeBlocks(text, shrinks ? TextFit::Free : fit, width, height, align, 1);
        return;
    }
    MakeBlocks(text, TextFit::Free, width, 0, align, 1);
    if (_size.x <= width) return;
    const float smallest = fit == TextFit::Line || IsAmount(text) ? .4f : .8f;
    // Rounded down, so that the line doesn't outgrow its room: 300 of 410 pixels give .73. Where
    // .8 is the smallest, that text stays at .8 and wraps.
    const float scale = std::floor(width / _size.x * 100) / 100;
    MakeBlocks(text, scale >= smallest ? TextFit::Free : TextFit::Shrink, width, height, align,
               std::max(scale, smallest));
}

}  // namespace engine
