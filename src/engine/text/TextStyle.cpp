/*
 * Holds the fixed table of text styles and finds them by name. Colours are written as hexadecimal
 * numbers and turned into shares from 0 to 1 before the table is built from them. Layouts look
 * styles up here for the style tags inside a text.
 */
#include "engine/text/TextStyle.h"

#include <map>

namespace engine {

static constexpr Color Of(int rgb, float alpha = 1) {
    return {(rgb >> 16 & 255) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, alpha};
}

constexpr Color Ink = Of(0x2B1810), Sepia = Of(0x6A4A34), Ivory = Of(0xFBF1DC), DimIvory = Of(0xCFC3A6),
                Gold = Of(0xFFD76F), Link = Of(0x8A5A12), Shade = Of(0x27160D, .55f);

/// "-dark" is dark text for vellum, "-light" is light text for leather and walnut.
static const std::map<std::string, TextStyle> Styles{
    {"ribbon", {TextFont::Display, 700, 64, Ivory, 0, {}, {0, -3}, Shade}},
    {"title", {TextFont::Display, 700, 52, Ivory, 0, {}, {0, -3}, Shade}},
    {"title-dark", {TextFont::Display, 700, 52, Ink}},
    {"card", {TextFont::Display, 700, 44, Ivory, 0, {}, {0, -3}, Shade}},
    {"amount-big", {TextFont::Text, 900, 88, Gold, 0, {}, {0, -3}, Shade}},
    {"amount", {TextFont::Text, 900, 44, Gold}},
    {"amount-dark", {TextFont::Text, 900, 44, Ink}},
    {"button", {TextFont::Text, 900, 36, Ivory}},
    {"button-dark", {TextFont::Text, 900, 36, Ink}},
    {"name-dark", {TextFont::Text, 900, 32, Ink}},
    {"name-light", {TextFont::Text, 900, 32, Ivory}},
    {"body-dark", {TextFont::Text, 400, 28, Ink}},
    {"body-light", {TextFont::Text, 400, 28, Ivory}},
    {"detail-dark", {TextFont::Text, 700, 24, Sepia}},
    {"detail-light", {TextFont::Text, 700, 24, DimIvory}},
    {"label-dark", {TextFont::Text, 700, 26, Ink}},
    {"label-light", {TextFont::Text, 700, 26, Ivory}},
    {"badge", {TextFont::Text, 900, 24, Ivory}},
    {"on-picture", {TextFont::Text, 900, 36, Ivory, 3, Of(0x27160D)}},
    {"on-picture-dark", {TextFont::Text, 900, 36, Ink, 3, Of(0xF5E7C9)}},
    {"Roboto_Black_UI_Bold_Golden_In_Text", {TextFont::Text, 700, 28, Link}},
};

// The pointer leads into a table that doesn't change, so it may be kept and must not be freed.
// Names have to match exactly, capitals included, and others give null.
const TextStyle* TextStyle::Find(const std::string& name) {
    const auto found = Styles.find(name);
    return found == Styles.end() ? nullptr : &found->second;
}

}  // namespace engine
