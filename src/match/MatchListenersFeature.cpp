/*
 * Sets up one notifying system for each kind of match data that views listen to, and adds it to
 * the feature passed in. Each call pairs a listener component with the data component it is told
 * about, and names the context that holds the data. Nothing is told to a view during the call
 * itself.
 */
#include "app/Features.h"
#include "app/Listeners.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"

namespace game {

/// Tells the views of the match what has changed.
void MatchListenersFeature(ecs::Feature& listeners, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    GameResourcesContext& resources = contexts.gameResources();

    // The first type is the listener's component, the second the data; swapping them would watch
    // the wrong one.
    TellListeners<MatchListenerComponent, MatchComponent>(listeners, "NotifyMatchListenersSystem", contexts, gameplay);
    TellListeners<DiceDropListenerComponent, DiceDropComponent>(listeners, "NotifyDiceDropListenersSystem", contexts,
                                                                gameplay);
    // The board resources and the level icon are watched in the resources context, unlike the
    // other data here.
    TellListeners<BoardResourcesListenerComponent, BoardResourcesComponent>(
        listeners, "NotifyBoardResourcesListenersSystem", contexts, resources);
    TellListeners<LevelIconResourceListenerComponent, LevelIconResourceComponent>(
        listeners, "NotifyLevelIconResourcesListenersSystem", contexts, resources);
    TellListeners<PipCounterListenerComponent, PipCounterComponent>(listeners, "NotifyPipCounterListenersSystem",
                                                                    contexts, gameplay);
    TellListeners<GameplayLevelInfoListenerComponent, LevelInfoComponent>(
        listeners, "NotifyGameplayLevelInfoListenersSystem", contexts, gameplay);
    TellListeners<InGameMenuListenerComponent, GameMenuComponent>(listeners, "NotifyGameplayMenuListenersSystem",
                                                                  contexts, gameplay);
}

}  // namespace game
