#pragma once

#include <memory>

#include "backend/Ask.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "contexts/WebService.h"
#include "engine/scene/Stage.h"
#include "popups/Bubbles.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// Has the server do what the player has decided, who waits for it behind a popup and hears that it is done. Whatever
/// else comes of it, update asks the server how things stand. It may have been done all the same.
///
/// Nobody waits longer than some seconds; leave closes what couldn't be left otherwise. One decision is under way at a
/// time, so that tapping again does nothing twice: then this returns false.
template <class TRequest>
bool Decide(Contexts& contexts, TRequest request,
            std::function<void(const decltype(Request<TRequest>::Response)& answer)> done, std::function<void()> update,
            std::function<void()> leave = {}) {
    PopupContext& popups = contexts.popup();
    const auto sayLater = [&popups, leave] {
        if (leave) leave();
        ShowInfoBubble(popups, "No answer yet. Please look again in a minute.");
    };
    if (IsShowingNowOrPending(popups, GamePopup::Waiting)) return false;
    if (contexts.webService().isDecisionUnderWay()) return sayLater(), false;
    contexts.webService().isDecisionUnderWay(true);
    ShowWaiting(popups, true);
    const auto isAwaited = std::make_shared<bool>(true);
    const auto letGo = [&popups, isAwaited] {
        if (*isAwaited) ShowWaiting(popups, false);
        return std::exchange(*isAwaited, false);
    };
    const auto giveUp = [=, &contexts] {
        // A game that has started over meanwhile knows nothing of it.
        if (contexts.webService().isDecisionUnderWay() && letGo()) sayLater();
    };
    engine::Stage::current().After(SecondsToWait, giveUp).Forget();
    AskAndWait(contexts, std::move(request), [=, &contexts](const auto* answer) {
        contexts.webService().isDecisionUnderWay(false);
        const bool isInTime = letGo();
        if (isInTime && answer) return done(*answer);
        if (isInTime) ShowFailureBubble(contexts.popup());
        update();
    });
    return true;
}

}  // namespace game
