#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/render/Picture.h"

namespace engine {

class Material;
class Texture;
struct TexturePlace;

/// A corner of what is drawn.
struct Vertex {
    /// In pixels of the target, from its bottom left corner.
    Vector2 position;
    /// In the texture: (0, 0) is its top left corner, (1, 1) its bottom right one.
    Vector2 texture;
    /// In the picture that it belongs to: (0, 0) is the bottom left corner.
    Vector2 local;
};

struct Look {
    Color color{};
    /// Null draws the texture as it is.
    const Material* material = nullptr;
    /// Only lightens what is behind.
    bool isAdditive = false;
    /// Pixels of the texture to one of the target.
    float shrink = 1;
};

/// Puts textures on the screen in as few steps as possible: small ones share pages, and what follows each other on one
/// page is drawn together. Needs a window's graphics context, current in this thread.
class Renderer {
public:
    Renderer();
    ~Renderer();
    /// Null when nothing can be drawn.
    static Renderer* current();

    /// Pixels of the window to one of the world: pictures are kept no larger than it can show them.
    float density = 1;

    /// Has a picture ready that will soon be drawn, unless nothing ever is.
    static void Prepare(const std::shared_ptr<Texture>& texture);

    /// Starts a picture of that size in pixels, in the window or in a texture made for it.
    void Begin(int width, int height, Color background, const std::shared_ptr<Texture>& target = nullptr);
    /// A convex shape. Its texture must live until End; one that isn't there yet is left out.
    void Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> corners, const Look& look);
    void End();

    /// Fills a target with another, through a material.
    void Copy(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to, const Material* material);

    /// What was drawn last, in the window or a target.
    Picture Read(int width, int height, const std::shared_ptr<Texture>& target = nullptr);

    /// Of the last picture.
    int drawCalls() const { return _drawCalls; }

private:
    struct Corner {
        Vector2 position, texture;
        float layer, level;
        Vector2 local;
        std::uint32_t color;
    };
    struct Batch {
        const TexturePlace* place;
        const Material* material;
        int first, count;
    };
    friend struct TexturePlace;
    struct Program;
    struct Pages;

    static bool IsPlaced(const Texture& texture);
    const TexturePlace& Place(const Texture& texture);
    void PlaceNextExpected();
    void PlaceTarget(int width, int height, TexturePlace& place);
    void PlacePicture(Picture picture, TexturePlace& place);
    void PlaceInPages(const Picture& picture, TexturePlace& place);
    int HalvingsOf(const Texture& texture) const;
    void Bind(const std::shared_ptr<Texture>& target);
    void Use(const Batch& batch);
    const Program& Build(const std::string& shader);
    void Fill(const std::shared_ptr<Texture>& from, const std::shared_ptr<Texture>& to, const Material* material);

    std::shared_ptr<Pages> _pages;
    std::vector<std::weak_ptr<Texture>> _expected;
    std::map<std::string, Program> _programs;
    std::vector<Corner> _corners;
    std::vector<std::uint32_t> _indices;
    std::vector<Batch> _batches;
    std::shared_ptr<Texture> _target;
    Color _background;
    unsigned _framebuffer = 0, _array = 0, _cornerBuffer = 0, _indexBuffer = 0;
    int _width = 0, _height = 0, _drawCalls = 0;
};

}  // namespace engine
