/*
 * Keeps one platform for the whole program and derives from it the device and the picture density
 * that the server is told. It stays Android until CurrentPlatform sets another. Tablet and wide
 * screens are recognised by DesignPlatformManager, which itself asks IsMobilePlatform here.
 */
#include "app/BuildSettings.h"

#include "app/AssetConfigurationType.h"
#include "app/DesignPlatformManager.h"

namespace game::BuildSettings {

static BuildPlatform currentPlatform = BuildPlatform::Android;

BuildPlatform CurrentPlatform() { return currentPlatform; }

void CurrentPlatform(BuildPlatform platform) { currentPlatform = platform; }

bool IsMobilePlatform() { return currentPlatform == BuildPlatform::Android || currentPlatform == BuildPlatform::iOS; }

UserDevice GetUserDevice() {
    const bool isTablet = DesignPlatformManager::IsTablet();
    switch (currentPlatform) {
        case BuildPlatform::WebGL: return UserDevice::Web;
        case BuildPlatform::iOS: return isTablet ? UserDevice::IPad : UserDevice::IPhone;
        case BuildPlatform::Android: return isTablet ? UserDevice::AndroidTablet : UserDevice::Android;
        case BuildPlatform::Invalid: break;
    }
    return UserDevice::Unknown;
}

std::string GetDeviceDensity() {
    // The whole flag must be set; a design of Tablet | WideTablet without it gets "hdpi".
    const auto wide = AssetConfigurationType::WideMobile;
    return (DesignPlatformManager::CurrentPlatformDesign() & wide) == wide ? "hdpiw" : "hdpi";
}

}  // namespace game::BuildSettings
