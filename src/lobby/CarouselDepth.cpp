/*
 * Arranges a row of cards by their distance from the middle, late in each frame. OnLateFrame
 * measures where each active item stands, PlaceAfter turns that into a distance, size and height,
 * and the result goes to the item's first child. The item itself is never moved here, so the
 * measurement doesn't feed on its own result.
 */
#include "lobby/CarouselDepth.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"

namespace game {

const engine::ComponentClass CarouselDepth::type = engine::Describe<CarouselDepth>(
    "CarouselDepth", {{"row", &CarouselDepth::_row}, {"spacing", &CarouselDepth::_spacing}});

namespace {

struct Place {
    float distance, scale, height;
};

/// In the middle, one beside it, two beside it; those farther away follow as small as that.
constexpr Place places[] = {{0, 1, 0}, {406, .84f, 22}, {756, .7f, 38}};
// Equal to 756 - 406, so cards keep their pace beyond the second place.
constexpr float FartherDistance = 350;

// Takes steps of zero or more. Three steps give 756 + 350 = 1106; exactly two must also take the
// first branch, as there is no fourth place to blend with.
Place PlaceAfter(float steps) {
    const float last = static_cast<float>(std::size(places) - 1);
    if (steps >= last)
        return {places[2].distance + (steps - last) * FartherDistance, places[2].scale, places[2].height};
    const Place &near = places[static_cast<int>(steps)], &far = places[static_cast<int>(steps) + 1];
    const float share = steps - std::floor(steps);
    // Near their places they hardly change their size.
    const float size = share * share * (3 - 2 * share);
    // At 1.25 steps, share is .25 and size about .156: the distance is 406 + 87.5 = 493.5, the
    // scale about .818.
    return {std::lerp(near.distance, far.distance, share), std::lerp(near.scale, far.scale, size),
            std::lerp(near.height, far.height, size)};
}

}  // namespace

void CarouselDepth::OnLateFrame() {
    const float middle = object().transform().worldRectangle().center().x, scale = object().transform().worldScale().x;
    for (engine::SceneObject* item : _row->children()) {
        if (!item->activeSelf()) continue;
        const float way = (item->transform().worldRectangle().center().x - middle) / scale,
                    steps = std::abs(way) / _spacing;
        const Place place = PlaceAfter(steps);
        engine::SceneObject& card = *item->Child(0);
        card.transform().localScale({place.scale, place.scale, 1});
        // The card is set relative to its item, hence the subtraction of way. With room 0 and
        // spacing 406, an item 812 to the right gets 756 - 812 = -56; to the left it is mirrored.
        // Room takes full effect from one step on and none in the middle.
        card.transform().anchoredPosition(
            {std::copysign(place.distance + room * std::min(steps, 1.f), way) - way, place.height});
        if (engine::SceneObject* key = card.Find("Play")) {
            auto& play = *key->GetComponent<engine::CanvasGroup>();
            // At a tenth of a step alpha is .7, and from a third on it is 0, where the key also
            // stops taking hits.
            play.alpha = std::clamp(1 - 3 * steps, 0.f, 1.f);
            play.receivesHits = play.alpha > 0;
        }
    }
}

}  // namespace game
