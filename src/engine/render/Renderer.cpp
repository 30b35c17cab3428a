#include "engine/render/Renderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <deque>
#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Shaders.h"
#include "engine/render/Shelves.h"
#include "engine/render/Texture.h"

namespace engine {

constexpr int PageSide = 2048;
/// Smaller copies of each page, so that pictures shrunk to an eighth stay smooth.
constexpr int PageLevels = 3;
/// Pictures repeat their rim so that neighbours never shine in, not even in the smallest copy.
constexpr int Rim = 1 << (PageLevels - 1);
/// Larger pictures get a texture of their own.
constexpr int LargestShared = 1000;
/// So many are the layers of one texture. Most screens need no more, and are drawn in a few steps.
constexpr int PagesTogether = 2;
/// When the pages are full, pictures not drawn for so many frames make room for others.
constexpr int Forgotten = 300;
/// Pixels of all pictures with a texture of their own, unless one frame shows more: four backgrounds, or three and a
/// board.
constexpr int LargeRoom = 13'500'000;
/// After so many frames undrawn they leave their texture to another of the same size.
constexpr int Unseen = 60;

static Renderer* running = nullptr;

/// For one large picture or target. The graphics processor takes long to make it, so it is used again.
struct LargeTexture {
    int width = 0, height = 0, levels = 0;
    unsigned id = 0;

    int pixels() const { return width * height; }
    bool isLike(const LargeTexture& other) const {
        return id && width == other.width && height == other.height && levels == other.levels;
    }
    void Delete() {
        glDeleteTextures(1, &id);
        id = 0;
    }
};

/// Where a texture stands on the graphics processor, as long as its renderer lives.
struct TexturePlace {
    const unsigned* texture = nullptr;
    Vector2 origin, scale{1, 1};
    /// The picture is kept half as wide and high for each.
    int halvings = 0;
    int lastFrame = 0;
    std::weak_ptr<Renderer::Pages> pages;
    LargeTexture own;
    /// For shared ones.
    int page = 0;
    Shelves::Spot spot{};
    int width = 0;

    float layer() const { return static_cast<float>(page % PagesTogether); }
    bool isLarge() const { return own.width > 0; }
    bool isTaken() const { return texture && !pages.expired() && *texture; }
    void Leave();
    ~TexturePlace() { Leave(); }
};

static unsigned MakeTexture(int width, int height, int layers, int levels) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, width, height, layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

/// Our pixels have blue first, those of the graphics processor red.
static std::uint32_t RedFirst(std::uint32_t pixel) {
    return (pixel & 0xFF00FF00) | (pixel & 255) << 16 | (pixel >> 16 & 255);
}

static Picture RedFirst(Picture picture) {
    for (std::uint32_t& pixel : picture.pixels) pixel = RedFirst(pixel);
    return picture;
}

/// The length of a picture's side on a page.
static int Framed(int length) { return (length + 3 * Rim - 1) / Rim * Rim; }

struct Renderer::Pages {
    /// Places point to them.
    std::deque<unsigned> textures;
    std::vector<Shelves> shelves;
    std::vector<std::weak_ptr<TexturePlace>> places;
    /// This picture may show them still.
    std::vector<std::shared_ptr<TexturePlace>> replaced;
    /// The last large one that its picture has left.
    LargeTexture spare;
    int frame = 0;

    ~Pages() {
        for (const unsigned texture : textures) glDeleteTextures(1, &texture);
        spare.Delete();
    }

    void Add() {
        textures.push_back(MakeTexture(PageSide, PageSide, PagesTogether, PageLevels));
        shelves.resize(shelves.size() + PagesTogether, Shelves(PageSide));
    }

    bool Take(TexturePlace& place, int width, int height) {
        for (std::size_t page = 0; page < shelves.size(); ++page) {
            if (const auto spot = shelves[page].Take(width, height)) {
                place.texture = &textures[page / PagesTogether];
                place.page = static_cast<int>(page);
                place.spot = *spot;
                place.width = width;
                return true;
            }
        }
        return false;
    }

    void DropLeft() {
        std::erase_if(places, [](const auto& held) { return held.expired() || !held.lock()->isTaken(); });
    }

    /// Those first that nobody has seen for longest.
    std::vector<std::shared_ptr<TexturePlace>> Oldest(bool areLarge) {
        DropLeft();
        std::vector<std::shared_ptr<TexturePlace>> found;
        for (const auto& held : places)
            if (const auto place = held.lock(); place->isLarge() == areLarge) found.push_back(place);
        std::ranges::sort(found, {}, [](const auto& place) { return place->lastFrame; });
        return found;
    }

    /// One of that size that nobody needs now. Null when there is none.
    LargeTexture* FindUnseen(const LargeTexture& wanted) {
        if (spare.isLike(wanted)) return &spare;
        for (const auto& place : Oldest(true))
            if (frame - place->lastFrame > Unseen && place->own.isLike(wanted)) return &place->own;
        return nullptr;
    }

    void TakeLarge(LargeTexture& wanted) {
        LargeTexture* unseen = FindUnseen(wanted);
        wanted.id = unseen ? std::exchange(unseen->id, 0) : MakeTexture(wanted.width, wanted.height, 1, wanted.levels);
    }

    int LargePixels() {
        int pixels = 0;
        for (const auto& place : Oldest(true)) pixels += place->own.pixels();
        return pixels;
    }

    void LeaveRoom(int pixels) {
        pixels += LargePixels();
        for (const auto& place : Oldest(true)) {
            if (pixels <= LargeRoom || place->lastFrame == frame) return;
            pixels -= place->own.pixels();
            place->own.Delete();
        }
    }

    /// Whether a picture needn't drive out another that may be seen.
    bool HasRoom(int width, int height) {
        if (std::max(width, height) > LargestShared) {
            const LargeTexture wanted{width, height, PageLevels};
            return FindUnseen(wanted) || LargePixels() + wanted.pixels() <= LargeRoom;
        }
        TexturePlace place;
        if (!Take(place, Framed(width), Framed(height))) return false;
        shelves[place.page].Free(place.spot, place.width);
        return true;
    }

    void TakeSmall(TexturePlace& place, int width, int height) {
        if (Take(place, width, height)) return;
        for (const auto& old : Oldest(false)) {
            if (frame - old->lastFrame <= Forgotten) break;
            old->Leave();
            if (Take(place, width, height)) return;
        }
        while (!Take(place, width, height)) Add();
    }
};

void TexturePlace::Leave() {
    if (const auto held = pages.lock()) {
        if (own.id) {
            held->spare.Delete();
            held->spare = own;
        } else if (!isLarge()) {
            held->shelves[page].Free(spot, width);
        }
    }
    pages.reset();
}

/// For a page.
static Picture WithRim(const Picture& picture, int width, int height) {
    Picture framed(width, height);
    for (int y = 0; y < height; ++y) {
        const int from = std::clamp(y - Rim, 0, picture.height - 1);
        std::uint32_t* row = &framed.at(0, y);
        const std::uint32_t* source = &picture.pixels[static_cast<std::size_t>(from) * picture.width];
        std::transform(source, source + picture.width, row + Rim, [](std::uint32_t pixel) { return RedFirst(pixel); });
        std::fill_n(row, Rim, row[Rim]);
        std::fill(row + Rim + picture.width, row + width, row[Rim + picture.width - 1]);
    }
    return framed;
}

/// Pictures stay sharp down to half their size; only below that are smaller copies used.
static float LevelFor(float shrink) { return std::log2(std::max(shrink, .1f)) - .5f; }

bool Renderer::IsPlaced(const Texture& texture) { return texture._place && texture._place->isTaken(); }

void Renderer::Prepare(const std::shared_ptr<Texture>& texture) {
    const bool isDrawing = running && running->_pages->frame > 0;
    if (!isDrawing || IsPlaced(*texture)) return;
    texture->Prepare();
    running->_expected.push_back(texture);
}

/// One a frame, since each takes its time. Those that find no room wait until others have left.
void Renderer::PlaceNextExpected() {
    std::erase_if(_expected, [](const auto& held) { return held.expired() || IsPlaced(*held.lock()); });
    const auto next = std::ranges::find_if(_expected, [](const auto& held) { return held.lock()->isDecoded(); });
    if (next == _expected.end()) return;
    const std::shared_ptr<Texture> texture = next->lock();
    _expected.erase(next);
    const int halvings = HalvingsOf(*texture);
    const auto kept = [&](int length) { return (length + (1 << halvings) - 1) >> halvings; };
    if (!_pages->HasRoom(kept(texture->width()), kept(texture->height()))) return _expected.push_back(texture);
    Place(*texture);
    // Small ones are many, and not all of them will be seen: they are the first to go.
    if (!texture->_place->isLarge()) texture->_place->lastFrame -= Forgotten + 1;
}

int Renderer::HalvingsOf(const Texture& texture) const {
    return texture.density > 0 ? std::max(0, static_cast<int>(std::lround(LevelFor(texture.density / density)))) : 0;
}

const TexturePlace& Renderer::Place(const Texture& texture) {
    const int halvings = HalvingsOf(texture);
    if (!IsPlaced(texture) || (texture._place->halvings != halvings && texture.isThere())) {
        const auto place = std::make_shared<TexturePlace>();
        place->halvings = halvings;
        if (texture.isTarget())
            PlaceTarget(texture.width(), texture.height(), *place);
        else if (const Picture& picture = texture.picture(); texture._file)
            PlacePicture(std::move(*texture._picture), *place);  // it can be read again
        else
            PlacePicture(picture, *place);
        place->pages = _pages;
        if (texture._place) _pages->replaced.push_back(texture._place);
        texture._place = place;
        // What a camera has drawn can't be drawn again: that place is never forgotten.
        if (!texture.isTarget()) _pages->places.push_back(place);
        if (texture._file) texture._picture.reset();
    }
    texture._place->lastFrame = _pages->frame;
    return *texture._place;
}

/// With its smaller copies, into the texture that is bound.
static void Upload(Picture picture, int x, int y, int layer) {
    const int width = picture.width, height = picture.height;
    for (int i = 0; i < PageLevels; ++i) {
        if (i > 0) picture = Halved(std::move(picture));
        // Half of an odd width is rounded down here, but up in the picture.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, picture.width);
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, i, x >> i, y >> i, layer, width >> i, height >> i, 1, GL_RGBA,
                        GL_UNSIGNED_BYTE, picture.pixels.data());
    }
}

void Renderer::PlaceTarget(int width, int height, TexturePlace& place) {
    place.own = {width, height, 1 + static_cast<int>(std::log2(std::max(width, height)))};
    _pages->TakeLarge(place.own);
    place.texture = &place.own.id;
    // Its first row is the lowest.
    place.origin = {0, 1};
    place.scale = {1, -1};
}

void Renderer::PlacePicture(Picture picture, TexturePlace& place) {
    const Vector2 whole(picture.width, picture.height);
    for (int i = 0; i < place.halvings; ++i) picture = Halved(std::move(picture));
    // Half of an odd width was rounded up.
    const float share = 1.f / static_cast<float>(1 << place.halvings);
    const Vector2 used(whole.x * share / picture.width, whole.y * share / picture.height);
    if (std::max(picture.width, picture.height) <= LargestShared) {
        PlaceInPages(picture, place);
    } else {
        place.own = {picture.width, picture.height, PageLevels};
        if (!_pages->FindUnseen(place.own)) _pages->LeaveRoom(place.own.pixels());
        _pages->TakeLarge(place.own);
        place.texture = &place.own.id;
        glBindTexture(GL_TEXTURE_2D_ARRAY, place.own.id);
        Upload(RedFirst(std::move(picture)), 0, 0, 0);
    }
    place.scale = place.scale * used;
}

void Renderer::PlaceInPages(const Picture& picture, TexturePlace& place) {
    Picture framed = WithRim(picture, Framed(picture.width), Framed(picture.height));
    _pages->TakeSmall(place, framed.width, framed.height);
    place.origin = Vector2(place.spot.x + Rim, place.spot.y + Rim) * (1.f / PageSide);
    place.scale = Vector2(picture.width, picture.height) * (1.f / PageSide);
    glBindTexture(GL_TEXTURE_2D_ARRAY, *place.texture);
    Upload(std::move(framed), place.spot.x, place.spot.y, static_cast<int>(place.layer()));
}

struct Renderer::Program {
    unsigned id;
    int size;

    int Find(const char* name) const { return glGetUniformLocation(id, name); }
    void Set(const char* name, Vector2 origin, Vector2 scale) const {
        glUniform4f(Find(name), origin.x, origin.y, scale.x, scale.y);
    }
};

const Renderer::Program& Renderer::Build(const std::string& shader) {
    const unsigned id = BuildShader(shader);
    return _programs[shader] = {id, glGetUniformLocation(id, "size")};
}

Renderer* Renderer::current() { return running; }

Renderer::Renderer() : _pages(std::make_shared<Pages>()) {
    running = this;
    _pages->Add();
    glGenFramebuffers(1, &_framebuffer);
    glGenVertexArrays(1, &_array);
    glGenBuffers(1, &_cornerBuffer);
    glGenBuffers(1, &_indexBuffer);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _cornerBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    const auto attribute = [](unsigned index, int size, unsigned type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Corner),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Corner, position));
    attribute(1, 4, GL_FLOAT, offsetof(Corner, texture));
    attribute(2, 2, GL_FLOAT, offsetof(Corner, local));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Corner, color));
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

Renderer::~Renderer() {
    if (running == this) running = nullptr;
    for (const auto& [name, program] : _programs) glDeleteProgram(program.id);
    glDeleteBuffers(1, &_cornerBuffer);
    glDeleteBuffers(1, &_indexBuffer);
    glDeleteVertexArrays(1, &_array);
    glDeleteFramebuffers(1, &_framebuffer);
}

void Renderer::Bind(const std::shared_ptr<Texture>& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target ? _framebuffer : 0);
    if (target) {
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, *Place(*target).texture, 0, 0);
    }
}

void Renderer::Begin(int width, int height, Color background, const std::shared_ptr<Texture>& target) {
    if (++_pages->frame % Forgotten == 0) _pages->DropLeft();
    _pages->replaced.clear();
    _width = width;
    _height = height;
    _background = background;
    _target = target;
    _corners.clear();
    _indices.clear();
    _batches.clear();
    if (!target) PlaceNextExpected();
}

static std::uint32_t Packed(Color color, bool isAdditive) {
    const float alpha = std::clamp(color.a, 0.f, 1.f);
    const auto byte = [](float share) { return static_cast<std::uint32_t>(std::clamp(share, 0.f, 1.f) * 255 + .5f); };
    return byte(color.r * alpha) | byte(color.g * alpha) << 8 | byte(color.b * alpha) << 16 |
           (isAdditive ? 0 : byte(alpha) << 24);
}

void Renderer::Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> corners, const Look& look) {
    if (corners.size() < 3 || (!IsPlaced(*texture) && !texture->isThere())) return;
    // Some pictures are shown larger than their size.
    if (std::lround(LevelFor(look.shrink)) < HalvingsOf(*texture)) texture->density = look.shrink * density;
    const TexturePlace& place = Place(*texture);
    const Batch* last = _batches.empty() ? nullptr : &_batches.back();
    if (!last || last->material != look.material ||
        (look.material ? last->place != &place : last->place->texture != place.texture)) {
        _batches.push_back({&place, look.material, static_cast<int>(_indices.size()), 0});
    }
    const std::uint32_t packed = Packed(look.color, look.isAdditive);
    const float level = LevelFor(look.shrink) - static_cast<float>(place.halvings);
    const auto first = static_cast<std::uint32_t>(_corners.size());
    for (const Vertex& corner : corners) {
        _corners.push_back(
            {corner.position, place.origin + corner.texture * place.scale, place.layer(), level, corner.local, packed});
    }
    for (std::uint32_t i = 2; i < corners.size(); ++i) {
        _indices.insert(_indices.end(), {first, first + i - 1, first + i});
    }
    _batches.back().count += 3 * (static_cast<int>(corners.size()) - 2);
}

void Renderer::Use(const Batch& batch) {
    const std::string shader = batch.material ? batch.material->name() : "";
    const auto found = _programs.find(shader);
    const Program& program = found == _programs.end() ? Build(shader) : found->second;
    glUseProgram(program.id);
    glUniform2f(program.size, static_cast<float>(_width), static_cast<float>(_height));
    glBindTexture(GL_TEXTURE_2D_ARRAY, *batch.place->texture);
    if (!batch.material) return;
    for (const auto& [name, value] : batch.material->_vectors) {
        glUniform4f(program.Find(name.c_str()), value.r, value.g, value.b, value.a);
    }
    for (const auto& [name, texture] : batch.material->_textures) {
        const TexturePlace& second = texture ? Place(*texture) : *batch.place;
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D_ARRAY, *second.texture);
        glActiveTexture(GL_TEXTURE0);
        glUniform1i(program.Find(name.c_str()), 1);
        program.Set("first", batch.place->origin, batch.place->scale);
        program.Set("second", second.origin, second.scale);
        glUniform2f(program.Find("layers"), batch.place->layer(), second.layer());
    }
}

void Renderer::End() {
    // Only now, since new pictures arrive faster while nothing is waiting to be drawn.
    Bind(_target);
    glViewport(0, 0, _width, _height);
    const float alpha = _background.a;
    glClearColor(_background.r * alpha, _background.g * alpha, _background.b * alpha, alpha);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _cornerBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_corners.size() * sizeof(Corner)), _corners.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(_indices.size() * sizeof(std::uint32_t)),
                 _indices.data(), GL_STREAM_DRAW);
    for (const Batch& batch : _batches) {
        Use(batch);
        glDrawElements(GL_TRIANGLES, batch.count, GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(static_cast<std::size_t>(batch.first) * sizeof(std::uint32_t)));
    }
    _drawCalls = static_cast<int>(_batches.size());
    if (_target) {
        glBindTexture(GL_TEXTURE_2D_ARRAY, *Place(*_target).texture);
        glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
    }
}

void Renderer::Copy(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to,
                    const Material* material) {
    if (material && material->name() == "blur") {
        // At a quarter of the size a blur looks the same and costs a sixteenth.
        const auto small = Texture::Target("blur", std::max(1, to->width() / 4), std::max(1, to->height() / 4));
        Fill(from, small, material);
        Fill(small, to, nullptr);
    } else {
        Fill(from, to, material);
    }
}

void Renderer::Fill(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to,
                    const Material* material) {
    const auto width = static_cast<float>(to->width()), height = static_cast<float>(to->height());
    const Vertex corners[] = {{{0, 0}, {0, 1}, {0, 0}},
                              {{width, 0}, {1, 1}, {1, 0}},
                              {{width, height}, {1, 0}, {1, 1}},
                              {{0, height}, {0, 0}, {0, 1}}};
    Begin(to->width(), to->height(), {0, 0, 0, 0}, to);
    Draw(from, corners, {.material = material});
    End();
}

Picture Renderer::Read(int width, int height, const std::shared_ptr<Texture>& target) {
    Bind(target);
    Picture picture(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (int y = 0; y < height / 2; ++y) {
        std::swap_ranges(&picture.at(0, y), &picture.at(0, y) + width, &picture.at(0, height - 1 - y));
    }
    return RedFirst(std::move(picture));
}

}  // namespace engine
