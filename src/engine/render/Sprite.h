#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Math.h"

namespace engine {

struct PictureFile;
class Texture;

/// Distances from the sides of a rectangle.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;

    friend constexpr bool operator==(const Insets&, const Insets&) = default;
};

/// A part of a texture that images show. It keeps its texture alive.
struct Sprite {
    std::string name;
    std::shared_ptr<Texture> texture;
    /// In the texture's pixels, from its bottom left corner. A negative width or height mirrors.
    Rectangle rectangle;
    Vector2 pivot{.5f, .5f};
    /// Corners that keep their size when an image is stretched, in pixels of the screen.
    Insets slices;
    /// The room that shadow and glow take round the thing shown.
    Insets outset;
    /// What lies between the corners is repeated, not stretched.
    bool isTiled = false;
    /// Pixels of the texture to one of the 1920 x 1080 screen.
    float density = 1;

    /// On the screen, without the outset.
    Vector2 size() const;

    /// Begins to decode its picture if it is large, so that the frame that first shows it needn't.
    void Prepare() const;

    /// The whole texture.
    static std::shared_ptr<const Sprite> Of(std::shared_ptr<Texture> texture);
    /// White all over.
    static const Sprite& Plain();
    /// A packed picture by its path in assets/art, such as "icons/menu". Null when there is none.
    static std::shared_ptr<const Sprite> Find(const std::string& name);
    /// Reads the list of a folder of packed pictures; later lists win.
    static void AddFolder(const std::string& folder);
    /// The picture that a line of such a list describes, read when it is first drawn. Null when the line is damaged.
    static std::shared_ptr<const Sprite> Listed(const std::string& line,
                                                const std::function<PictureFile(const std::string& name)>& fileOf);
};

}  // namespace engine
