/*
 * Packs rectangles into a square page by stacking shelves from 0 up to _top, without gaps and in
 * order of y. Each shelf keeps its free spans in order of x. Take prefers the lowest shelf that
 * fits and opens a new one at _top otherwise; Free needs the spot and width of an earlier Take,
 * merges the span with its neighbours and joins shelves that became empty.
 */
#include "engine/render/Shelves.h"

#include <algorithm>

namespace engine {

std::optional<Shelves::Spot> Shelves::Take(int width, int height) {
    if (width > _side || height > _side) return {};
    const bool isRoomAbove = _top + height <= _side;
    Shelf* best = nullptr;
    for (Shelf& shelf : _shelves) {
        // A low picture on a high shelf wastes room, unless nothing stands there yet or there is no other place.
        const bool isWaste = shelf.height > height + height / 4 + 8 && !isEmpty(shelf) && isRoomAbove;
        // For a height of 40, a shelf in use may be up to 58 high (40 + 10 + 8) while there is
        // room above.
        if (shelf.height < height || isWaste) continue;
        if (best && best->height <= shelf.height) continue;
        if (std::ranges::any_of(shelf.free, [&](Span span) { return span.width >= width; })) best = &shelf;
    }
    // An empty shelf is split to fit: for a height of 30, one of 100 becomes 30 and, above it, 70.
    if (best && isEmpty(*best) && best->height > height) {
        const Shelf rest{best->y + height, best->height - height, best->free};
        best->height = height;
        // Inserting may move the shelves in memory, so the place is remembered as an index.
        const auto at = best - _shelves.data();
        _shelves.insert(_shelves.begin() + at + 1, rest);
        best = &_shelves[at];
    }
    if (!best) {
        if (!isRoomAbove) return {};
        best = &_shelves.emplace_back(Shelf{_top, height, {{0, _side}}});
        _top += height;
    }
    const auto span = std::ranges::find_if(best->free, [&](Span free) { return free.width >= width; });
    const Spot spot{span->x, best->y};
    span->x += width;
    span->width -= width;
    if (span->width == 0) best->free.erase(span);
    return spot;
}

void Shelves::Free(Spot spot, int width) {
    Shelf& shelf = *std::ranges::find(_shelves, spot.y, &Shelf::y);
    const auto next = std::ranges::find_if(shelf.free, [&](Span span) { return span.x > spot.x; });
    const auto freed = shelf.free.insert(next, Span{spot.x, width});
    // The later neighbour goes first, because erasing it leaves the iterator to the freed span
    // valid.
    if (const auto after = freed + 1; after != shelf.free.end() && freed->x + freed->width == after->x) {
        freed->width += after->width;
        shelf.free.erase(after);
    }
    if (freed != shelf.free.begin()) {
        const auto before = freed - 1;
        if (before->x + before->width == freed->x) {
            before->width += freed->width;
            shelf.free.erase(freed);
        }
    }
    if (isEmpty(shelf)) JoinEmptyShelves();
}

void Shelves::JoinEmptyShelves() {
    for (std::size_t i = 1; i < _shelves.size();) {
        if (isEmpty(_shelves[i]) && isEmpty(_shelves[i - 1])) {
            _shelves[i - 1].height += _shelves[i].height;
            // The index stays, so that the grown shelf is compared with the next one too.
            _shelves.erase(_shelves.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
    // One check is enough, since no two empty shelves are neighbours any more.
    if (!_shelves.empty() && isEmpty(_shelves.back())) {
        _top = _shelves.back().y;
        _shelves.pop_back();
    }
}

}  // namespace engine
