#pragma once

#include "contexts/Contexts.h"
#include "contexts/Matching.h"
#include "ecs/Systems.h"

namespace game {

/// Does its work when the search for an opponent enters one state.
class MatchingStateSystem : public ecs::ReactiveSystem<MatchingEntity> {
protected:
    MatchingStateSystem(Contexts& contexts, MatchingState state)
        : ReactiveSystem(contexts.matching(), {MatchingMatcher::MatchingFlow()}), _contexts(contexts), _state(state) {}

    Contexts& _contexts;

private:
    virtual void OnState() = 0;

    bool Filter(MatchingEntity& entity) final {
        return entity.hasMatchingFlow() && entity.matchingFlow().CurrentState == _state;
    }
    void Execute(const Entities&) final { OnState(); }

    const MatchingState _state;
};

}  // namespace game
