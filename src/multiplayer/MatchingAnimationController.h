#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Graphic.h"

namespace engine {
class Image;
}

namespace game {

/// A reel of portraits that rolls while an opponent is searched for, and stops at the one that was found.
class MatchingAnimationController final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void StartFinding();
    void StopFinding(engine::SpritePtr portrait);

private:
    engine::Routine Roll();

    std::vector<engine::SpritePtr> _rotationQueue;
    engine::Ref<engine::Image> _image, _next;
    engine::SpritePtr _found;
    std::size_t _index = 0;
};

}  // namespace game
