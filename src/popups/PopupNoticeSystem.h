/*
 * Turns notices about popups into a call of OnNotice. A subclass says in Concerns which popups
 * matter to it; the two classes at the end choose the context, Input for opened and Cleanup for
 * closed.
 */
#pragma once

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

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

    // The component is checked first, since it may be gone from the entity by now and its alias is
    // read right after.
    bool Filter(TEntity& entity) final {
        return entity.hasUiPopupPlayAnimation() && Concerns(entity.uiPopupPlayAnimation().Alias);
    }
    // Several notices in one run lead to a single OnNotice, which isn't told which popups they
    // were about.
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
