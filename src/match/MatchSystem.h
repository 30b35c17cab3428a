#pragma once

#include "app/TimerCompletedSystem.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ecs/Systems.h"
#include "util/Logger.h"

namespace game {

/// What the systems of a match have in common. Unless a system chooses, every entity concerns it.
template <class TEntity>
class MatchSystem : public ecs::ReactiveSystem<TEntity> {
protected:
    MatchSystem(Contexts& contexts, ecs::ContextOf<TEntity>& context,
                std::initializer_list<ecs::TriggerOn<TEntity>> triggers)
        : ecs::ReactiveSystem<TEntity>(context, triggers), _contexts(contexts), _gameplay(contexts.gameplay()) {}

    MatchSystem(Contexts& contexts, std::initializer_list<ecs::TriggerOn<TEntity>> triggers) requires
        std::is_same_v<TEntity, GameplayEntity> : MatchSystem(contexts, contexts.gameplay(), triggers) {}

    bool Filter(TEntity&) override { return true; }

    /// Under the name of the system.
    Logger Log() const { return Logger(typeid(*this)); }

    Contexts& _contexts;
    GameplayContext& _gameplay;
};

class MatchTimerSystem : public TimerCompletedSystem {
protected:
    MatchTimerSystem(Contexts& contexts, TimerName timer)
        : TimerCompletedSystem(contexts, timer), _gameplay(contexts.gameplay()) {}

    Logger Log() const { return Logger(typeid(*this)); }

    GameplayContext& _gameplay;
};

}  // namespace game
