/*
 * Records at start what the game runs on, as single components of the device info context, and
 * later gathers part of them into one record. The start system must have run before
 * GetDeviceInfoData is called, since that reads the components without checking for them.
 */
#include "gameinfo/DeviceInfoFeature.h"

#include "app/EngineServices.h"
#include "backend/records/DeviceInfo.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "engine/platform/Device.h"
#include "engine/text/Characters.h"
#include "start/PlatformFeatures.h"

namespace game {

// Declared here because OnMobile takes it as a template argument below.
FeatureRules InternetReachabilityFeature;

static void Describe(const engine::Device& device, DeviceInfoContext& deviceInfo) {
    static constexpr int LongestSystemName = 256;
    // A shorter name stays whole. The limit counts the characters before they are turned back into
    // UTF-8, so the stored text can take more than 256 bytes.
    const auto system = engine::ToCharacters(device.operatingSystem).substr(0, LongestSystemName);
    deviceInfo.ReplaceOperatingSystem(engine::ToUtf8(system));
    deviceInfo.ReplaceDeviceModel(device.model);
    deviceInfo.ReplaceCpuType(device.processor);
    deviceInfo.ReplaceSystemMemorySize(device.memory);
}

/// Knows the machine that the game runs on, and how it is connected.
void DeviceInfoFeature(ecs::Feature& device, Contexts& contexts) {
    device.AtStart("InitDeviceInfoSystem", [&] {
        DeviceInfoContext& deviceInfo = contexts.deviceInfo();
        Describe(engine::Device::current(), deviceInfo);
        deviceInfo.ReplaceGraphicsDeviceName(contexts.dI().application()->graphicsName());
        deviceInfo.ReplaceGraphicsDeviceType(GraphicsDeviceType::OpenGLES3);
        // OpenGL doesn't tell.
        deviceInfo.ReplaceGraphicsMemorySize(0);
    });
    AddFeatures(device, contexts, {OnMobile<InternetReachabilityFeature>});
}

// The values are matched by position, so their order must follow the fields of DeviceInfo. The
// graphics memory is passed on as the 0 set at start.
DeviceInfo GetDeviceInfoData(DeviceInfoContext& deviceInfo) {
    return {deviceInfo.deviceModel().Value, deviceInfo.cpuType().Value, deviceInfo.graphicsDeviceName().Value,
            deviceInfo.systemMemorySize().Value, deviceInfo.graphicsMemorySize().Value};
}

}  // namespace game
