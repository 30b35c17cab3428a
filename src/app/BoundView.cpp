/*
 * Keeps the data copies inside views in step with the entities they come from. A ViewData
 * describes the data groups of one view class, and its feature makes one reactive system for each
 * group. Views join and leave through request entities in the view context, and the systems then
 * copy each change into the joined views and call them. Populate does the copying alone, for a
 * view that has to catch up.
 */
#include "app/BoundView.h"

#include <algorithm>

#include "app/IEventLikeViewNotifyingSystem.h"
#include "contexts/View.h"
#include "ecs/Systems.h"

namespace game {
namespace {

// A component's index belongs to its context, so the types are translated for the context at hand.
ecs::Matcher MatcherOf(const ViewDataGroup& group, const ecs::Context& context) {
    ecs::Matcher::Indices indices;
    for (const ecs::ComponentType* component : group.components) indices.push_back(context.IndexOf(*component));
    return ecs::Matcher(indices);
}

/// Brings the changes of one data group into every view that has joined.
class ViewDataSystem final : public ecs::ReactiveSystemBase,
                             public ecs::InitializePhase,
                             public IEventLikeViewNotifyingSystem {
public:
    ViewDataSystem(Contexts& contexts, TypeId viewClass, const ViewDataGroup& group)
        : ReactiveSystemBase({{&GroupIn(group.context(contexts), group), group.event}}),
          _contexts(contexts),
          _viewClass(viewClass),
          _group(group) {}

    // Announces the system under its view class, so that requests to subscribe can find it.
    void Initialize() override { _contexts.view().CreateEntity().AddRegisterFeatureSystem(_viewClass, this); }

    void Subscribe(engine::Component& view) override {
        // A view that subscribes twice is kept once, or it would be updated twice for each change.
        if (std::find(_views.begin(), _views.end(), engine::Ref(view)) == _views.end()) _views.emplace_back(view);
    }
    void Unsubscribe(engine::Component& view) override { std::erase(_views, engine::Ref(view)); }

private:
    static ecs::Group& GroupIn(ecs::Context& context, const ViewDataGroup& group) {
        return context.GetGroup(MatcherOf(group, context));
    }

    bool FilterEntity(ecs::Entity&) override { return true; }

    void ExecuteEntities(const std::vector<ecs::Entity*>& entities) override {
        // Walks a copy of the list, because an updated view may cause others to join or leave. The
        // reference is checked again for each entity, as a view may be gone by then.
        for (const engine::Ref<engine::Component>& view : std::vector(_views))
            for (const ecs::Entity* entity : entities)
                if (view) Update(static_cast<ViewBase&>(*view), *entity);
    }

    void Update(ViewBase& view, const ecs::Entity& entity) {
        // Entities may have changed since the trigger. An incomplete one is skipped if the group
        // listens for additions only; otherwise it empties the view's copy.
        const bool isComplete = _group.isComplete(entity);
        if (!isComplete && _group.event == ecs::GroupEvent::Added) return;
        // The filter needs complete data to judge, so it is not asked about a removal.
        if (isComplete && _group.filter && !_group.filter(entity, view.ViewId)) return;
        // The copy comes first, since the view's callback reads it.
        _group.copy(view, isComplete ? &entity : nullptr);
        _group.updated(view);
    }

    Contexts& _contexts;
    const TypeId _viewClass;
    // Refers to the group inside the ViewData, which must outlive this system.
    const ViewDataGroup& _group;
    std::vector<engine::Ref<engine::Component>> _views;
};

}  // namespace

// The factory captures this object, and the systems refer to its groups, so it has to stay at its
// address while the feature is in use.
ViewData::ViewData(TypeId view, const std::string& viewName, std::vector<ViewDataGroup> groups)
    : _view(view), _groups(std::move(groups)), _feature(viewName + "Feature", [this](Contexts& contexts) {
          auto feature = std::make_unique<ecs::Feature>();
          for (const ViewDataGroup& group : _groups) feature->Add<ViewDataSystem>(contexts, _view, group);
          return feature;
      }) {}

void ViewData::Populate(ViewBase& view, Contexts& contexts) const {
    for (const ViewDataGroup& group : _groups) {
        const auto entities = group.context(contexts).entities();
        // Takes the first entity that is complete and passes the filter. If there is none, the
        // copy gets null and is emptied, so no old data stays behind.
        const auto found = std::find_if(entities.begin(), entities.end(), [&](const ecs::Entity* entity) {
            return group.isComplete(*entity) && (!group.filter || group.filter(*entity, view.ViewId));
        });
        group.copy(view, found == entities.end() ? nullptr : *found);
    }
}

// Posts a request and does not touch the systems itself; the view's list changes once the request
// is handled.
void ViewData::Subscribe(ViewBase& view, Contexts& contexts) const {
    contexts.view().CreateEntity().AddViewSubscribe(_view, view);
}

void ViewData::Unsubscribe(ViewBase& view, Contexts& contexts) const {
    contexts.view().CreateEntity().AddViewUnsubscribe(_view, view);
}

}  // namespace game
