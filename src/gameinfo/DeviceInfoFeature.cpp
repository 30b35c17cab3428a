#include "gameinfo/DeviceInfoFeature.h"

#include "backend/http/NetworkFeatures.h"
#include "backend/records/DeviceInfo.h"
#include "contexts/Contexts.h"
#include "contexts/DeviceInfo.h"
#include "engine/platform/Device.h"
#include "engine/text/Characters.h"

namespace game {
namespace {

class InitDeviceInfoSystem final : public ecs::System, public ecs::InitializePhase {
public:
    InitDeviceInfoSystem(Contexts& contexts, std::string graphicsName)
        : _deviceInfo(contexts.deviceInfo()), _graphicsName(std::move(graphicsName)) {}

    void Initialize() override {
        static constexpr int LongestSystemName = 256;
        const engine::Device& device = engine::Device::current();
        const auto system = engine::ToCharacters(device.operatingSystem).substr(0, LongestSystemName);
        _deviceInfo.ReplaceOperatingSystem(engine::ToUtf8(system));
        _deviceInfo.ReplaceDeviceModel(device.model);
        _deviceInfo.ReplaceCpuType(device.processor);
        _deviceInfo.ReplaceSystemMemorySize(device.memory);
        _deviceInfo.ReplaceGraphicsDeviceName(_graphicsName);
        _deviceInfo.ReplaceGraphicsDeviceType(GraphicsDeviceType::OpenGLES3);
        // OpenGL doesn't tell.
        _deviceInfo.ReplaceGraphicsMemorySize(0);
    }

private:
    DeviceInfoContext& _deviceInfo;
    std::string _graphicsName;
};

}  // namespace

DeviceInfoFeature::DeviceInfoFeature(Contexts& contexts, std::string graphicsName,
                                     std::function<NetworkReachability()> getNetworkState) {
    Add<InitDeviceInfoSystem>(contexts, std::move(graphicsName));
    Add<InternetReachabilityFeature>(contexts, std::move(getNetworkState));
}

DeviceInfo GetDeviceInfoData(DeviceInfoContext& deviceInfo) {
    return {deviceInfo.deviceModel().Value, deviceInfo.cpuType().Value, deviceInfo.graphicsDeviceName().Value,
            deviceInfo.systemMemorySize().Value, deviceInfo.graphicsMemorySize().Value};
}

}  // namespace game
