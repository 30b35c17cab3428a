#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Painter.h"

namespace engine {

/// A component that takes part in drawing its canvas and in finding what the pointer touches.
class CanvasPart : public Component {
public:
    /// Changes how its object and all below it are drawn and touched.
    virtual void Surround(Surroundings&) const {}
    /// The same for what is below it only.
    virtual void SurroundChildren(Surroundings&) const {}
    virtual void Draw(Painter&) {}
    /// After all that is below it.
    virtual void DrawAbove(Painter&) {}
    /// Whether a pointer at that point of the world touches it.
    virtual bool Covers(Vector2 /*point*/) const { return false; }
};

}  // namespace engine
