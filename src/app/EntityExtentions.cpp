/*
 * Destroys entities or removes components, leaving a copy of the data on a marked entity in the
 * cleanup context. Only component types which that context knows are copied.
 */
#include "app/EntityExtentions.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"

namespace game {

static CleanupEntity& CreateNotice() {
    CleanupEntity& notice = Contexts::sharedInstance().cleanup().CreateEntity();
    notice.isCleanupMarker(true);
    return notice;
}

static bool LeavesNotice(const ecs::ComponentType& component) {
    return Contexts::sharedInstance().cleanup().IndexOf(component) >= 0;
}

void DestroyAndNotifyCleanup(ecs::Entity& entity) {
    CleanupEntity* notice = nullptr;
    for (int index = 0; index < entity.context().componentCount(); ++index) {
        const ecs::ComponentType& type = entity.context().componentType(index);
        if (!entity.has(index) || !LeavesNotice(type)) continue;
        // Created at the first component worth copying, so an entity without any leaves no notice;
        // several components share one.
        if (!notice) notice = &CreateNotice();
        notice->CopyComponent(type, entity.component(index));
    }
    entity.Destroy();
}

void RemoveComponentAndNotifyCleanup(ecs::Entity& entity, const ecs::ComponentType& component) {
    const void* removed = entity.Find(component);
    if (!removed) return;
    // Copied before the removal, while the pointer is still valid.
    if (LeavesNotice(component)) CreateNotice().CopyComponent(component, removed);
    entity.RemoveComponent(entity.context().IndexOf(component));
}

}  // namespace game
