#pragma once

#include "backend/http/RequestBase.h"
#include "engine/rx/Observable.h"

namespace game {

/// Then whoever can do nothing else meanwhile is free again. The request goes on, and the coins that it moves count.
inline constexpr double SecondsToWait = 10;

/// Sends requests to the server. Whoever listens hears of the answer in a later frame, or why there is none:
///
///     _requests.Send(GetXPRequest())([this](const Request<GetXPRequest>& request) {
///         Show(request.Response.XPAmount);
///     });
class IRequestManager {
public:
    virtual ~IRequestManager() = default;

    /// The values take the places in the request's address, if it has any.
    template <class TRequest, class... TValues>
    engine::Observable<Request<TRequest>> Send(TRequest data, const TValues&... urlValues) {
        const auto request = std::make_shared<Request<TRequest>>(std::move(data), urlValues...);
        const auto answered = [request](const engine::rx::Value&) -> engine::rx::Value { return request; };
        return engine::Observable<Request<TRequest>>(SendRequest(request).stream().Map(answered));
    }

    /// Says when the answer is in the request.
    virtual engine::Observable<engine::Unit> SendRequest(std::shared_ptr<RequestBase> request) = 0;
    /// So many requests are under way at once.
    virtual void SetQueueSize(int size) = 0;
};

}  // namespace game
