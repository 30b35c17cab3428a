/*
 * Gives the game its end of a web socket, whose state lives in a shared SocketConnection. A client
 * first has an HttpCall find the address and then connects through the network's Sockets; a
 * server's connection comes ready made. Send and Close only change the queue and a flag, and
 * Sockets::Write carries them out.
 */
#include "engine/net/WebSocket.h"

#include <libwebsockets.h>

#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "engine/net/Sockets.h"

namespace engine {

WebSocket::WebSocket(std::shared_ptr<SocketConnection> connection) : _connection(std::move(connection)) {
    _connection->owner = this;
}

WebSocket::WebSocket(const std::string& url) : WebSocket(std::make_shared<SocketConnection>()) {
    const bool isEncrypted = url.starts_with("wss:");
    const std::size_t start = url.find("://") + 3;
    const std::size_t end = std::min(url.find_first_of("/?", start), url.size());
    std::string host = url.substr(start, end - start);
    int port = isEncrypted ? 443 : 80;
    if (const auto colon = host.rfind(':'); colon != host.npos) {
        port = std::atoi(host.c_str() + colon + 1);
        host.resize(colon);
    }
    const std::string path = (end < url.size() && url[end] == '/' ? "" : "/") + url.substr(end);

    // The library would look up the host's address on its own, but the game would stand still until it has it.
    _search = std::make_unique<HttpCall>(
        HttpRequest{"http://" + host + ':' + std::to_string(port), "CONNECT"}, [=, this](const HttpAnswer& answer) {
            if (answer.state != HttpAnswer::State::Finished) {
                // A copy, because the callback may destroy this WebSocket.
                if (const auto told = onClosed) told(answer.error);
                return;
            }
            // Made for the first web socket and then shared, so later changes to these settings
            // don't reach it.
            auto& sockets = Network::current()._sockets;
            if (const NetworkSettings& settings = Network::current().settings; !sockets)
                sockets = std::make_unique<Sockets>(
                    Sockets::Settings{.authorities = settings.certificates, .largestText = settings.largestAnswer});
            sockets->Connect(_connection, answer.address, host, port, path, isEncrypted);
        });
}

void WebSocket::Send(std::string text) {
    // After Close nothing more is taken, or the queue might never run empty.
    if (_connection->isClosing) return;
    _connection->outgoing.push_back(std::move(text));
    ++_connection->sentCount;
    if (_connection->isOpen) lws_callback_on_writable(_connection->handle);
}

void WebSocket::Close() {
    _connection->isClosing = true;
    // Before the opening the flag alone is enough, as Sockets asks for a write once the connection
    // is open.
    if (_connection->isOpen) lws_callback_on_writable(_connection->handle);
}

}  // namespace engine
