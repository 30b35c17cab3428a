#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/ui/Screen.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"

namespace game {

/// Fits the scenes and the frame rate to the device.
void EngineFeature(ecs::Feature& engine, Contexts& contexts) {
    engine.AtStart("ScreenSafeAreaSystem",
                   [&] { contexts.gameFlow().ReplaceScreenSafeArea(engine::Screen::current().safeArea); });
    // Phones save power unless the server asks for more.
    OnConfig(engine, "SwitchTo60FpsSystem", contexts, [&](const ConfigSignature&) {
        if (BuildSettings::IsMobilePlatform())
            contexts.dI().application()->framesPerSecond(SwitchTo60Fps(contexts.gameInfo()) ? 60 : 30);
    });
}

}  // namespace game
