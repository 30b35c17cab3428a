#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/Math.h"

namespace engine {

class Texture;

/// A way to draw pictures other than as they are, with values to set. Images that share one change together; one of its
/// own is a copy.
class Material {
public:
    /// The shared one of that name; null when there is none. The names and their values stand in the .cpp.
    static std::shared_ptr<Material> Find(const std::string& name);

    const std::string& name() const { return _name; }

    bool Has(const std::string& property) const { return _vectors.contains(property) || _textures.contains(property); }
    float number(const std::string& property) const { return vector(property).r; }
    void number(const std::string& property, float value) { vector(property, {value, 0, 0, 0}); }
    /// Four numbers or a colour; nothing happens when the material has no such property.
    Color vector(const std::string& property) const;
    void vector(const std::string& property, Color value);
    void texture(const std::string& property, std::shared_ptr<const Texture> texture);

private:
    friend class Renderer;

    Material(std::string name, std::map<std::string, Color> vectors, bool hasSecondTexture)
        : _name(std::move(name)), _vectors(std::move(vectors)) {
        if (hasSecondTexture) _textures["_SecondTex"];
    }

    std::string _name;
    std::map<std::string, Color> _vectors;
    std::map<std::string, std::shared_ptr<const Texture>> _textures;
};

}  // namespace engine
