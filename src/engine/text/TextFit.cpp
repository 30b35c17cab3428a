#include <algorithm>
#include <cmath>

#include "engine/text/TextLayout.h"

namespace engine {

void TextLayout::Fit(const RichText& text, TextFit fit, float width, float height, TextAlign align) {
    if (fit != TextFit::Shrink || width <= 0) {
        MakeBlocks(text, fit == TextFit::Shrink ? TextFit::Free : fit, width, height, align, 1);
        return;
    }
    MakeBlocks(text, TextFit::Free, width, 0, align, 1);
    if (_size.x <= width) return;
    constexpr float Smallest = .8f;
    const float scale = std::floor(width / _size.x * 100) / 100;
    MakeBlocks(text, scale >= Smallest ? TextFit::Free : TextFit::Shrink, width, height, align,
               std::max(scale, Smallest));
}

}  // namespace engine
