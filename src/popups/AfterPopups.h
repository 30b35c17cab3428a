#pragma once

#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/Ftue.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "popups/PopupRequests.h"

namespace game {

/// A rule that goes on when the player has no popup to answer any more, whether they were closed, couldn't be loaded or
/// never came.
inline void AfterPopups(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<bool()> isWaiting,
                        std::function<void()> goOn) {
    // Seconds in which the next popup may follow.
    static constexpr float patience = 1;
    auto& waited = feature.Keep<float>();
    feature.EachFrame(std::move(name), [&contexts, &waited, isWaiting = std::move(isWaiting), goOn = std::move(goOn)] {
        const bool isReady = isWaiting() && !IsPlayerAsked(contexts.popup());
        // What has happened while the game slept is only heard in the frames after it.
        waited = isReady ? waited + std::min(engine::Stage::current().clock().deltaTime(), .1f) : 0;
        if (waited < patience) return;
        waited = 0;
        goOn();
    });
}

/// A rule for what comes by itself: nobody is called away from a match, from the way there or from another popup.
/// Hints then wait for the next visit.
inline void InQuietLobby(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<bool()> isWaiting,
                         std::function<void()> show) {
    AfterPopups(
        feature, std::move(name), contexts,
        [&contexts, isWaiting = std::move(isWaiting)] { return isWaiting() && IsLobbyQuiet(contexts.gameFlow()); },
        [&contexts, show = std::move(show)] {
            contexts.ftue().isInterruptedByPlayer(true);
            show();
        });
}

}  // namespace game
