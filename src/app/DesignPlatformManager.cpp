/*
 * Sorts the screen into a phone, tablet or web design, with a second flag when it is wide.
 * DesignFor calculates this from size and density; CurrentPlatformDesign uses it on mobile
 * platforms and answers Web elsewhere, and the short questions below test the flags of its answer.
 */
#include "app/DesignPlatformManager.h"

#include "app/BuildSettings.h"
#include "engine/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Screen.h"

namespace game::DesignPlatformManager {

using enum AssetConfigurationType;

/// A little above 16:9.
static constexpr float MaxNonWidePhoneAspectRatio = 1.7877778f;
static constexpr float MaxNonWideTabletAspectRatio = 1.51f;
static constexpr float MaxPhoneDiagonal = 6.9f;
/// A window stands for the screen of a phone, however large it is.
static constexpr float WindowDpi = 440;

static bool Has(AssetConfigurationType design, AssetConfigurationType part) { return (design & part) == part; }

AssetConfigurationType DesignFor(engine::Vector2 screenSize, float dpi) {
    // However the device is held.
    const float width = std::max(screenSize.x, screenSize.y), height = std::min(screenSize.x, screenSize.y);
    const float ratio = width / height;
    // Compares diagonals in pixels: at 440 dpi the limit is 6.9 * 440 = 3036, so 2732 x 2048,
    // about 3414, is a tablet, and its ratio of 1.33 isn't wide.
    if (Length(screenSize) > MaxPhoneDiagonal * dpi)
        return ratio > MaxNonWideTabletAspectRatio ? Tablet | WideTablet : Tablet;
    return ratio > MaxNonWidePhoneAspectRatio ? Mobile | WideMobile : Mobile;
}

AssetConfigurationType CurrentPlatformDesign() {
    if (!BuildSettings::IsMobilePlatform()) return Web;
    // Calculated at the first call on a mobile platform, so the screen must have its size by then.
    static const AssetConfigurationType design = DesignFor(engine::Screen::current().world().size(), WindowDpi);
    return design;
}

bool IsTablet() { return Has(CurrentPlatformDesign(), Tablet); }

bool IsWeb() { return Has(CurrentPlatformDesign(), Web); }

bool IsWide() { return (CurrentPlatformDesign() & (WideMobile | WideTablet | WideWeb)) != AssetConfigurationType(); }

}  // namespace game::DesignPlatformManager
