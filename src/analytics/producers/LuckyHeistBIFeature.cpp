/*
 * Reports clicks on the two heist widgets, in the lobby and in gameplay, and the heist screen when
 * its state is entered. The details come from the configuration in the heist context, which may
 * not have arrived yet. Both paths therefore check for it before they read it: the rows through
 * IsIn, the screen in ReportScreen.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistLevelConfigurationResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "contexts/GameFlow.h"
#include "contexts/Heist.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "views/HeistButtonView.h"
#include "views/HeistGameplayWidgetView.h"

namespace game {

// Dereferences the response without a check, so callers must first make sure that
// hasConfigResponse holds.
static const LuckyHeistConfigurationResponse& Event(Contexts& contexts) {
    return *contexts.heist().configResponse().Value->Configuration;
}

static BIAttributes DescribeDynamites(Contexts& contexts) {
    const LuckyHeistConfigurationResponse& event = Event(contexts);
    return {{"current_energy_amount", event.CollectedItems},
            {"energy_next_level", event.TargetItemsAmount},
            {"event_id", event.ID}};
}

// Holds only with a configuration present, which is what allows DescribeDynamites to run for the
// row. The state is captured by value because the condition outlives this call.
static Condition IsIn(GameState state) {
    return [state](Contexts& contexts) {
        return contexts.heist().hasConfigResponse() && IsIn(contexts.gameFlow(), state);
    };
}

static void ReportScreen(Contexts& contexts) {
    // The level configuration is a pointer of its own and may be null even when the response is
    // there.
    if (!contexts.heist().hasConfigResponse() || !Event(contexts).LevelConfiguration) return;
    const LuckyHeistLevelConfigurationResponse& level = *Event(contexts).LevelConfiguration;
    const bool isLocked = level.State == LuckyHeistState::Locked;
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Only BackToLobby counts as "force"; a missing source or a different one is reported as
    // "widget".
    const bool isForced =
        gameFlow.hasSourceOfGoToAction() && gameFlow.sourceOfGoToAction().ActionSource == ActionSource::BackToLobby;
    BIAttributes attributes{{"origin", isForced ? "force" : "widget"},
                            {"door_state", isLocked ? "locked" : "opened"},
                            {"current_level", level.Level}};
    attributes.Add(DescribeDynamites(contexts));
    // The lock decides two values together: a locked level gives "main_screen" with the door
    // "locked", and any other state gives "minigame" with "opened".
    ReportEvent(contexts.bI(), "heist_feature_screen", "show", isLocked ? "main_screen" : "minigame", attributes);
}

/// The heist.
void LuckyHeistBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(
        events, contexts, "heist_widget",
        {
            {Clicked(HeistButtonViewName, HeistButtonView::HeistButton, IsIn(GameState::Lobby)), "click", "lobby",
             DescribeDynamites},
            {Clicked(HeistGameplayWidgetViewName, HeistGameplayWidgetView::HeistWidget, IsIn(GameState::Gameplay)),
             "click", "gameplay", DescribeDynamites},
        });
    OnGameState(events, "SendLuckyHeistScreenShowSystem", contexts, GameState::LuckyHeist,
                [&] { ReportScreen(contexts); });
}

}  // namespace game
