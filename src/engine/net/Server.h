#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"

struct lws;

namespace engine {

class Sockets;
struct Traffic;

/// Answers HTTP requests and web sockets on one port.
class Server {
public:
    struct Settings {
        /// 0 takes any free one.
        int port = 0;
        /// Other machines reach it too.
        bool isOpenToAll = false;
        /// Files; with them the server speaks only encrypted.
        std::string certificate{}, key{};
        /// In bytes, of a body and of a web socket's text. Whoever sends more is cut off.
        std::size_t largestRequest = 16 << 20;
    };
    using Answer = std::function<void(HttpAnswer)>;

    /// Throws std::runtime_error when the port is taken.
    explicit Server(Settings settings);
    ~Server();

    int port() const { return _settings.port; }
    /// "http://127.0.0.1:8080"
    std::string url() const;
    /// The same as the sender of a request knows it: "http://192.168.1.5:8080".
    std::string UrlFor(const HttpRequest& request) const;

    /// The url of a request is its path and query. The answer may be given at any later time. Without it, files are
    /// given out.
    std::function<void(const HttpRequest&, Answer)> onRequest;
    std::function<void(const HttpRequest&, std::unique_ptr<WebSocket>)> onSocket;
    /// The files of the folder have the address "/path/...".
    void AddFolder(const std::string& path, const std::string& folder);
    /// The answer with the file that a request asks for, or none.
    std::optional<HttpAnswer> FindFile(const HttpRequest& request) const;

    /// Does what there is to do, without waiting.
    void Run();
    /// Waits until there is something to do, at most so long.
    void Wait(double seconds);

    /// As if its cable were cut: all connections end, and none comes about.
    void isReachable(bool value);
    Traffic traffic() const;

private:
    struct Exchange;

    std::string Scheme() const { return _settings.certificate.empty() ? "http://" : "https://"; }
    void Open();
    bool OnEvent(lws* handle, int reason, std::string_view bytes);
    void Handle(const std::shared_ptr<Exchange>& exchange);

    Settings _settings;
    std::map<std::string, std::string> _folders;
    std::map<lws*, std::shared_ptr<Exchange>> _exchanges;
    std::unique_ptr<Sockets> _sockets;
};

}  // namespace engine
