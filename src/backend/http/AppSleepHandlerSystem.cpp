/*
 * Decides, when the app comes back to the front, whether it was away long enough for a new start.
 * The restart itself is only a change of the game state to ExitGame.
 */
#include "backend/http/AppSleepHandlerSystem.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"

namespace game {

AppSleepHandlerSystem::AppSleepHandlerSystem(Contexts& contexts, BuildPlatform platform)
    : ReactiveSystem(contexts.input(), {InputMatcher::ApplicationPause()}), _contexts(contexts), _platform(platform) {}

bool AppSleepHandlerSystem::Filter(InputEntity& entity) {
    return _platform == BuildPlatform::Android && entity.hasApplicationPause();
}

void AppSleepHandlerSystem::Execute(const Entities& entities) {
    for (InputEntity& entity : entities) {
        const ApplicationPauseComponent& pause = entity.applicationPause();
        // Going into the background decides nothing, as the time away is known only on return.
        if (pause.Value) continue;
        entity.isDontDestroy(false);
        // An absence of exactly the limit counts as too long.
        if (pause.TimeOut - pause.TimeIn >= ApplicationPauseComponent::SleepTimeLimit &&
            !_contexts.gameFlow().isApplicationHovered())
            _contexts.gameFlow().ReplaceGameState(GameState::ExitGame);
    }
}

}  // namespace game
