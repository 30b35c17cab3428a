#include "engine/render/Texture.h"

#include <future>
#include <utility>

#include "engine/Log.h"

namespace engine {

/// Smaller pictures are there at once.
constexpr int LargePicture = 100'000;

struct Texture::Coming {
    std::future<Picture> picture;
};

static Picture Chequered(int width, int height) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.at(x, y) = (x / 16 + y / 16) % 2 ? 0xFFAF3B2D : 0xFFF5E7C9;
    return picture;
}

static void LogDamaged(const std::string& name, const std::exception& error) {
    LogError("The picture '" + name + "' can't be shown: " + error.what());
}

Texture::Texture(std::string name, Picture picture)
    : _name(std::move(name)), _width(picture.width), _height(picture.height), _picture(std::move(picture)) {}

Texture::Texture(std::string name, int width, int height, Load load)
    : _name(std::move(name)), _width(width), _height(height), _load(std::move(load)) {}

std::shared_ptr<Texture> Texture::Target(std::string name, int width, int height) {
    auto target = std::make_shared<Texture>(std::move(name), width, height, [=] { return Picture(width, height); });
    target->_isTarget = true;
    return target;
}

std::shared_ptr<Texture> Texture::Decode(std::string name, std::span<const std::byte> file) {
    try {
        return std::make_shared<Texture>(name, DecodePicture(file));
    } catch (const PictureError& error) {
        LogDamaged(name, error);
        return std::make_shared<Texture>(name, Chequered(64, 64));
    }
}

void Texture::Prepare() const {
    if (_load && !_picture && !_coming && !_isTarget && _width * _height > LargePicture)
        _coming = std::make_shared<Coming>(std::async(std::launch::async, _load));
}

const Picture& Texture::picture() const {
    if (!_picture) {
        try {
            const auto coming = std::exchange(_coming, nullptr);
            _picture = coming ? coming->picture.get() : _load();
            if (_picture->width != _width || _picture->height != _height) throw PictureError("it has another size");
        } catch (const std::exception& error) {
            LogDamaged(_name, error);
            _picture = Chequered(_width, _height);
        }
    }
    return *_picture;
}

void Texture::picture(Picture picture) {
    _width = picture.width;
    _height = picture.height;
    _picture = std::move(picture);
    _place.reset();
}

}  // namespace engine
