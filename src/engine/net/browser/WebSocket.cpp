/*
 * Carries WebSocket over the browser's own sockets, which both sides know by a number. Calls go
 * out through the imported C functions, and the browser answers through the exported TellSocket
 * functions. Texts wait in the connection's queue until it is open, and reports wait in Sockets
 * until the owner is told. A connection stays in the map from its construction until the browser
 * reports its end.
 */
#include "engine/net/WebSocket.h"

#include <emscripten/emscripten.h>

#include <map>

#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "engine/net/Sockets.h"

extern "C" {
void OpenSocket(int number, const char* address);
void SendText(int number, const char* text);
void CloseSocket(int number);
}

namespace engine {
namespace {

struct Known {
    std::shared_ptr<SocketConnection> connection;
    Sockets& sockets;
};

/// By the numbers that the browser knows them by.
std::map<int, Known>& Connections() {
    static std::map<int, Known> connections;
    return connections;
}

void SendWaiting(int number, SocketConnection& connection) {
    // Texts sent before the opening stay queued; TellSocketOpened comes back here and sends them
    // in order.
    if (!connection.isOpen) return;
    for (; !connection.outgoing.empty(); connection.outgoing.pop_front())
        SendText(number, connection.outgoing.front().c_str());
    // Closing waits until the queue is empty, so texts sent before Close still go out.
    if (connection.isClosing) CloseSocket(number);
}

/// What the browser tells comes between two frames; the owner hears of it in the next one.
template <class... TValues>
void Tell(int number, std::function<void(TValues...)> WebSocket::*listener, std::type_identity_t<TValues>... values) {
    const Known& known = Connections().at(number);
    // The shared pointer and the values are copied, so the listener can still be told after the
    // entry is erased.
    known.sockets.Later([connection = known.connection, listener, values...] {
        if (!connection->owner) return;
        if (const auto told = connection->owner->*listener) told(values...);
    });
}

}  // namespace

/// Its port is its number.
WebSocket::WebSocket(const std::string& url) : _connection(std::make_shared<SocketConnection>()) {
    static int last = 0;
    auto& sockets = Network::current()._sockets;
    if (!sockets) sockets = std::make_unique<Sockets>(Sockets::Settings{.largestText = 0});
    _connection->owner = this;
    _connection->port = ++last;
    // The entry must be there before the socket opens, as the reports look their number up with
    // at(), which throws for an unknown one.
    Connections().emplace(last, Known{_connection, *sockets});
    OpenSocket(last, url.c_str());
}

void WebSocket::Send(std::string text) {
    if (_connection->isClosing) return;
    _connection->outgoing.push_back(std::move(text));
    SendWaiting(_connection->port, *_connection);
}

void WebSocket::Close() {
    _connection->isClosing = true;
    SendWaiting(_connection->port, *_connection);
}

}  // namespace engine

using namespace engine;

extern "C" {

EMSCRIPTEN_KEEPALIVE void TellSocketOpened(int number) {
    SocketConnection& connection = *Connections().at(number).connection;
    connection.isOpen = true;
    SendWaiting(number, connection);
    Tell(number, &WebSocket::onOpened);
}

EMSCRIPTEN_KEEPALIVE void TellSocketText(int number, const char* text) {
    Tell<const std::string&>(number, &WebSocket::onText, std::string(text));
}

EMSCRIPTEN_KEEPALIVE void TellSocketClosed(int number, const char* reason) {
    Connections().at(number).connection->isOpen = false;
    Tell<const std::string&>(number, &WebSocket::onClosed, std::string(reason));
    // Comes last, because Tell still looks the number up.
    Connections().erase(number);
}

}  // extern "C"
