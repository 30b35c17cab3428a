#pragma once

#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

/// A rule that goes on when the player has no popup to answer any more, whether they were closed, couldn't be loaded or
/// never came.
inline void AfterPopups(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<bool()> isWaiting,
                        std::function<void()> goOn) {
    // Seconds in which the next popup may follow.
    static constexpr double patience = 1;
    auto& end = feature.Keep<double>();
    feature.EachFrame(std::move(name), [&contexts, &end, isWaiting = std::move(isWaiting), goOn = std::move(goOn)] {
        const double now = engine::Stage::current().clock().time();
        const bool isReady = isWaiting() && !IsShowingNowOrPending(contexts.popup(), PopupAlias::Any);
        if (isReady && now < end) return;
        if (isReady) goOn();
        end = now + patience;
    });
}

}  // namespace game
