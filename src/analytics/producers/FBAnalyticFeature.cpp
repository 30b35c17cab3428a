/*
 * Watches the player's level and makes an external call for each milestone that the latest change
 * has crossed. The previous and the current level are compared, so both must be present.
 */
#include "analytics/EventType.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"

namespace game {

static constexpr struct {
    EventType Milestone;
    int Level;
} milestones[] = {{EventType::Level7, 7}, {EventType::Level12, 12}, {EventType::Level20, 20}};

/// Tells the page around the game when players reach a level. Elsewhere nobody hears of it.
void FBAnalyticFeature(ecs::Feature& events, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    events.On("FBLevelEventSystem", gameInfo, {GameInfoMatcher::PlayerLevelProgress()}, [&] {
        if (!gameInfo.hasPlayerPreviousLevel() || !gameInfo.hasPlayerLevelProgress()) return;
        // A milestone counts when it lies above the old level and not above the new one. From 6 to
        // 13 both 7 and 12 are sent; from 7 to 8 nothing is.
        const int before = gameInfo.playerPreviousLevel().Level, now = gameInfo.playerLevelProgress().Level;
        for (const auto& [milestone, level] : milestones)
            if (before < level && now >= level)
                contexts.dI().application()->ExternalCall(
                    "page.facebook.events.log",
                    "{\"eventType\": \"" + std::to_string(static_cast<int>(milestone)) + "\"}");
    });
}

}  // namespace game
