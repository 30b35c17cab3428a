#pragma once

#include "app/BuildSettings.h"
#include "app/Features.h"

namespace game {

/// For the lists of features: what only phones and tablets have.
template <FeatureRules* rules>
void OnMobile(ecs::Feature& feature, Contexts& contexts) {
    if (BuildSettings::IsMobilePlatform()) rules(feature, contexts);
}

/// Marks a system or feature that only phones and tablets have.
class IMobileFeature {};

/// Marks a system or feature that only the browser build has.
class IWebGlFeature {};

/// Ends the systems that this platform doesn't have, in nested features too.
void DisableNotSupportedByPlatformSystems(ecs::Feature& systems, bool isMobilePlatform);

}  // namespace game
