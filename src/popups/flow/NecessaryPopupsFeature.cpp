#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "ecs/Systems.h"
#include "popups/LoadedPopups.h"

namespace game {

/// Those that are still on their way; without any the match goes on.
static void Await(Contexts& contexts, const std::vector<PopupAlias>& missing) {
    contexts.gameResources().ReplaceGameplayNecessariesPopups(missing);
    if (missing.empty()) contexts.gameplay().CreateEntity().isReadyToNextStepOfStartMatchFlow(true);
}

/// A match starts when the popups that may come up in it are loaded, or have failed to.
void NecessaryPopupsFeature(ecs::Feature& popups, Contexts& contexts) {
    GameResourcesContext& resources = contexts.gameResources();

    popups.On("StartLoadNecessariesGameplayPopupsSystem", contexts.gameplay(), {GameplayMatcher::StartMatchFlow()},
              [&](const GameplayEntity& match) {
                  if (match.startMatchFlow().State != StartMatchState::LoadResources) return;
                  std::vector<PopupAlias> missing = resources.gameplayNecessariesPopups().List;
                  std::erase_if(missing, [&](PopupAlias alias) { return IsPopupLoaded(contexts, alias); });
                  for (const PopupAlias alias : missing) PreloadPopup(contexts, alias);
                  Await(contexts, missing);
              });
    popups.On("CompleteLoadNecessariesGameplayPopupsSystem", contexts.cleanup(), {CleanupMatcher::LoadPopupRequest()},
              [&](const CleanupEntity& loaded) {
                  if (!resources.hasGameplayNecessariesPopups()) return;
                  std::vector<PopupAlias> missing = resources.gameplayNecessariesPopups().List;
                  if (std::erase(missing, loaded.loadPopupRequest().TargetPopup) > 0) Await(contexts, missing);
              });
}

}  // namespace game
