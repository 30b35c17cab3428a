/*
 * Links a reactive system to listeners kept as entities in another context. The base class
 * collects the sources that met the trigger, and each run hands them one by one to the listeners
 * in the group, through a dispatcher given by the caller.
 */
#pragma once

#include <functional>

#include "contexts/EventHandlers.h"
#include "ecs/Systems.h"

namespace game {

/// Passes entities that met a trigger on to the listeners that registered for them.
template <class TSourceEntity>
class AbstractListenerSystem : public ecs::ReactiveSystem<TSourceEntity> {
public:
    using Dispatcher = std::function<void(EventHandlersEntity& listener, TSourceEntity& source)>;

    AbstractListenerSystem(ecs::ContextOf<TSourceEntity>& sources, const ecs::TriggerOn<TSourceEntity>& trigger,
                           EventHandlersContext& eventHandlers, const ecs::MatcherOf<EventHandlersEntity>& listeners,
                           Dispatcher dispatcher)
        : ecs::ReactiveSystem<TSourceEntity>(sources, {trigger}),
          _handlers(eventHandlers.GetGroup(listeners)),
          _dispatcher(std::move(dispatcher)) {}

private:
    // The trigger is the whole test, so no source is dropped here.
    bool Filter(TSourceEntity&) override { return true; }

    // Two sources and three listeners make up to six calls. A dispatcher may destroy listeners,
    // hence the check before each call.
    void Execute(const typename AbstractListenerSystem::Entities& sources) override {
        for (TSourceEntity& source : sources)
            for (EventHandlersEntity& listener : _handlers.entities())
                if (listener.isAlive()) _dispatcher(listener, source);
    }

    ecs::GroupOf<EventHandlersEntity> _handlers;
    Dispatcher _dispatcher;
};

}  // namespace game
