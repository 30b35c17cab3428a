/*
 * Draws the canvases into a texture with the current renderer, leaving out hidden layers, and
 * copies textures through a material. Without a renderer, neither touches a texture.
 */
#include "engine/ui/Camera.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

namespace engine {

const ComponentClass Camera::type = Describe<Camera>("Camera", {{"hides", &Camera::hiddenLayers}});

void Camera::Render(const std::shared_ptr<Texture>& target) {
    if (Renderer* renderer = Renderer::current()) {
        renderer->Begin(target->width(), target->height(), {0, 0, 0, 1}, target);
        // Pairs the screen's whole world area with the size of the target, not of the display.
        Painter painter(*renderer, Screen::current().world(), target->width(), target->height());
        Canvas::DrawAll(painter, hiddenLayers);
        renderer->End();
    }
    // Comes after End, so listeners run when the drawing is finished.
    rendered.Next({});
}

void Camera::Copy(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to, const Material* material) {
    if (Renderer* renderer = Renderer::current()) renderer->Copy(from, to, material);
}

}  // namespace engine
