/*
 * Makes sprites and keeps the packed ones in a table by name. AddFolder hands each line of a
 * folder's list to Listed, which makes a sprite whose texture knows only its size and file, so no
 * pixels are read yet. Find looks in the same table and therefore knows only folders that were
 * added before.
 */
#include "engine/render/Sprite.h"

#include <cmath>
#include <fstream>
#include <sstream>
#include <unordered_map>

#include "engine/Log.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

// The table is made at the first call, so it is ready even for code that runs before main.
static std::unordered_map<std::string, std::shared_ptr<const Sprite>>& Packed() {
    static std::unordered_map<std::string, std::shared_ptr<const Sprite>> packed;
    return packed;
}

// A mirrored sprite has a negative width or height, hence the absolute values. A width of 200 at
// density 2 with an outset of 10 on both sides gives 80.
Vector2 Sprite::size() const {
    return {std::abs(rectangle.width) / density - outset.left - outset.right,
            std::abs(rectangle.height) / density - outset.top - outset.bottom};
}

void Sprite::Prepare() const { Renderer::Prepare(texture); }

std::shared_ptr<const Sprite> Sprite::Of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = texture->name();
    sprite->rectangle = {0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())};
    // Moved last, because the lines above still read the texture.
    sprite->texture = std::move(texture);
    return sprite;
}

// One sprite serves everybody and lives until the program ends, so the reference can be kept.
const Sprite& Sprite::Plain() {
    static const auto plain = Of(std::make_shared<Texture>("plain", Picture(4, 4, 0xFFFFFFFF)));
    return *plain;
}

std::shared_ptr<const Sprite> Sprite::Find(const std::string& name) {
    const auto found = Packed().find(name);
    return found == Packed().end() ? nullptr : found->second;
}

// The order is name, width, height, slices, density, outset and 0 or 1 for tiled. Words are split
// at white space, so a name can't contain any.
std::shared_ptr<const Sprite> Sprite::Listed(const std::string& line,
                                             const std::function<PictureFile(const std::string&)>& fileOf) {
    std::istringstream words(line);
    auto sprite = std::make_shared<Sprite>();
    float width = 0, height = 0;
    const auto read = [&](Insets& sides) { words >> sides.left >> sides.top >> sides.right >> sides.bottom; };
    words >> sprite->name >> width >> height;
    read(sprite->slices);
    words >> sprite->density;
    read(sprite->outset);
    words >> sprite->isTiled;
    // After one word fails to be read the later ones fail too, so a single check covers the line.
    if (!words || width <= 0 || height <= 0 || sprite->density <= 0) return nullptr;

    // The drawing's last pixel may be a part of one.
    const auto pixels = [&](float length) { return std::ceil(length * sprite->density - .01f); };
    // A width of 10.3 at density 2 gives 21 pixels, while a rounding error such as 20.001 still
    // gives 20. The result must match the file exactly, or Texture::picture shows the chequered
    // field instead.
    sprite->rectangle = {0, 0, pixels(width), pixels(height)};
    const auto texture = std::make_shared<Texture>(sprite->name, static_cast<int>(sprite->rectangle.width),
                                                   static_cast<int>(sprite->rectangle.height), fileOf(sprite->name));
    texture->density = sprite->density;
    sprite->texture = texture;
    return sprite;
}

void Sprite::AddFolder(const std::string& folder) {
    std::ifstream list(folder + "/index.tsv");
    // Without a list the loop below ends at once, and nothing is added.
    if (!list) LogError("There is no list of pictures in " + folder);
    const auto fileOf = [&](const std::string& name) { return PictureFile{folder + "/" + name + ".png"}; };
    for (std::string line; std::getline(list, line);) {
        if (const auto sprite = Listed(line, fileOf))
            Packed()[sprite->name] = sprite;
        else
            LogError("The list of pictures in " + folder + " has a damaged line: " + line);
    }
}

}  // namespace engine
