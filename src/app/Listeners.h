#pragma once

#include "contexts/Contexts.h"
#include "contexts/EventHandlers.h"
#include "ecs/Systems.h"
#include "ui/IAbstractListener.h"

namespace game {

/// Hands a component, each time it is set, to all who have registered for it:
///
///     TellListeners<MatchListenerComponent, MatchComponent>(listeners, "NotifyMatchListenersSystem", contexts,
///                                                           contexts.gameplay());
template <class TListener, class TComponent, class TSource>
void TellListeners(ecs::Feature& feature, std::string name, Contexts& contexts, ecs::ContextOf<TSource>& sources) {
    ecs::Context& handlers = contexts.eventHandlers();
    const ecs::GroupOf<EventHandlersEntity> listeners(handlers.GetGroup(handlers.IndexOf(TListener::type)));
    const ecs::MatcherOf<TSource> component(ecs::Matcher::Indices{sources.IndexOf(TComponent::type)});
    feature.On(std::move(name), sources, {component}, [listeners](const TSource& source) {
        const TComponent told = *source.template Find<TComponent>();
        for (const EventHandlersEntity& listener : listeners.entities())
            if (listener.isAlive()) listener.Find<TListener>()->Listener->Updated(told);
    });
}

}  // namespace game
