/*
 * Registers the fields that graphics share, turns names in view files into pictures and materials,
 * and decides whether a point touches a graphic.
 */
#include "engine/ui/Graphic.h"

#include "engine/scene/Fields.h"

namespace engine {

const ComponentClass Graphic::type = Describe<Graphic>("Graphic", {{"color", &Graphic::color},
                                                                   {"alpha", &Graphic::alpha},
                                                                   {"hits", &Graphic::receivesHits},
                                                                   {"material", &Graphic::_material},
                                                                   {"additive", &Graphic::_isAdditive}});

void ReadValue(std::string_view text, const ViewScope& scope, SpritePtr& value) {
    value = Sprite::Find(std::string(text));
    if (!value) scope.Fail("there is no picture '" + std::string(text) + "'");
}

// There is no scope to complain to here, so an unknown name leaves null instead of failing.
void AnimateValue(const TrackValue& track, SpritePtr& value) { value = Sprite::Find(track.text); }

void ReadValue(std::string_view text, const ViewScope& scope, std::shared_ptr<Material>& value) {
    value = Material::Find(std::string(text));
    if (!value) scope.Fail("there is no material '" + std::string(text) + "'");
}

// The point is brought into the object's own space, so a turned or scaled graphic is tested
// against its plain rectangle.
bool Graphic::Covers(Vector2 point) const {
    return receivesHits && transform().rectangle().Contains(transform().worldToLocal().Point(point).xy());
}

}  // namespace engine
