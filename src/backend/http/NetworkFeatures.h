#pragma once

#include <functional>

#include "app/PlatformFeatures.h"
#include "ecs/Systems.h"
#include "util/NetworkReachability.h"

namespace game {

class Contexts;

/// Follows how the device is connected, and lets so many requests run at once as that bears.
class InternetReachabilityFeature : public ecs::Feature, public IMobileFeature {
public:
    InternetReachabilityFeature(Contexts& contexts, std::function<NetworkReachability()> getNetworkState);
};

/// Tells the player while the game starts that there is no internet.
class NetworkDisconnectFeature : public ecs::Feature {
public:
    explicit NetworkDisconnectFeature(Contexts& contexts);
};

}  // namespace game
