#pragma once

#include <memory>
#include <string_view>

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/ui/CanvasPart.h"

namespace engine {

class ViewScope;
struct TrackValue;

using SpritePtr = std::shared_ptr<const Sprite>;

// View files name pictures and materials: sprite="icons/menu", material="grey".
void ReadValue(std::string_view text, const ViewScope& scope, SpritePtr& value);
void AnimateValue(const TrackValue& track, SpritePtr& value);
void ReadValue(std::string_view text, const ViewScope& scope, std::shared_ptr<Material>& value);

/// Something to see.
class Graphic : public CanvasPart {
public:
    static const ComponentClass type;

    virtual Color color() const { return _color; }
    virtual void color(Color color) { _color = color; }
    float alpha() const { return _color.a; }
    void alpha(float alpha) { _color.a = alpha; }

    /// Whether the pointer touches it, or what is behind.
    bool receivesHits = true;

    /// Null draws it as it is.
    const std::shared_ptr<Material>& material() const { return _material; }
    void material(std::shared_ptr<Material> material) { _material = std::move(material); }

    bool Covers(Vector2 point) const override;

protected:
    Look look() const { return {_color, _material.get(), _isAdditive}; }

private:
    Color _color;
    std::shared_ptr<Material> _material;
    bool _isAdditive = false;
};

/// The size that a component would like its object to have.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual float PreferredWidth() const = 0;
    /// For the width that it has.
    virtual float PreferredHeight() const = 0;
};

}  // namespace engine
