#pragma once

#include <vector>

#include "app/AssetConfigurationType.h"
#include "engine/Math.h"

namespace engine {
class Scene;
}

namespace game {
class IDesignConfigurable;
}

/// Which design the screen asks for, and which variant of an object serves it.
namespace game::DesignPlatformManager {

/// On phones and tablets it stays what it was at the first time.
AssetConfigurationType CurrentPlatformDesign();
/// In pixels, and how many of them make an inch.
AssetConfigurationType DesignFor(engine::Vector2 screenSize, float dpi);
void SetWideWeb(bool isWide);

bool IsTablet();
bool IsIpad();
bool IsWeb();
bool IsWide();

using Variants = std::vector<IDesignConfigurable*>;

/// Inactive ones included.
Variants GetAllObjectsInScene(const engine::Scene& scene);
/// Null when none of them will do.
IDesignConfigurable* GetCorrespondingObject(const Variants& variants, AssetConfigurationType design);

}  // namespace game::DesignPlatformManager
