#include "app/ViewFeature.h"

#include <algorithm>

#include "app/DynamicFeature.h"
#include "app/IEventLikeViewNotifyingSystem.h"
#include "contexts/Contexts.h"
#include "contexts/View.h"

namespace game {
namespace {

/// Whether the view has left since it asked.
bool IsOutdated(const ViewEntity& subscription, const ViewEntity& unsubscription) {
    return unsubscription.creationIndex() > subscription.creationIndex() &&
           unsubscription.viewUnsubscribe().ViewInstance == subscription.viewSubscribe().ViewInstance;
}

/// Gives a new system the views that asked before it was there.
class FeaturesControllerSystem final : public ecs::ReactiveSystem<ViewEntity> {
public:
    explicit FeaturesControllerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.view(), {ViewMatcher::RegisterFeatureSystem()}),
          _subscriptions(contexts.view().GetGroup(ViewMatcher::ViewSubscribe())),
          _unsubscriptions(contexts.view().GetGroup(ViewMatcher::ViewUnsubscribe())) {}

private:
    bool Filter(ViewEntity& entity) override { return entity.hasRegisterFeatureSystem(); }

    void Execute(const Entities& registrations) override {
        for (ViewEntity& registration : registrations) {
            const auto& [featureType, system] = registration.registerFeatureSystem();
            for (ViewEntity& subscription : _subscriptions.entities()) {
                const auto& [wantedType, view] = subscription.viewSubscribe();
                if (wantedType == featureType && view && IsPending(subscription)) system->Subscribe(*view);
            }
        }
    }

    bool IsPending(const ViewEntity& subscription) const {
        const auto unsubscriptions = _unsubscriptions.entities();
        return std::none_of(unsubscriptions.begin(), unsubscriptions.end(),
                            [&](const ViewEntity& unsubscription) { return IsOutdated(subscription, unsubscription); });
    }

    ecs::GroupOf<ViewEntity> _subscriptions, _unsubscriptions;
};

class ViewSubscribeUnsubscribeControllerSystem final : public ecs::ReactiveSystem<ViewEntity> {
public:
    explicit ViewSubscribeUnsubscribeControllerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.view(), {ViewMatcher::ViewSubscribe(), ViewMatcher::ViewUnsubscribe()}),
          _registrations(contexts.view().GetGroup(ViewMatcher::RegisterFeatureSystem())) {}

private:
    bool Filter(ViewEntity&) override { return true; }

    void Execute(const Entities& requests) override {
        for (ViewEntity& request : requests) {
            if (request.hasViewSubscribe()) Tell(&IEventLikeViewNotifyingSystem::Subscribe, request.viewSubscribe());
            if (request.hasViewUnsubscribe())
                Tell(&IEventLikeViewNotifyingSystem::Unsubscribe, request.viewUnsubscribe());
        }
    }

    template <class TRequest>
    void Tell(void (IEventLikeViewNotifyingSystem::*operation)(engine::Component&), const TRequest& request) {
        if (!request.ViewInstance) return;
        for (ViewEntity& registration : _registrations.entities()) {
            const RegisterFeatureSystemComponent& registered = registration.registerFeatureSystem();
            if (registered.FeatureType == request.FeatureType) (registered.System->*operation)(*request.ViewInstance);
        }
    }

    ecs::GroupOf<ViewEntity> _registrations;
};

/// Destroys the requests of views that have left, once the controllers have handled them: a request made later in the
/// frame waits for the next one.
class SpecialCleanupViewContext final : public ecs::System, public ecs::ExecutePhase, public ecs::CleanupPhase {
public:
    explicit SpecialCleanupViewContext(ViewContext& context)
        : _subscriptions(context.GetGroup(ViewMatcher::ViewSubscribe())),
          _unsubscriptions(context.GetGroup(ViewMatcher::ViewUnsubscribe())) {}

    /// The controllers come next.
    void Execute() override {
        for (ViewEntity& unsubscription : _unsubscriptions.entities()) _handled.emplace_back(unsubscription);
    }

    void Cleanup() override {
        for (const ecs::WeakEntity& weak : _handled)
            if (auto* unsubscription = static_cast<ViewEntity*>(weak.get())) Remove(*unsubscription);
        _handled.clear();
    }

private:
    void Remove(ViewEntity& unsubscription) {
        for (ViewEntity& subscription : _subscriptions.entities())
            if (IsOutdated(subscription, unsubscription)) subscription.Destroy();
        unsubscription.Destroy();
    }

    ecs::GroupOf<ViewEntity> _subscriptions, _unsubscriptions;
    std::vector<ecs::WeakEntity> _handled;
};

}  // namespace

static const DynamicFeature viewsMainFeature("ViewsMainFeature", [](Contexts& contexts) {
    return std::make_unique<ViewsMainFeature>(contexts);
});

ViewFeature::ViewFeature(Contexts& contexts) {
    Add<SpecialCleanupViewContext>(contexts.view());
    Add<FeaturesControllerSystem>(contexts);
    Add<ViewSubscribeUnsubscribeControllerSystem>(contexts);
}

ViewsMainFeature::ViewsMainFeature(Contexts& contexts) {
    Add<FeaturesControllerSystem>(contexts);
    Add<ViewSubscribeUnsubscribeControllerSystem>(contexts);
}

}  // namespace game
