#pragma once

#include "engine/scene/Component.h"

namespace game {

class PopupEntity;

/// Shows the bubbles that stand below its object. One that is busy makes way for a copy, which tells the next message.
class BubbleManager final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(const PopupEntity& request);
};

}  // namespace game
