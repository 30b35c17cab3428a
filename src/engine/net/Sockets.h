#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct lws;
struct lws_context;

namespace engine {

class WebSocket;

/// One end of a web socket.
struct SocketConnection : std::enable_shared_from_this<SocketConnection> {
    /// Null once it is destroyed.
    WebSocket* owner = nullptr;
    /// Null before and after the connection.
    lws* handle = nullptr;
    /// Of the server.
    int port = 0;
    bool isOpen = false, isClosing = false;
    std::deque<std::string> outgoing{};
    /// The part of a text that has come so far.
    std::string incoming{};
    std::size_t sentCount = 0, receivedCount = 0;
};

/// All web sockets of one side, a server's HTTP connections included.
class Sockets {
public:
    struct Settings {
        /// Of a server; 0 takes any free one.
        int port = -1;
        /// Other machines reach the server too.
        bool isOpenToAll = false;
        std::string certificate{}, key{};
        /// Whom clients trust; empty for those whom the machine trusts.
        std::string authorities{};
        /// In bytes. Whoever sends a longer one is cut off.
        std::size_t largestText;
    };
    /// What happens to a server's connections before they are web sockets. Returns whether they shall go on.
    using Handler = std::function<bool(lws* handle, int reason, std::string_view bytes)>;

    /// Throws std::runtime_error when the port is taken.
    explicit Sockets(const Settings& settings, Handler handler = {});
    ~Sockets();

    /// Closes all connections. That is still told.
    void End();

    int port() const;
    void Connect(const std::shared_ptr<SocketConnection>& connection, const std::string& address,
                 const std::string& host, int port, const std::string& path, bool isEncrypted);
    /// What has become of one of the server's connections.
    std::shared_ptr<SocketConnection> Adopt(lws* handle);

    /// Sends and receives without waiting.
    void Move();
    /// Waits until there is something to do, at most so long.
    void Wait(double seconds);
    /// Has something told outside of the library's calls.
    void Later(std::function<void()> event) { _events.push_back(std::move(event)); }
    void Tell();

    const std::vector<std::shared_ptr<SocketConnection>>& connections() const { return _connections; }

    /// The library's way in.
    bool Handle(lws* handle, int reason, std::string_view bytes);

private:
    void LearnWhomToTrust();
    bool Write(SocketConnection& connection);
    bool Receive(SocketConnection& connection, std::string_view bytes);
    void TellClosed(SocketConnection& connection, const std::string& reason);

    Handler _handler;
    std::string _authorities;
    std::size_t _largestText = 0;
    bool _knowsWhomToTrust = false;
    lws_context* _context = nullptr;
    void* _host = nullptr;
    /// Those that the library knows.
    std::vector<std::shared_ptr<SocketConnection>> _connections;
    std::vector<std::function<void()>> _events;
};

}  // namespace engine
