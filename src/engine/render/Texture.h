#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/render/Picture.h"

namespace engine {

struct TexturePlace;

/// A picture as the graphics processor sees it. It is decoded when it is first drawn, and its place there is free again
/// when the texture is gone.
class Texture {
public:
    using Load = std::function<Picture()>;

    Texture(std::string name, Picture picture);
    /// One that is read when somebody needs its pixels. A failure is logged with the name and leaves a chequered field.
    Texture(std::string name, int width, int height, Load load);
    /// One that cameras draw into.
    static std::shared_ptr<Texture> Target(std::string name, int width, int height);
    /// From a PNG or JPEG file. A damaged one is logged by its name and gives a chequered field.
    static std::shared_ptr<Texture> Decode(std::string name, std::span<const std::byte> file);

    const std::string& name() const { return _name; }
    int width() const { return _width; }
    int height() const { return _height; }
    bool isTarget() const { return _isTarget; }

    /// Its pixels to one of the world; 0 when nobody knows.
    float density = 0;

    const Picture& picture() const;
    /// Begins to decode a large one in the background, so that nobody waits for it later.
    void Prepare() const;
    /// Shows other pixels from now on.
    void picture(Picture picture);

private:
    friend class Renderer;

    std::string _name;
    int _width, _height;
    bool _isTarget = false;
    struct Coming;

    mutable std::optional<Picture> _picture;
    mutable std::shared_ptr<Coming> _coming;
    Load _load;
    mutable std::shared_ptr<TexturePlace> _place;
};

}  // namespace engine
