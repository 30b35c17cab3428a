/*
 * Keeps a view in touch with entity groups, through its data groups or through observations.
 * Observe returns an observable, and each subscription to it creates an Observation that listens
 * to the group and passes entities on while the view is in a state that the flags ask for. The
 * view owns the observations in _observers, so erasing one there ends it. The lifecycle methods
 * lead the data groups through Load, Follow, Tell and StopFollowing.
 */
#include "app/ReactiveViewBase.h"

#include "app/DataGroup.h"
#include "contexts/View.h"
#include "engine/Log.h"
#include "engine/scene/Fields.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass ReactiveViewBase::type =
    engine::Describe<ReactiveViewBase>("ReactiveViewBase", {}, {}, &ViewBase::type);

// One common bit is enough, so a combined flag asks whether at least one of its parts is set.
static bool Has(ObserveFlags flags, ObserveFlags flag) { return (flags & flag) != ObserveFlags::None; }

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
        // The call goes through a copy of the observer, because the listener may destroy this
        // observation, and _observer with it, while next still runs.
        if (_view.Wants(flags)) Observer(_observer).next(&entity);
    }

    const ObserveFlags flags;

private:
    const ReactiveViewBase& _view;
    ecs::Group& _group;
    const Observer _observer;
};

// Logs what derives from std::exception and returns normally, so the caller goes on; anything else
// thrown passes through.
void ReactiveViewBase::Guard(const std::function<void()>& listener) const {
    try {
        listener();
    } catch (const std::exception& error) {
        engine::Log(engine::LogType::Error, Format("[Reactive View {0}] {1}", ViewId, error.what()),
                    "in " + GetAliasName());
    }
}

bool ReactiveViewBase::Wants(ObserveFlags flags) const {
    return Has(flags, isActiveAndEnabled() ? ObserveFlags::WhenViewEnabled : ObserveFlags::WhenViewDisabled);
}

engine::Observable<ecs::Entity*> ReactiveViewBase::Observe(ecs::Group& group, ObserveFlags flags, bool isWhole) {
    if (!Has(flags, ObserveFlags::OnGroupAdded | ObserveFlags::OnGroupRemoved))
        throw std::logic_error("Empty subscription list is used");
    if (!Has(flags, ObserveFlags::WhenViewEnabled | ObserveFlags::WhenViewDisabled))
        throw std::logic_error("Empty trigger list is used");
    return engine::Observable<ecs::Entity*>([this, &group, flags, isWhole](Observation::Observer observer) {
        // The list holds the lasting reference. The weak one lets the loop below notice that a
        // listener has ended the observation.
        const std::weak_ptr<Observation> observation =
            _observers.emplace_back(std::make_shared<Observation>(*this, group, flags, observer));
        if (Has(flags, ObserveFlags::IncludeExistingEntities)) {
            // A whole group is told by a single null, even when it is empty; the loop then tells
            // nothing.
            if (isWhole && Wants(flags)) observer.next(nullptr);
            // Whoever listens may end the observation or the next entities.
            for (ecs::Entity* entity : group.entities())
                if (!isWhole && !observation.expired() && group.Contains(*entity)) observer.next(entity);
        }
        // The subscription may be ended after the view or the observation has gone, so both are
        // checked first.
        return engine::Subscription([view = engine::Ref(*this), observation] {
            if (const auto ended = observation.lock(); ended && view) std::erase(view->_observers, ended);
        });
    });
}

void ReactiveViewBase::UpdateData() {
    for (DataGroupBase* group : _dataGroups) group->Update();
}

void ReactiveViewBase::OnCreated() {
    for (DataGroupBase* group : _dataGroups) group->Load();
    ViewBase::OnCreated();
}

void ReactiveViewBase::OnEnabled() {
    for (DataGroupBase* group : _dataGroups) group->Follow();
    if (!_dataGroups.empty()) {
        ViewEntity& subscription = C().view().CreateEntity();
        subscription.AddViewSubscribe(*this);
        _subscription.emplace(subscription);
    }
    ViewBase::OnEnabled();
    for (DataGroupBase* group : _dataGroups) group->Tell();
}

void ReactiveViewBase::OnDisabled() {
    ViewBase::OnDisabled();
    for (DataGroupBase* group : _dataGroups) group->StopFollowing();
    if (ecs::Entity* subscription = _subscription ? _subscription->get() : nullptr) subscription->Destroy();
    // The other observations stay subscribed while the view is disabled, and Wants decides what
    // they pass on.
    std::erase_if(_observers,
                  [](const auto& observer) { return Has(observer->flags, ObserveFlags::DisposeOnDisable); });
}

void ReactiveViewBase::OnDestroyed() {
    ViewBase::OnDestroyed();
    // The destructors unsubscribe from the groups, which must not call observations that refer to
    // a destroyed view.
    _observers.clear();
}

}  // namespace game
