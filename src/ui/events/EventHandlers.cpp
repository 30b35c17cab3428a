/*
 * Lets the views below an object register listeners, and remembers the entities they add so that
 * these can be destroyed later. The record is a component on that object, added at the first
 * injection and used again after that.
 */
#include "ui/events/EventHandlers.h"

#include "contexts/Contexts.h"
#include "contexts/EventHandlers.h"
#include "engine/scene/Fields.h"
#include "ui/IEventInjectable.h"

namespace game {
namespace {

/// The listeners that were registered from an object.
class EventRegistrations final : public engine::Component {
public:
    static const engine::ComponentClass type;

    ~EventRegistrations() override { End(); }

    void End() {
        // The list is emptied before anything is destroyed, so a second End, such as the
        // destructor's, finds nothing to do. Entities that are already gone are skipped.
        for (const ecs::WeakEntity& entity : std::exchange(_entities, {}))
            if (entity.get()) entity.get()->Destroy();
    }

    void Inject(EventHandlersContext& eventHandlers) {
        // Views don't return what they add, so new entities are told by their creationIndex, which
        // relies on entities() running in order of creation. If the last was 41 and the views add
        // 42 and 43, those two are kept. In an empty context -1 lets index 0 count as new.
        int last = -1;
        for (const EventHandlersEntity& entity : eventHandlers.entities()) last = entity.creationIndex();
        for (IEventInjectable* view : object().GetComponentsInChildren<IEventInjectable>(true))
            view->Inject(eventHandlers);
        for (EventHandlersEntity& entity : eventHandlers.entities())
            if (entity.creationIndex() > last) _entities.emplace_back(entity);
    }

private:
    std::vector<ecs::WeakEntity> _entities;
};

const engine::ComponentClass EventRegistrations::type = engine::Describe<EventRegistrations>("EventRegistrations");

}  // namespace

void InjectEventHandlers(engine::SceneObject& object) {
    auto* registrations = object.GetComponent<EventRegistrations>();
    if (!registrations) registrations = &object.AddComponent<EventRegistrations>();
    registrations->Inject(Contexts::sharedInstance().eventHandlers());
}

void RemoveEventHandlers(engine::SceneObject& object) {
    if (auto* registrations = object.GetComponent<EventRegistrations>()) registrations->End();
}

}  // namespace game
