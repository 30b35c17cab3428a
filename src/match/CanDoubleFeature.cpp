#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"

namespace game {

/// Learns whether the player may double. Comes before the turn starts, or the dice would roll by themselves.
void CanDoubleFeature(ecs::Feature& canDouble, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    canDouble.On("DoubleOfferCanDoubleHandleSystem", contexts.backend(), {BackendMatcher::GameplayCanDouble()},
                 [&](const BackendEntity& event) {
                     const auto [isAllowed, isPrompt] = event.gameplayCanDouble();
                     if (gameplay.hasMatching()) gameplay.ReplaceCanDouble(isAllowed, isPrompt);
                 });
}

}  // namespace game
