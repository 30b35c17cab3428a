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

/// In the middle, one beside it, two beside it; farther ones follow at the last distance.
constexpr Place places[] = {{0, 1, 0}, {406, .84f, 22}, {756, .7f, 38}, {1081, .7f, 38}, {1406, .7f, 38}};

}  // namespace

void CarouselDepth::OnLateFrame() {
    const float middle = object().transform().worldRectangle().center().x;
    for (engine::SceneObject* item : _row->children()) {
        if (!item->activeSelf()) continue;
        const float way = item->transform().worldRectangle().center().x - middle;
        const float steps = std::min(std::abs(way) / _spacing, static_cast<float>(std::size(places) - 1) - .001f);
        const Place &near = places[static_cast<int>(steps)], &far = places[static_cast<int>(steps) + 1];
        const float share = steps - std::floor(steps);
        const auto between = [share](float from, float to) { return from + (to - from) * share; };

        engine::Transform& card = item->Child(0)->transform();
        const float scale = between(near.scale, far.scale);
        card.localScale({scale, scale, 1});
        card.anchoredPosition(
            {std::copysign(between(near.distance, far.distance), way) - way, between(near.height, far.height)});
        auto& play = *card.object().Find("Play")->GetComponent<engine::CanvasGroup>();
        play.alpha = std::clamp(1 - 3 * steps, 0.f, 1.f);
        play.receivesHits = play.alpha > 0;
    }
}

}  // namespace game
