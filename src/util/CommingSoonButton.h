#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/EventReceiver.h"

namespace game {

/// Says of something to press that it isn't there yet.
class CommingSoonButton final : public engine::Component, public engine::EventReceiver {
public:
    static const engine::ComponentClass type;

    bool Receives(engine::EventKind kind) const override { return kind == engine::EventKind::PointerClick; }
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

private:
    double _prevTime = 0;
};

}  // namespace game
