#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

#include "app/ObserveFlags.h"
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "ecs/Typed.h"
#include "engine/rx/Observable.h"

namespace game {

class DataGroupBase;

/// The context that holds entities of that class.
template <class TEntity>
ecs::ContextOf<TEntity>& ContextOf(const Contexts& contexts) {
    for (ecs::Context* context : contexts.allContexts())
        if (auto* found = dynamic_cast<ecs::ContextOf<TEntity>*>(context)) return *found;
    throw std::logic_error("Unable to find any matching context for that entity");
}

/// A view that shows what entities hold. Either it keeps copies, see DataGroup, or it observes groups: then it hears of
/// a change within the very call that makes it. What it observes ends with the view, or with its next disabling where
/// DisposeOnDisable asks for that; such a view observes again in each ViewEnable:
///
///     SubscribeEntityWithComponents(
///         GameFlowMatcher::GameState(), [this](GameFlowEntity& entity) { Show(entity.gameState().State); },
///         ObserveFlags::DisposeOnDisable);
class ReactiveViewBase : public ViewBase {
public:
    static const engine::ComponentClass type;

    /// Brings its data groups up to date.
    void UpdateData();

protected:
    /// For data groups that tell also when there is nothing any more.
    static constexpr ecs::GroupEvent AddedOrRemoved = ecs::GroupEvent::AddedOrRemoved;

    static constexpr ObserveFlags EachEntity =
        ObserveFlags::OnGroupAdded | ObserveFlags::WhenViewEnabled | ObserveFlags::IncludeExistingEntities;
    static constexpr ObserveFlags WholeGroup = EachEntity | ObserveFlags::OnGroupRemoved;

    /// Tells each entity of the group, then each that enters it or has a component of the matcher replaced.
    template <class TEntity>
    engine::Observable<TEntity*> ObserveEntityWithComponents(const ecs::MatcherOf<TEntity>& matcher,
                                                             ObserveFlags additionalModifiers = ObserveFlags::None,
                                                             ObserveFlags modifiers = EachEntity) {
        ecs::Group& group = ContextOf<TEntity>(C()).ecs::Context::GetGroup(matcher);
        return Observe(group, modifiers | additionalModifiers, false).Map([](ecs::Entity* entity) {
            return static_cast<TEntity*>(entity);
        });
    }

    /// Tells the whole group, then again after each change.
    template <class TEntity>
    engine::Observable<ecs::GroupOf<TEntity>> ObserveEntitiesWithComponents(
        const ecs::MatcherOf<TEntity>& matcher, ObserveFlags additionalModifiers = ObserveFlags::None,
        ObserveFlags modifiers = WholeGroup) {
        ecs::Group& group = ContextOf<TEntity>(C()).ecs::Context::GetGroup(matcher);
        return Observe(group, modifiers | additionalModifiers, true).Map([&group](ecs::Entity*) {
            return ecs::GroupOf<TEntity>(group);
        });
    }

    template <class TEntity>
    void SubscribeEntityWithComponents(const ecs::MatcherOf<TEntity>& matcher,
                                       std::type_identity_t<std::function<void(TEntity&)>> onNext,
                                       ObserveFlags additionalModifiers = ObserveFlags::None,
                                       ObserveFlags modifiers = EachEntity) {
        ObserveEntityWithComponents(matcher, additionalModifiers, modifiers)([this, onNext](TEntity* entity) {
            Guard([&] { onNext(*entity); });
        }).Forget();
    }

    template <class TEntity>
    void SubscribeEntitiesWithComponents(const ecs::MatcherOf<TEntity>& matcher,
                                         std::type_identity_t<std::function<void(const ecs::GroupOf<TEntity>&)>> onNext,
                                         ObserveFlags additionalModifiers = ObserveFlags::None,
                                         ObserveFlags modifiers = WholeGroup) {
        ObserveEntitiesWithComponents(matcher, additionalModifiers, modifiers)([this, onNext](const auto& group) {
            Guard([&] { onNext(group); });
        }).Forget();
    }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    friend class DataGroupBase;
    class Observation;

    /// A view that fails stops nobody else.
    void Guard(const std::function<void()>& listener) const;
    /// In the state that the view is in now.
    bool Wants(ObserveFlags flags) const;
    /// With isWhole an empty group is told too, by null.
    engine::Observable<ecs::Entity*> Observe(ecs::Group& group, ObserveFlags flags, bool isWhole);

    std::vector<std::shared_ptr<Observation>> _observers;
    std::vector<DataGroupBase*> _dataGroups;
    /// In the View context, while the view is enabled.
    std::optional<ecs::WeakEntity> _subscription;
};

}  // namespace game
