/*
 * Sorts the screen into phone, tablet or web, each plain or wide, and picks the variant of an
 * object that fits. CurrentPlatformDesign answers for the running game, and the yes-or-no
 * questions read its flags. GetCorrespondingObject takes a design and the variants of one object,
 * and falls back step by step.
 */
#include "util/DesignPlatformManager.h"

#include "app/BuildSettings.h"
#include "app/IDesignConfigurable.h"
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

static bool isWideWeb = false;

static bool Has(AssetConfigurationType design, AssetConfigurationType part) { return (design & part) == part; }

AssetConfigurationType DesignFor(engine::Vector2 screenSize, float dpi) {
    // However the device is held.
    const float width = std::max(screenSize.x, screenSize.y), height = std::min(screenSize.x, screenSize.y);
    const float ratio = width / height;
    // The diagonal is compared in pixels: at 440 dpi the limit is 6.9 * 440 = 3036. A screen of
    // 2400 by 1080 has about 2632 and is a phone, and its ratio of 2.22 makes it wide.
    if (Length(screenSize) > MaxPhoneDiagonal * dpi)
        return ratio > MaxNonWideTabletAspectRatio ? Tablet | WideTablet : Tablet;
    return ratio > MaxNonWidePhoneAspectRatio ? Mobile | WideMobile : Mobile;
}

AssetConfigurationType CurrentPlatformDesign() {
    if (!BuildSettings::IsMobilePlatform()) return isWideWeb ? Web | WideWeb : Web;
    // Measured once, at the first call, so the screen must have its size by then. The web answer
    // is worked out anew each time and follows SetWideWeb.
    static const AssetConfigurationType design = DesignFor(engine::Screen::current().world().size(), WindowDpi);
    return design;
}

void SetWideWeb(bool isWide) { isWideWeb = isWide; }

bool IsTablet() { return Has(CurrentPlatformDesign(), Tablet); }

// Judged by shape alone: any tablet with a ratio of up to 1.51.
bool IsIpad() { return IsTablet() && !IsWide(); }

bool IsWeb() { return Has(CurrentPlatformDesign(), Web); }

bool IsWide() { return (CurrentPlatformDesign() & (WideMobile | WideTablet | WideWeb)) != AssetConfigurationType(); }

Variants GetAllObjectsInScene(const engine::Scene& scene) {
    Variants all;
    for (engine::SceneObject* root : scene.roots())
        for (IDesignConfigurable* object : root->GetComponentsInChildren<IDesignConfigurable>(true))
            all.push_back(object);
    return all;
}

// Goes on after the first match only to report duplicates; the first in the list is still the one
// returned.
static IDesignConfigurable* FindFirst(const Variants& variants, AssetConfigurationType usage) {
    IDesignConfigurable* found = nullptr;
    for (IDesignConfigurable* variant : variants) {
        if (!variant->AssetConfiguration().HasUsageFor(usage)) continue;
        if (found)
            engine::LogError("Two variants of '" + variant->GetDesignGroupUid() + "' serve one design");
        else
            found = variant;
    }
    return found;
}

IDesignConfigurable* GetCorrespondingObject(const Variants& variants, AssetConfigurationType design) {
    static constexpr struct {
        AssetConfigurationType wide, plain;
    } kinds[] = {{WideMobile, Mobile}, {WideTablet, Tablet}, {WideWeb, Web}};
    for (const auto& [wide, plain] : kinds) {
        if (!Has(design, wide)) continue;
        if (IDesignConfigurable* found = FindFirst(variants, wide)) return found;
        // Without a wide variant the search goes on for the plain design: WideMobile, then Mobile,
        // then Web as the last resort.
        design = plain;
        break;
    }
    if (IDesignConfigurable* found = FindFirst(variants, design)) return found;
    return FindFirst(variants, Web);
}

}  // namespace game::DesignPlatformManager
