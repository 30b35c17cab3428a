#pragma once

#include "engine/scene/Component.h"
#include "ui/BubbleAlias.h"

namespace game {

class BubbleViewBase;
class PopupEntity;

/// Shows the bubbles that stand below its object. When one is busy, a copy beside it takes the next message.
class BubbleManager final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(const PopupEntity& request);

private:
    /// Null when there is none of the kind.
    BubbleViewBase* GetOrCreateBubble(BubbleAlias alias, const PopupEntity& request) const;
};

}  // namespace game
