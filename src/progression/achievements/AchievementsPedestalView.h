#pragma once

#include <functional>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "progression/UserVIType.h"

namespace game {

/// A lantern for each kind of thing that a board gives; it burns once that is won.
class AchievementsPedestalView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    struct Lantern {
        UserVIType kind;
        bool isLit;
    };

    /// Of several for a kind the first counts.
    void Show(const std::vector<Lantern>& lanterns);
    /// Null for other things.
    engine::SceneObject* Find(UserVIType kind) const;

private:
    engine::Ref<engine::SceneObject> _dice, _cup, _mascot;
};

}  // namespace game
