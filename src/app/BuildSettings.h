#pragma once

#include <string>

#include "app/BuildPlatform.h"
#include "app/UserDevice.h"

/// What the game runs on, as the server is told.
namespace game::BuildSettings {

BuildPlatform CurrentPlatform();
/// Once, before anything else.
void CurrentPlatform(BuildPlatform platform);
bool IsMobilePlatform();

UserDevice GetUserDevice();
/// Which pictures suit the screen.
std::string GetDeviceDensity();

}  // namespace game::BuildSettings
