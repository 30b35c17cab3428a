#include "engine/render/Material.h"

namespace engine {

std::shared_ptr<Material> Material::Find(const std::string& name) {
    const auto make = [](std::string name, std::map<std::string, Color> vectors, bool hasSecondTexture = false) {
        return std::pair(name, std::shared_ptr<Material>(new Material(name, std::move(vectors), hasSecondTexture)));
    };
    constexpr Color none{0, 0, 0, 0};
    static const std::map<std::string, std::shared_ptr<Material>> materials{
        // Without colour, for what is locked.
        make("grey", {}),
        // An outline that is wiped away clockwise from the top, by a share of the whole.
        make("outline", {{"_Cutoff", none}}),
        // One picture scrolls down into the next: the share that has passed, and a blur along the way.
        make("reel", {{"_yOffset", none}, {"_blur", none}}, true),
        // Adds to hue (a whole turn is 1), saturation, value and alpha; _Hue adds to the hue alone.
        make("hsv", {{"_HSVAAdjust", none}, {"_Hue", none}}),
        // Light from within: its strength, its reach in percent, its loss towards the rim.
        make("glow", {{"_GlowPower", none}, {"_GlowSpread", none}, {"_GlowFalloff", none}}),
        // For copies of a whole screen: the radius in its pixels.
        make("blur", {{"_blur", {12, 0, 0, 0}}}),
    };
    const auto found = materials.find(name);
    return found == materials.end() ? nullptr : found->second;
}

Color Material::vector(const std::string& property) const {
    const auto found = _vectors.find(property);
    return found == _vectors.end() ? Color{0, 0, 0, 0} : found->second;
}

void Material::vector(const std::string& property, Color value) {
    if (const auto found = _vectors.find(property); found != _vectors.end()) found->second = value;
}

void Material::texture(const std::string& property, std::shared_ptr<const Texture> texture) {
    if (const auto found = _textures.find(property); found != _textures.end()) found->second = std::move(texture);
}

}  // namespace engine
