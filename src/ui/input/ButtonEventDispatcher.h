#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/EventReceiver.h"
#include "ui/FeatureAlias.h"
#include "ui/MouseEventType.h"
#include "ui/UIElement.h"

namespace game {

/// Tells clicks as entities with MouseEvent, for the few controls that no view owns.
class ButtonEventDispatcher final : public engine::Component, public engine::EventReceiver {
public:
    static const engine::ComponentClass type;

    bool Receives(engine::EventKind kind) const override;
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

private:
    void Send(MouseEventType event);

    FeatureAlias _feature{};
    UIElement _element{};
    /// It also tells when the pointer comes and goes.
    bool _isHoverOutHandle = false;
};

}  // namespace game
