#pragma once

#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

/// A rule for a popup that goes by itself. Whoever has more to do then closes it in the handler.
inline void ClosePopupAfter(ecs::Feature& feature, std::string name, Contexts& contexts, PopupAlias alias,
                            double seconds, std::function<void()> handler = {}) {
    if (!handler) handler = [&contexts, alias] { ClosePopup(contexts.popup(), alias); };
    auto& closing = feature.Keep<engine::Subscription>();
    OnPopupOpened(feature, std::move(name), contexts, {alias}, [&closing, seconds, handler = std::move(handler)] {
        closing = engine::Stage::current().After(seconds, handler);
    });
}

}  // namespace game
