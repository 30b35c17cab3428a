#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Graphic.h"

namespace game {

/// A medal that turns while an opponent is searched for, another portrait on each side, and stops at the one found.
class MatchingAnimationController final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void StartFinding();
    void StopFinding(engine::SpritePtr portrait);

private:
    engine::Routine Roll();

    std::vector<engine::SpritePtr> _rotationQueue;
    engine::SpritePtr _found;
    std::size_t _index = 0;
};

}  // namespace game
