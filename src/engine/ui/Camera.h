#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/rx/Observable.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Texture;

/// Draws what is on the screen into a texture, once, when asked. Without a display it only says that it has.
class Camera : public Component {
public:
    static const ComponentClass type;

    /// Objects of these layers are left out.
    std::vector<std::string> hiddenLayers;

    void Render(const std::shared_ptr<Texture>& target);
    Subject<Unit> rendered;

    /// Fills one texture with another, through a material such as the blur.
    static void Copy(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to,
                     const Material* material);
};

}  // namespace engine
