#include "engine/scene/Fields.h"
#include "engine/ui/EventSystem.h"

namespace game {
namespace {

using engine::EventKind;

/// Passes events on to what is above: a button in a list lets the list be dragged.
class Rethrow : public engine::Component, public engine::EventReceiver {
public:
    void OnEvent(EventKind kind, const engine::EventData& data) final {
        engine::EventSystem::Send(object().parent(), kind, data);
    }
};

class RethrowDragEvents final : public Rethrow {
public:
    bool Receives(EventKind kind) const override {
        return kind == EventKind::InitializePotentialDrag || kind == EventKind::BeginDrag ||
               kind == EventKind::EndDrag || kind == EventKind::Drag;
    }
};

class RethrowScrollEvents final : public Rethrow {
public:
    bool Receives(EventKind kind) const override { return kind == EventKind::Scroll; }
};

const engine::ComponentClass classes[] = {engine::Describe<RethrowDragEvents>("RethrowDragEvents"),
                                          engine::Describe<RethrowScrollEvents>("RethrowScrollEvents")};

}  // namespace
}  // namespace game
