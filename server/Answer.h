#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "backend/records/Json.h"
#include "backend/requests/RequestTarget.h"

namespace game::practice {

class Player;
class PracticeServer;

/// A request being answered.
struct Call {
    PracticeServer& server;
    /// Who asks; null before the login.
    Player* player;
    std::string session = {};
};

/// Thrown instead of an answer. Code 401 ends the client's session.
struct Refusal : std::runtime_error {
    explicit Refusal(int code) : std::runtime_error("refused with code " + std::to_string(code)), code(code) {}
    int code;
};

class AnswerBase {
public:
    /// Several requests may share a path; then their methods tell them apart. Null when nobody answers it.
    static const AnswerBase* Find(std::string_view path, std::string_view method);

    AnswerBase(const AnswerBase&) = delete;
    virtual std::string Give(Call& call, const std::string& body) const = 0;

    /// Such a request must come from somebody who is signed in.
    bool needsPlayer() const { return _needsPlayer; }

protected:
    explicit AnswerBase(const RequestTarget& target, std::string_view path = {});
    ~AnswerBase() = default;

    virtual std::string method() const = 0;

private:
    std::string _path;
    bool _needsPlayer;
};

/// How the server answers one kind of request. Each feature has a file of its own with its answers:
///
///     static const Answer<GetUserWallet> wallet([](Call& call, const GetUserWallet& request) {
///         return call.player->Get<UserWallet>();
///     });
template <class TRequest>
class Answer : public AnswerBase {
public:
    using Result = typename TRequest::Answer;
    using Function = std::function<Result(Call&, const TRequest&)>;

    explicit Answer(Function give) : AnswerBase(TRequest::target), _give(std::move(give)) {}
    /// For requests to a full address: "/xp/get".
    Answer(std::string_view path, Function give) : AnswerBase(TRequest::target, path), _give(std::move(give)) {}

    std::string Give(Call& call, const std::string& body) const override {
        const auto request = ReadJson<TRequest>(body);
        if constexpr (std::is_void_v<Result>) {
            _give(call, request);
            return "{}";
        } else {
            return WriteJson(_give(call, request));
        }
    }

private:
    std::string method() const override {
        if constexpr (requires { TRequest().Method; })
            return TRequest().Method;
        else
            return {};
    }

    Function _give;
};

}  // namespace game::practice
