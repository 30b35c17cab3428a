#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/render/Picture.h"

namespace engine {

class PictureLoading;
struct TexturePlace;

/// A picture as the graphics processor sees it. It is decoded when it is first drawn, and its place there is free again
/// when the texture is gone.
class Texture {
public:
    Texture(std::string name, Picture picture);
    /// One that is read when somebody needs its pixels. A failure is logged with the name and leaves a chequered field.
    Texture(std::string name, int width, int height, PictureFile file);
    /// One that cameras draw into.
    static std::shared_ptr<Texture> Target(std::string name, int width, int height);
    /// From the bytes of a PNG or JPEG file; a large one is decoded later. Throws PictureError when they are damaged or
    /// something else, as far as that can be seen now.
    static std::shared_ptr<Texture> Decode(std::string name, std::string file);

    const std::string& name() const { return _name; }
    int width() const { return _width; }
    int height() const { return _height; }
    bool isTarget() const { return _isTarget; }

    /// Its pixels to one of the world; 0 when nobody knows.
    float density = 0;

    /// Whether it can be drawn now. It isn't worth waiting for one that is on its way.
    bool isThere() const;
    /// Whether its pixels need no wait at all.
    bool isDecoded() const;
    const Picture& picture() const;
    /// Begins to decode it beside the game, where that is worth it, so that nobody waits for it later.
    void Prepare() const;
    /// Shows other pixels from now on.
    void picture(Picture picture);

private:
    friend class Renderer;

    std::string _name;
    int _width, _height;
    bool _isTarget = false;

    mutable std::optional<Picture> _picture;
    /// None when the picture was made here.
    std::optional<PictureFile> _file;
    mutable std::shared_ptr<PictureLoading> _loading;
    mutable std::shared_ptr<TexturePlace> _place;
};

}  // namespace engine
