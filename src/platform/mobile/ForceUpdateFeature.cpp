#include "app/Features.h"
#include "backend/records/Custom.h"
#include "backend/records/CustomInitInfo.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"

namespace game {

/// Leads whose game is too old to the new version, as often as they want.
void ForceUpdateFeature(ecs::Feature& update, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    update.On("MobileForceUpdateActionSystem", gameFlow, {GameFlowMatcher::ForceUpdate()}, [&] {
        gameFlow.isForceUpdate(false);
        GameInfoContext& gameInfo = contexts.gameInfo();
        if (gameInfo.hasCustomInitInfo() && gameInfo.customInitInfo().Info->Custom)
            contexts.input().CreateEntity().AddApplicationOpenUrl(gameInfo.customInitInfo().Info->Custom->AppUrl);
    });
}

}  // namespace game
