/*
 * Chooses among the variants of a scene object the one for the current screen design. Both public
 * functions group the objects by GetDesignGroupUid and take the best of each group; one destroys
 * the others, the other switches the best on if its configuration asks for it.
 */
#include "app/SceneVariants.h"

#include <map>
#include <string>

#include "app/IDesignConfigurable.h"
#include "engine/scene/Scene.h"
#include "util/DesignPlatformManager.h"

namespace game {

using DesignPlatformManager::Variants;

static std::map<std::string, Variants> GroupsIn(const engine::Scene& scene) {
    std::map<std::string, Variants> groups;
    for (IDesignConfigurable* object : DesignPlatformManager::GetAllObjectsInScene(scene))
        groups[object->GetDesignGroupUid()].push_back(object);
    return groups;
}

static IDesignConfigurable* BestOf(const Variants& variants) {
    return DesignPlatformManager::GetCorrespondingObject(variants, DesignPlatformManager::CurrentPlatformDesign());
}

// The cast is by reference, so a variant that isn't a component throws std::bad_cast.
static engine::SceneObject& ObjectOf(IDesignConfigurable& variant) {
    return dynamic_cast<engine::Component&>(variant).object();
}

void RemoveUnsuitableObjects(engine::Scene& scene) {
    for (const auto& [name, variants] : GroupsIn(scene)) {
        // If this is null, no variant equals it and the whole group is destroyed.
        const IDesignConfigurable* best = BestOf(variants);
        for (IDesignConfigurable* variant : variants)
            if (variant != best) ObjectOf(*variant).DestroyNow();
    }
}

void ActivateSuitableObjects(engine::Scene& scene) {
    for (const auto& [name, variants] : GroupsIn(scene)) {
        IDesignConfigurable* best = BestOf(variants);
        if (best && best->AssetConfiguration().ActiveInScene) ObjectOf(*best).SetActive(true);
    }
}

}  // namespace game
