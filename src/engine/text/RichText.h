#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"

namespace engine {

enum class TextAlign { Left, Center, Right };

/// What a tag says about a part of the text, in bytes of the plain text.
struct TextSpan {
    enum class Kind { Bold, Italic, Underline, Color, Size, Rise, Style, Link, Sprite };

    Kind kind;
    std::size_t start = 0, end = 0;
    /// Of a style, link or picture.
    std::string name{};
    Color color{};
    float number = 0;
    /// The number is a share of the text's size.
    bool isShare = false;
};

/// Text with its tags taken out. A picture leaves the character U+FFFC. What isn't a known tag stays as it is.
///
///     <b> <i> <u> <color=red> <color=#FFCC00> <size=30> <size=90%> <voffset=0.6em> <align=center>
///     <style=name> <material=name> <link="id"> <sprite name=coin> <sprite=0> <line-indent=2%>
struct RichText {
    /// Lines with one alignment.
    struct Block {
        std::string text;
        std::vector<TextSpan> spans;
        std::optional<TextAlign> align;
        /// Of the first line, as a share of the width or in pixels.
        float indent = 0;
        bool isIndentShare = false;
    };
    std::vector<Block> blocks;

    static RichText Parse(std::string_view text);
    static RichText Plain(std::string text) { return {{{std::move(text), {}, {}, 0, false}}}; }
};

/// "#RGB", "#RRGGBB", "#RRGGBBAA" or one of the common names.
std::optional<Color> ParseColor(std::string_view text);

}  // namespace engine
