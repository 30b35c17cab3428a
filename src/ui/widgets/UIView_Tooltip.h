#pragma once

#include <string>

#include "engine/rx/Subscription.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Text;
}

namespace game {

/// A word on something that the player does. Code makes it of an inactive template with animator="appear":
///
///     _tooltip->Copy(&object()).GetComponent<UIView_Tooltip>()->Show(2, "You need more pickaxes");
class UIView_Tooltip final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// For so many seconds, or until it is told to go if that is 0. An empty text leaves the one it has.
    void Show(int disableAfter, const std::string& text);
    /// It is gone for good.
    void Disable();

private:
    engine::Ref<engine::Text> _info;
    engine::Subscription _end;
};

}  // namespace game
