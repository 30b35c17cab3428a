#pragma once

#include "backend/http/IRequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "util/Logger.h"

namespace game {

/// After a question that nobody has answered.
inline constexpr double SecondsToNextTry = 10;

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

/// Asks again, ten minutes long, while the server can't be reached: always the same, so that it does nothing twice.
/// Each failure is told. Ending the subscription ends the question.
template <class TRequest, class... TValues>
engine::Observable<Request<TRequest>> SendPatiently(Contexts& contexts, TRequest request,
                                                    std::function<void(std::exception_ptr)> failed = {},
                                                    const TValues&... urlValues) {
    static constexpr int Attempts = 60;
    const auto send = [=, &contexts](const engine::Observer<Request<TRequest>>& observer) {
        const auto onAnswer = [observer](const Request<TRequest>& answered) {
            observer.next(answered);
            observer.completed();
        };
        const auto onFailure = [observer](std::exception_ptr failure) { observer.failed(failure); };
        return contexts.dI().requestManager()->Send(request, urlValues...)(onAnswer, onFailure);
    };
    return engine::Observable<Request<TRequest>>(send)
        .Retry(Attempts, SecondsToNextTry, std::move(failed))
        .SwallowError();
}

/// For what the game is poorer without from then on.
template <class TRequest, class... TValues>
engine::Subscription AskPatiently(Contexts& contexts, TRequest request,
                                  std::function<void(const typename TRequest::Answer&)> use,
                                  const TValues&... urlValues) {
    const auto onAnswer = [use = std::move(use)](const Request<TRequest>& answered) {
        if (!answered.isRefused()) use(answered.Response);
    };
    return SendPatiently(contexts, std::move(request), {}, urlValues...)(onAnswer);
}

/// For what somebody waits for: hands over null if the server refuses, can't be reached or takes longer than the
/// player has patience. Then it may have been done all the same: whoever offers it again asks first how things stand.
template <class TRequest>
void AskAndWait(Contexts& contexts, TRequest request,
                std::function<void(const decltype(Request<TRequest>::Response)* answer)> use,
                std::optional<double> patience = {}) {
    const auto onAnswer = [use](const Request<TRequest>& answered) {
        use(answered.isRefused() ? nullptr : &answered.Response);
    };
    const auto onFailure = [use](std::exception_ptr failure) {
        engine::LogFailure(failure);
        use(nullptr);
    };
    const engine::Observable<Request<TRequest>> answer = contexts.dI().requestManager()->Send(std::move(request));
    (patience ? answer.Timeout(*patience) : answer)(onAnswer, onFailure).Forget();
}

/// For what the server only has to know. A fault that is worth a line of its own takes the reason as {0}.
template <class TRequest>
void Tell(Contexts& contexts, TRequest request, const char* fault = nullptr) {
    const auto onFailure = [fault](std::exception_ptr failure) {
        if (fault) Log().Error(fault, engine::WhatOf(failure));
    };
    contexts.dI().requestManager()->Send(std::move(request))([](const auto&) {}, onFailure).Forget();
}

}  // namespace game
