#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace game {

class UrlImage;

/// Shows how far a quest has come: the rod grows from the old value to the new one.
class QuestProgressStrip final : public engine::Component {
public:
    static const engine::ComponentClass type;

    struct Quest {
        std::string name, iconUrl;
        int from, to, goal;
    };

    void Show(const Quest& quest);

private:
    void Grow(float share);

    engine::Ref<engine::Text> _name, _progress;
    engine::Ref<UrlImage> _icon;
    /// As wide as the progress: 160 when the quest is done.
    engine::Ref<engine::Transform> _bar;
    engine::Ref<engine::SceneObject> _complete;
};

}  // namespace game
