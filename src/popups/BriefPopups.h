#pragma once

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

/// A rule for a popup that goes by itself. One that has gone early doesn't take the next one with it.
inline void ClosePopupAfter(ecs::Feature& feature, std::string name, Contexts& contexts, PopupAlias alias,
                            double seconds) {
    auto& closing = feature.Keep<engine::Subscription>();
    feature.On(std::move(name), contexts.popup(), {PopupMatcher::PopupShowing()},
               [&, alias, seconds](const PopupEntity& popup) {
                   if (!popup.hasPopupRequest() || popup.popupRequest().Alias != alias) return;
                   closing = engine::Stage::current().After(seconds, [&, alias] {
                       if (IsShowingNow(contexts.popup(), alias)) ClosePopup(contexts.popup(), alias);
                   });
               });
}

}  // namespace game
