#pragma once

#include "backend/http/IRequestManager.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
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
    const auto fail = [&contexts] {
        ShowWaiting(contexts.popup(), false);
        ShowFailureBubble(contexts.popup());
        contexts.challenge().isPerformChallengeRequest(true);
    };
    const auto onAnswer = [&contexts, fail, done = std::move(done)](const Request<TRequest>& answered) {
        if (answered.isRefused()) return fail();
        ShowWaiting(contexts.popup(), false);
        done();
    };
    contexts.dI().requestManager()->Send(TRequest())(onAnswer, [fail](std::exception_ptr) { fail(); }).Forget();
}

}  // namespace game
