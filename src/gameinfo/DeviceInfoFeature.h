#pragma once

namespace game {

class DeviceInfoContext;
struct DeviceInfo;

/// For the server, when the player signs in.
DeviceInfo GetDeviceInfoData(DeviceInfoContext& deviceInfo);

}  // namespace game
