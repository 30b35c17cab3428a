#pragma once

#include <optional>
#include <vector>

namespace engine {

/// Gives out rectangles of a square page and takes them back: shelves of one height each, cut into spans.
class Shelves {
public:
    struct Spot {
        int x, y;
    };

    explicit Shelves(int side) : _side(side) {}

    /// Nothing when the page is full.
    std::optional<Spot> Take(int width, int height);
    void Free(Spot spot, int width);

private:
    struct Span {
        int x, width;
    };
    struct Shelf {
        int y, height;
        std::vector<Span> free;
    };

    bool isEmpty(const Shelf& shelf) const { return shelf.free.size() == 1 && shelf.free[0].width == _side; }
    void JoinEmptyShelves();

    int _side, _top = 0;
    std::vector<Shelf> _shelves;
};

}  // namespace engine
