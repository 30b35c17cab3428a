#pragma once

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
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

/// Reacts to a popup that has opened (Input) or closed (Cleanup).
template <class TEntity>
class PopupNoticeSystem : public ecs::ReactiveSystem<TEntity> {
protected:
    PopupNoticeSystem(Contexts& contexts, ecs::ContextOf<TEntity>& context, const ecs::MatcherOf<TEntity>& notice)
        : ecs::ReactiveSystem<TEntity>(context, {notice}), _contexts(contexts) {}

    Contexts& _contexts;

private:
    virtual bool Concerns(PopupAlias alias) = 0;
    virtual void OnNotice() = 0;

    bool Filter(TEntity& entity) final {
        return entity.hasUiPopupPlayAnimation() && Concerns(entity.uiPopupPlayAnimation().Alias);
    }
    void Execute(const typename PopupNoticeSystem::Entities&) final { OnNotice(); }
};

class PopupOpenedSystem : public PopupNoticeSystem<InputEntity> {
public:
    explicit PopupOpenedSystem(Contexts& contexts)
        : PopupNoticeSystem(contexts, contexts.input(), InputMatcher::UiPopupPlayAnimation()) {}
};

class PopupClosedSystem : public PopupNoticeSystem<CleanupEntity> {
public:
    explicit PopupClosedSystem(Contexts& contexts)
        : PopupNoticeSystem(contexts, contexts.cleanup(), CleanupMatcher::UiPopupPlayAnimation()) {}
};

}  // namespace game
