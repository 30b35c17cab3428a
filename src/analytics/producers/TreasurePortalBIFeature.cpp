/*
 * Reports the treasure portal: taps on its lobby widget through a table, and its screen on
 * entering the game state. Both need the entity that holds the portal's config and send nothing
 * without it, the widget by its condition and the screen by a check in the handler.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "contexts/TreasurePortal.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "gameflow/OnGameState.h"
#include "views/TreasurePortalButtonView.h"

namespace game {

static bool HasEvent(Contexts& contexts) { return TryGetConfig(contexts.treasurePortal()); }

// Dereferences the config entity without a check, so callers must have made sure that there is
// one.
static std::string EventId(Contexts& contexts) {
    return TryGetConfig(contexts.treasurePortal())->treasurePortalConfig().Id;
}

// Keeps two cases apart: "None" means that no source was recorded, "unknown origin" that the
// recorded one has no name here. A new source ends up in the latter until it gets a case.
static const char* Origin(GameFlowContext& gameFlow) {
    if (!gameFlow.hasSourceOfGoToAction()) return "None";
    switch (gameFlow.sourceOfGoToAction().ActionSource) {
        case ActionSource::Announcement: return "announcement";
        case ActionSource::BackToLobby: return "force";
        case ActionSource::DirectButton: return "widget";
        default: return "unknown origin";
    }
}

/// The treasure portal.
void TreasurePortalBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    const auto describe = [](Contexts& contexts) { return BIAttributes{{"event_id", EventId(contexts)}}; };
    AddEvents(events, contexts, "portal_widget",
              {{Clicked(TreasurePortalButtonViewName, TreasurePortalButtonView::TreasurePortalButton, HasEvent),
                "click", "lobby", describe}});
    // The check covers the config entity alone; collected items and current level are read from it
    // directly, so they must be present whenever the config is.
    OnGameState(events, "SendTreasurePortalScreenShowSystem", contexts, GameState::TreasurePortal, [&] {
        const TreasurePortalEntity* event = TryGetConfig(contexts.treasurePortal());
        if (event)
            ReportEvent(contexts.bI(), "portal_feature_screen", "show", Origin(contexts.gameFlow()),
                        {{"event_id", EventId(contexts)},
                         {"current_energy_amount", event->collectedItems().Amount},
                         {"current_feature_level", event->currentLevel().Level}});
    });
}

}  // namespace game
