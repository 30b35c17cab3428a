#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

class HttpCall;

/// A connection on which both ends send texts whenever they like. What it tells comes in a later frame, never inside a
/// call. Destroying it closes it, and nothing is told any more.
class WebSocket {
public:
    /// "ws://host:port/path?query", or "wss://..." for an encrypted one.
    explicit WebSocket(const std::string& url);
    WebSocket(const WebSocket&) = delete;
    ~WebSocket();

    std::function<void()> onOpened;
    std::function<void(const std::string& text)> onText;
    /// The last thing told, also when the connection doesn't come about.
    std::function<void(const std::string& reason)> onClosed;

    /// What is sent before it is open goes out then.
    void Send(std::string text);
    /// After all that was sent.
    void Close();

private:
    friend class Server;

    explicit WebSocket(std::shared_ptr<struct SocketConnection> connection);

    std::shared_ptr<SocketConnection> _connection;
    /// Finds out where the other end is.
    std::unique_ptr<HttpCall> _search;
};

}  // namespace engine
