#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "backend/records/Json.h"

namespace game::practice {

class HubClient;

class HubAnswerBase {
public:
    /// Null when nobody answers it.
    static const HubAnswerBase* Find(const std::string& hub, const std::string& method);

    HubAnswerBase(const HubAnswerBase&) = delete;
    /// Takes the argument and gives the result, both as JSON.
    virtual std::string Give(HubClient& client, const std::string& argument) const = 0;

protected:
    HubAnswerBase(std::string_view hub, std::string_view method);
    ~HubAnswerBase() = default;
};

/// How the server answers one call of a hub. A client that hears nothing calls again, but that comes here only if the
/// server was started anew meanwhile. They stand in the files of their features, beside the answers to requests:
///
///     static const HubAnswer<PingTO, Pong> ping("GameplayHub", "Ping", [](HubClient& client, const PingTO& sent) {
///         return Pong{UtcNow().milliseconds};
///     });
///
/// A call without an argument takes an EmptyObject, one without a result gives void.
template <class TArgument, class TResult>
class HubAnswer : public HubAnswerBase {
public:
    using Function = std::function<TResult(HubClient&, const TArgument&)>;

    HubAnswer(std::string_view hub, std::string_view method, Function give)
        : HubAnswerBase(hub, method), _give(std::move(give)) {}

    std::string Give(HubClient& client, const std::string& argument) const override {
        const auto sent = ReadJson<TArgument>(argument);
        if constexpr (std::is_void_v<TResult>) {
            _give(client, sent);
            return "{}";
        } else {
            return WriteJson(_give(client, sent));
        }
    }

private:
    Function _give;
};

}  // namespace game::practice
