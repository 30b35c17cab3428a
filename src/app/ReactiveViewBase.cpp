#include "app/ReactiveViewBase.h"

#include "ecs/Entity.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass ReactiveViewBase::type =
    engine::Describe<ReactiveViewBase>("ReactiveViewBase", {}, {}, &ViewBase::type);

static bool Has(ObserveFlags flags, ObserveFlags flag) { return (flags & flag) == flag; }

/// One listener of one group, for as long as it and the view want.
class ReactiveViewBase::Observation final : public ecs::EntityListener {
public:
    using Observer = engine::Observer<ecs::Entity*>;

    Observation(const ReactiveViewBase& view, ecs::Group& group, ObserveFlags flags, Observer observer)
        : flags(flags), _view(view), _group(group), _observer(std::move(observer)) {
        if (Has(flags, ObserveFlags::OnGroupAdded)) _group.added.Subscribe(*this);
        if (Has(flags, ObserveFlags::OnGroupRemoved)) _group.removed.Subscribe(*this);
    }
    ~Observation() {
        if (Has(flags, ObserveFlags::OnGroupAdded)) _group.added.Unsubscribe(*this);
        if (Has(flags, ObserveFlags::OnGroupRemoved)) _group.removed.Unsubscribe(*this);
    }

    /// The listener may end this observation.
    void OnEntity(ecs::Entity& entity) override {
        if (_view.Wants(flags)) Observer(_observer).next(&entity);
    }

    const ObserveFlags flags;

private:
    const ReactiveViewBase& _view;
    ecs::Group& _group;
    const Observer _observer;
};

bool ReactiveViewBase::Wants(ObserveFlags flags) const {
    return Has(flags, isActiveAndEnabled() ? ObserveFlags::WhenViewEnabled : ObserveFlags::WhenViewDisabled);
}

engine::Observable<ecs::Entity*> ReactiveViewBase::Observe(ecs::Group& group, ObserveFlags flags, bool isWhole) {
    return engine::Observable<ecs::Entity*>([this, &group, flags, isWhole](Observation::Observer observer) {
        if (Has(flags, ObserveFlags::IncludeExistingEntities)) {
            if (!isWhole)
                for (ecs::Entity* entity : group.entities()) observer.next(entity);
            else if (Wants(flags))
                observer.next(nullptr);
        }
        const auto observation = std::make_shared<Observation>(*this, group, flags, std::move(observer));
        _observers.push_back(observation);
        return engine::Subscription([view = engine::Ref(*this), ended = std::weak_ptr(observation)] {
            if (view) std::erase(view->_observers, ended.lock());
        });
    });
}

void ReactiveViewBase::OnDisabled() {
    ViewBase::OnDisabled();
    std::erase_if(_observers,
                  [](const auto& observer) { return Has(observer->flags, ObserveFlags::DisposeOnDisable); });
}

void ReactiveViewBase::OnDestroyed() {
    ViewBase::OnDestroyed();
    _observers.clear();
}

}  // namespace game
