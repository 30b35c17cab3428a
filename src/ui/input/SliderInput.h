#pragma once

#include "engine/rx/Subscription.h"
#include "ui/input/InputBase.h"

namespace game {

/// For sliders: each new value is a Drag, with SliderInput on the same entity.
class SliderInput final : public InputBase {
public:
    static const engine::ComponentClass type;

    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { _valueChanges.End(); }

private:
    engine::EventData _pointerEventData;
    engine::Subscription _valueChanges;
};

}  // namespace game
