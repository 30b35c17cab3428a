#pragma once

#include <functional>
#include <string>

#include "ecs/Systems.h"
#include "util/NetworkReachability.h"

namespace game {

class Contexts;
class DeviceInfoContext;
struct DeviceInfo;

/// Knows the machine that the game runs on, and how it is connected.
class DeviceInfoFeature : public ecs::Feature {
public:
    DeviceInfoFeature(Contexts& contexts, std::string graphicsName,
                      std::function<NetworkReachability()> getNetworkState);
};

/// For the server, when the player signs in.
DeviceInfo GetDeviceInfoData(DeviceInfoContext& deviceInfo);

}  // namespace game
