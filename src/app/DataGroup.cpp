/*
 * Keeps a view's copy of components in step with a group of entities. Load takes the first entity
 * that concerns the view, Follow also starts collecting changes, and Update works through what was
 * collected, calling the view after each copy. Calls to the view go through Guarded.
 */
#include "app/DataGroup.h"

#include "ecs/Entity.h"
#include "engine/scene/Guarded.h"

namespace game {

static ecs::Group& GroupWith(const std::vector<const ecs::ComponentType*>& components, ecs::Context& context) {
    ecs::Matcher::Indices indices;
    for (const ecs::ComponentType* component : components) indices.push_back(context.IndexOf(*component));
    return context.GetGroup(ecs::Matcher(indices));
}

DataGroupBase::DataGroupBase(ReactiveViewBase& view, std::function<void()> updated, ecs::Context& context,
                             const std::vector<const ecs::ComponentType*>& components, ecs::GroupEvent event)
    : _view(view),
      _updated(std::move(updated)),
      _group(GroupWith(components, context)),
      _event(event),
      _changes({{&_group, event}}) {
    // Nothing is collected before Follow.
    StopFollowing();
    view._dataGroups.push_back(this);
}

void DataGroupBase::Load() {
    for (const ecs::Entity* entity : _group.entities())
        if (Concerns(*entity)) return Take(entity);
    Take(nullptr);
}

void DataGroupBase::Take(const ecs::Entity* entity) {
    _isEmpty = !entity;
    Copy(entity);
}

void DataGroupBase::Follow() {
    Load();
    _changes.Activate();
}

void DataGroupBase::Tell() {
    if (!_isEmpty || _event != ecs::GroupEvent::Added) engine::Guarded(_view, "data", _updated);
}

void DataGroupBase::Update() {
    // Held weakly, because a call to the view may destroy entities that are still waiting in this
    // list.
    std::vector<ecs::WeakEntity> changed;
    for (ecs::Entity* entity : _changes.entities()) changed.emplace_back(*entity);
    // Cleared before the calls, so that changes they cause are kept for the next Update.
    _changes.Clear();
    for (const ecs::WeakEntity& weak : changed) {
        if (!_view.isActiveAndEnabled()) return;
        const ecs::Entity* entity = weak.get();
        if (entity && _group.Contains(*entity)) {
            if (!Concerns(*entity)) continue;
            Take(entity);
        } else {
            if (_event == ecs::GroupEvent::Added) continue;
            // The entity has left the group: another one that fits takes its place, or the copy
            // becomes empty.
            Load();
        }
        engine::Guarded(_view, "data", _updated);
    }
}

}  // namespace game
