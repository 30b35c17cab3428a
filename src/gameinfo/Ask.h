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

/// For what somebody waits for: hands over null if the server refuses or can't be reached.
template <class TRequest>
void AskAndWait(Contexts& contexts, TRequest request,
                std::function<void(std::shared_ptr<typename TRequest::Answer>)> use) {
    const auto onAnswer = [use](const Request<TRequest>& answered) {
        use(answered.isRefused() ? nullptr : std::make_shared<typename TRequest::Answer>(answered.Response));
    };
    const auto onFailure = [use](std::exception_ptr failure) {
        engine::LogFailure(failure);
        use(nullptr);
    };
    contexts.dI().requestManager()->Send(std::move(request))(onAnswer, onFailure).Forget();
}

/// For what the server only has to know.
template <class TRequest>
void Tell(Contexts& contexts, TRequest request) {
    contexts.dI().requestManager()->Send(std::move(request)).SwallowError()([](const auto&) {}).Forget();
}

}  // namespace game
