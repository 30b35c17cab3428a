#pragma once

#include "backend/Ask.h"
#include "engine/Log.h"

namespace game {

/// How the log tells that a request has brought nothing.
struct EventRequestFaults {
    const char* Refused;
    /// Before the reason.
    const char* Lost;
    /// An answer must say that it is good; otherwise it needn't say anything.
    bool needsOk = false;
};

/// Hands over null if the server refuses or can't be reached. Only in the second case it's worth asking again.
template <class TRequest>
void AskForEvent(
    Contexts& contexts, TRequest request, const EventRequestFaults& faults,
    std::function<void(std::shared_ptr<typename TRequest::Answer>)> use, std::function<void()> ifUnanswered = [] {}) {
    const auto onAnswer = [=](const Request<TRequest>& answered) {
        const bool isGood = !answered.isRefused() && (!faults.needsOk || answered.Status.Status == "ok");
        if (!isGood) engine::LogError(faults.Refused);
        use(isGood ? std::make_shared<typename TRequest::Answer>(answered.Response) : nullptr);
    };
    const auto onFailure = [=](std::exception_ptr failure) {
        engine::LogError(faults.Lost + engine::WhatOf(failure));
        use(nullptr);
        ifUnanswered();
    };
    contexts.dI().requestManager()->Send(std::move(request))(onAnswer, onFailure).Forget();
}

}  // namespace game
