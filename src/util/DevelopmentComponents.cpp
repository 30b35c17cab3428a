/*
 * Two switches for development aids. One settles at creation, by the kind of build, whether its
 * object is active; the other sorts its components by the developer flag in the config each time
 * it is enabled.
 */
#include "util/DevelopmentComponents.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameinfo/FeatureSwitches.h"

namespace game {

const engine::ComponentClass DevelopmentSceneObject::type = engine::Describe<DevelopmentSceneObject>(
    "DevelopmentSceneObject", {{"disable-debug", &DevelopmentSceneObject::_disableDebug}});

const engine::ComponentClass DevelopmentComponents::type = engine::Describe<DevelopmentComponents>(
    "DevelopmentComponents", {{"debug", &DevelopmentComponents::_inDebugBehaviours},
                              {"no-debug", &DevelopmentComponents::_notInDebugBehaviours}});

#ifdef NDEBUG
static constexpr bool isDevelopmentBuild = false;
#else
static constexpr bool isDevelopmentBuild = true;
#endif

void DevelopmentSceneObject::OnCreated() { object().SetActive(isDevelopmentBuild && !_disableDebug); }

void DevelopmentComponents::OnEnabled() {
    const ConfigSignature* config = FindConfig(Contexts::sharedInstance().gameInfo());
    // Without a config or its ExtraArgs the player counts as no developer. A flag that arrives
    // later has no effect until the next OnEnabled.
    const bool isDeveloper = config && config->ExtraArgs && config->ExtraArgs->IsDeveloper;
    for (const auto& component : _inDebugBehaviours)
        if (component) component->enabled(isDeveloper);
    // Runs last, so a component in both lists follows this one.
    for (const auto& component : _notInDebugBehaviours)
        if (component) component->enabled(!isDeveloper);
}

}  // namespace game
