#pragma once

#include "app/AssetConfigurationType.h"
#include "engine/Math.h"

/// Which design the screen asks for, and which variant of an object serves it.
namespace game::DesignPlatformManager {

/// On phones and tablets it stays what it was at the first time.
AssetConfigurationType CurrentPlatformDesign();
/// In pixels, and how many of them make an inch.
AssetConfigurationType DesignFor(engine::Vector2 screenSize, float dpi);

bool IsTablet();
bool IsWeb();
bool IsWide();

}  // namespace game::DesignPlatformManager
