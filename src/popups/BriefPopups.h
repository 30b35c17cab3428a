#pragma once

#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

/// A rule for a popup that goes by itself. One that has gone early doesn't take the next one with it.
inline void ClosePopupAfter(ecs::Feature& feature, std::string name, Contexts& contexts, PopupAlias alias,
                            double seconds) {
    auto& closing = feature.Keep<engine::Subscription>();
    OnPopupOpened(feature, std::move(name), contexts, {alias}, [&, alias, seconds] {
        closing = engine::Stage::current().After(seconds, [&, alias] {
            if (IsShowingNow(contexts.popup(), alias)) ClosePopup(contexts.popup(), alias);
        });
    });
}

}  // namespace game
