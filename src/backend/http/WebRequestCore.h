#pragma once

#include <exception>
#include <stdexcept>
#include <string>

#include "engine/net/Http.h"
#include "engine/rx/Observable.h"

namespace game {

class Contexts;

/// Why a request has no answer. Neither its address nor its message has the query, which may hold the session.
struct NetworkErrorException : std::runtime_error {
    NetworkErrorException(std::string url, const std::string& text, int statusCode)
        : std::runtime_error(text), Url(std::move(url)), StatusCode(statusCode) {}

    std::string Url;
    /// 0 without an answer.
    int StatusCode;
};

/// The purpose says what can't be done with the url: "load data from", for instance.
NetworkErrorException ErrorOf(const char* purpose, const std::string& url, const engine::HttpAnswer& answer);

/// The network of a hotel or a train answers in the server's place, with a page to log in on. That is no answer.
bool IsWebPage(const engine::HttpAnswer& answer);

/// Whether the server has said nothing, or nothing that can be read. Then it may have done what it was asked for.
bool IsUnanswered(std::exception_ptr failure);

class IWebRequestCore {
public:
    virtual ~IWebRequestCore() = default;

    /// Whoever listens has the request sent, and hears the text of its answer or a NetworkErrorException.
    virtual engine::Observable<std::string> Send(engine::HttpRequest request) = 0;
};

/// Sends a request up to three times, byte by byte the same.
class WebRequestCore : public IWebRequestCore {
public:
    explicit WebRequestCore(Contexts& contexts) : _contexts(contexts) {}

    engine::Observable<std::string> Send(engine::HttpRequest request) override;

private:
    void OnError(std::exception_ptr failure);

    Contexts& _contexts;
};

}  // namespace game
