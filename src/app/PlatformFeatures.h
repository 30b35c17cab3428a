#pragma once

namespace ecs {
class Feature;
}

namespace game {

/// Marks a system or feature that only phones and tablets have.
class IMobileFeature {};

/// Marks a system or feature that only the browser build has.
class IWebGlFeature {};

/// Ends the systems that this platform doesn't have, in nested features too.
void DisableNotSupportedByPlatformSystems(ecs::Feature& systems, bool isMobilePlatform);

}  // namespace game
