/*
 * Keeps a texture's pixels, or the file from which they come when they are needed. Prepare starts
 * a loading, isThere and isDecoded start one too before they ask about it, and picture() takes its
 * result or reads the file on the spot. What picture() gets is kept, and a failure is replaced by
 * a chequered field of the expected size, so it isn't tried again.
 */
#include "engine/render/Texture.h"

#include <utility>

#include "engine/Log.h"
#include "engine/render/PictureLoading.h"
#include "engine/render/PictureSize.h"

namespace engine {

static Picture Chequered(int width, int height) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.at(x, y) = (x / 16 + y / 16) % 2 ? 0xFFAF3B2D : 0xFFF5E7C9;
    return picture;
}

Texture::Texture(std::string name, Picture picture)
    : _name(std::move(name)), _width(picture.width), _height(picture.height), _picture(std::move(picture)) {}

Texture::Texture(std::string name, int width, int height, PictureFile file)
    : _name(std::move(name)), _width(width), _height(height), _file(std::move(file)) {}

std::shared_ptr<Texture> Texture::Decode(std::string name, std::string file) {
    // The size must be read before the next line moves the bytes away.
    const auto [width, height] = SizeOf(file);
    PictureFile picture{"", std::move(file)};
    // A small picture is decoded here, so its damage throws to the caller; that of a large one
    // shows up only in picture().
    if (width * height <= PictureLoading::WorthwhileSize)
        return std::make_shared<Texture>(std::move(name), picture.Read());
    return std::make_shared<Texture>(std::move(name), width, height, std::move(picture));
}

std::shared_ptr<Texture> Texture::Target(std::string name, int width, int height) {
    // The empty picture counts as pixels, so nothing tries to load a target.
    auto target = std::make_shared<Texture>(std::move(name), Picture());
    target->_width = width;
    target->_height = height;
    target->_isTarget = true;
    return target;
}

void Texture::Prepare() const {
    // Repeated calls are harmless: a loading under way or pixels already kept stop a second start.
    if (_file && !_picture && !_loading && _width * _height > PictureLoading::WorthwhileSize)
        _loading = std::make_shared<PictureLoading>(*_file);
}

bool Texture::isThere() const {
    Prepare();
    // Without a loading, the pixels are kept or picture() reads them at once.
    return !_loading || _loading->isReady();
}

bool Texture::isDecoded() const {
    Prepare();
    return !_loading || _loading->isDone();
}

const Picture& Texture::picture() const {
    if (!_picture) {
        try {
            // The loading is let go before Take can throw, and it ends with this block.
            const auto loading = std::exchange(_loading, nullptr);
            _picture = loading ? loading->Take() : _file->Read();
            if (_picture->width != _width || _picture->height != _height) throw PictureError("it has another size");
        } catch (const std::exception& error) {
            LogError("The picture '" + _name + "' can't be shown: " + error.what());
            _picture = Chequered(_width, _height);
        }
    }
    return *_picture;
}

void Texture::picture(Picture picture) {
    _width = picture.width;
    _height = picture.height;
    _picture = std::move(picture);
    // The old place belongs to the old pixels and perhaps to another size.
    _place.reset();
}

}  // namespace engine
