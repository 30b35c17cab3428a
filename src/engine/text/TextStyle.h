#pragma once

#include <string>

#include "engine/Math.h"

namespace engine {

enum class TextFont { Text, Display };

/// How letters look. Sizes are pixels of the 1920 x 1080 screen.
struct TextStyle {
    TextFont font = TextFont::Text;
    /// 400 regular, 700 bold, 900 black.
    int weight = 400;
    float size = 28;
    Color color;
    float outline = 0;
    Color outlineColor{0, 0, 0, 1};
    Vector2 shadow{};
    Color shadowColor{0, 0, 0, 0};
    float letterSpacing = 0;
    /// Capitals stay where they are written, see AsSentence.
    bool isVerbatim = false;

    friend bool operator==(const TextStyle&, const TextStyle&) = default;

    /// Null when no style has that name. The table stands in the .cpp.
    static const TextStyle* Find(const std::string& name);
};

}  // namespace engine
