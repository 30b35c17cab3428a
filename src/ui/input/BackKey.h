#pragma once

#include "engine/scene/Component.h"

namespace game {

/// The back key presses the button that it stands on.
class BackKey final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// As if the player had tapped it, and only where a finger could.
    void Press();
};

}  // namespace game
