#pragma once

#include "engine/scene/Component.h"
#include "ui/BubbleAlias.h"
#include "ui/IAbstractShowBubbleListener.h"
#include "ui/IEventInjectable.h"

namespace game {

class BubbleViewBase;

/// Shows the bubbles that stand below its object. When one is busy, a copy beside it takes the next message.
class BubbleManager final : public engine::Component, public IEventInjectable, public IAbstractShowBubbleListener {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;
    void Updated(const ShowBubbleComponent& bubble, PopupEntity& popup) override;

private:
    /// Null when there is none of the kind.
    BubbleViewBase* GetOrCreateBubble(BubbleAlias alias, const PopupEntity& request) const;
};

}  // namespace game
