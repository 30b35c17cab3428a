/*
 * Cuts a downloaded PNG atlas into named sprites. The table of frames travels inside the PNG as
 * numbered text chunks; FrameTable joins them into one JSON text, and Cut makes a sprite for each
 * entry. Any bad entry throws, so the caller gets the whole atlas or nothing.
 */
#include "resources/SpriteAtlas.h"

#include <boost/json.hpp>
#include <charconv>
#include <stdexcept>

#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "resources/Downloads.h"

namespace game {
namespace {

namespace json = boost::json;

constexpr std::size_t SignatureLength = 8, ChunkHeaderLength = 8, ChecksumLength = 4;

std::size_t NumberAt(std::string_view file, std::size_t place) {
    std::size_t number = 0;
    // Highest byte first, as PNG stores its numbers: bytes 0, 0, 1, 4 give 260.
    for (const char byte : file.substr(place, 4)) number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

/// The texts of a PNG file that belong to the table of frames, one after the other.
std::string FrameTable(std::string_view file) {
    // Sorted by number, so piece 10 follows piece 2 whatever their order in the file.
    std::map<int, std::string_view> pieces;
    for (std::size_t place = SignatureLength; place + ChunkHeaderLength <= file.size();) {
        const std::size_t length = NumberAt(file, place);
        const std::string_view content = file.substr(place + ChunkHeaderLength, length);
        const std::string_view keyword = content.substr(0, content.find('\0'));
        int number = 0;
        // A text chunk holds keyword, zero byte, text. A keyword as long as the content means the
        // zero byte is missing. "dat12" passes, while "dat" and "dat1x" don't.
        if (file.substr(place + 4, 4) == "tEXt" && keyword.starts_with("dat") && keyword.size() < content.size() &&
            std::from_chars(keyword.data() + 3, keyword.end(), number).ptr == keyword.end() && keyword.size() > 3)
            pieces[number] = content.substr(keyword.size() + 1);
        // A chunk with 20 bytes of content takes 8 + 20 + 4 = 32 bytes.
        place += ChunkHeaderLength + length + ChecksumLength;
    }
    std::string table;
    for (const auto& [number, piece] : pieces) table += piece;
    return table;
}

engine::SpritePtr Cut(const std::string& name, const engine::Sprite& whole, const json::object& frame) {
    const auto number = [&](const char* key) { return frame.at(key).to_number<float>(); };
    // A copy of the whole sprite, so all but the name and rectangle carries over.
    auto sprite = std::make_shared<engine::Sprite>(whole);
    sprite->name = name;
    engine::Rectangle& part = sprite->rectangle;
    // The table measures y from the top, the rectangle from the bottom: in an atlas 256 high, y 10
    // and height 20 give 226.
    part = {number("x"), whole.rectangle.height - number("y") - number("height"), number("width"), number("height")};
    if (part.x < 0 || part.y < 0 || part.width <= 0 || part.height <= 0 ||
        part.x + part.width > whole.rectangle.width || part.y + part.height > whole.rectangle.height)
        throw std::runtime_error("Picture '" + name + "' isn't within the atlas.");
    return sprite;
}

}  // namespace

std::map<std::string, engine::SpritePtr> LoadSpritesFromAtlas(const std::string& url, const std::string& file) {
    const engine::SpritePtr whole = ToSprite(url, file);
    std::map<std::string, engine::SpritePtr> sprites;
    const json::value frames = json::parse(FrameTable(file));
    for (const auto& [key, entry] : frames.as_object()) {
        // "./coin" becomes "coin"; if two keys end up equal, the later entry wins.
        const std::string name = key.starts_with("./") ? key.substr(2) : key;
        sprites[name] = Cut(name, *whole, entry.at("frame").as_object());
    }
    return sprites;
}

}  // namespace game
