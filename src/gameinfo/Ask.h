#pragma once

#include "backend/http/IRequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"

namespace game {

/// For what the game can do without: hands over the answer if the server gives one. The log tells of failures.
template <class TRequest, class... TValues>
void Ask(Contexts& contexts, TRequest request, std::function<void(const typename TRequest::Answer&)> use,
         const TValues&... urlValues) {
    const auto onAnswer = [use = std::move(use)](const Request<TRequest>& answered) {
        if (!answered.isRefused()) use(answered.Response);
    };
    IRequestManager& requests = *contexts.dI().requestManager();
    requests.Send(std::move(request), urlValues...).SwallowError()(onAnswer).Forget();
}

/// For what the server only has to know.
template <class TRequest>
void Tell(Contexts& contexts, TRequest request) {
    contexts.dI().requestManager()->Send(std::move(request)).SwallowError()([](const auto&) {}).Forget();
}

}  // namespace game
