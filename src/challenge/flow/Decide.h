#pragma once

#include "backend/Ask.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "popups/Bubbles.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// Has the server do what the player has decided, and goes on only when it has. Otherwise everything stays as it is for
/// another try, unless what the server knows shows that it had been done before its answer got lost.
template <class TRequest>
void Decide(Contexts& contexts, std::function<void()> done) {
    if (IsShowingNowOrPending(contexts.popup(), GamePopup::Waiting)) return;
    ShowWaiting(contexts.popup(), true);
    AskAndWait(contexts, TRequest(), [&contexts, done = std::move(done)](bool isDone) {
        ShowWaiting(contexts.popup(), false);
        if (isDone) return done();
        ShowFailureBubble(contexts.popup());
        contexts.challenge().isPerformChallengeRequest(true);
    });
}

}  // namespace game
