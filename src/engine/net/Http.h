#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

/// Names and values in their order; a name may come more than once.
using HttpFields = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string url;
    /// CONNECT only finds out whether and where somebody listens.
    std::string method = "GET";
    HttpFields headers{};
    std::string body{};
    /// Seconds in which nothing comes, and for the connection alone; 0 stands for those of the network.
    double timeout = 0, connectTimeout = 0;
};

/// How a request ended, and what was answered.
struct HttpAnswer {
    enum class State { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

    State state = State::Finished;
    /// Why there is no answer, for people.
    std::string error{};

    /// 0 without an answer.
    int status = 0;
    /// "Not Found"
    std::string message{};
    HttpFields headers{};
    std::string body{};
    /// Of the machine that was asked: "93.184.216.34".
    std::string address{};

    bool isSuccess() const { return (status >= 200 && status < 300) || status == 304; }
    /// All values of a header, whatever the case of its name.
    std::vector<std::string> HeaderValues(const std::string& name) const;
};

/// "name=value&name=value", as the body of a form.
std::string FormText(const HttpFields& fields);

/// A request on its way. Its answer is told once, in a later frame. Nothing is told any more when this is destroyed.
class HttpCall {
public:
    using Answered = std::function<void(const HttpAnswer&)>;
    /// From 0 to 1, with everything that comes. Without an announced length it never gets there.
    using Progress = std::function<void(float share)>;

    HttpCall(HttpRequest request, Answered answered, Progress progress = {});
    HttpCall(const HttpCall&) = delete;
    ~HttpCall();

    /// The answer is then that it was aborted.
    void Abort();

private:
    std::shared_ptr<struct HttpTransfer> _transfer;
};

}  // namespace engine
