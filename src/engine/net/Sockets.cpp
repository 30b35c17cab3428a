/*
 * Drives the web sockets of one side through a libwebsockets context, and passes a server's HTTP
 * callbacks on to its handler. The library calls OnEvent, which finds the Sockets in the context
 * and hands over to Handle. A raw pointer in each web socket's handle leads to its
 * SocketConnection, and _connections keeps that alive for as long as the library knows it. What
 * happens is queued with Later and reaches the owner in Tell, which may be after the WebSocket is
 * gone, so each event checks the owner first.
 */
#include "engine/net/Sockets.h"

#include <libwebsockets.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/net/WebSocket.h"

namespace engine {

/// A copy is called: what it does may destroy the one that held it.
template <class... T>
static void Call(std::function<void(T...)> told, const std::type_identity_t<T>&... what) {
    // T is taken from the callback alone; type_identity_t keeps the arguments out of it, which
    // would otherwise suggest another type for a reference.
    if (told) told(what...);
}

static int OnEvent(lws* handle, lws_callback_reasons reason, void*, void* bytes, std::size_t length) {
    auto& sockets = *static_cast<Sockets*>(lws_context_user(lws_get_context(handle)));
    // Some callbacks come without bytes, so the length counts only with a pointer. -1 has the
    // library close the connection.
    return sockets.Handle(handle, reason, {static_cast<const char*>(bytes), bytes ? length : 0}) ? 0 : -1;
}

Sockets::Sockets(const Settings& settings, Handler handler)
    : _handler(std::move(handler)), _authorities(settings.authorities), _largestText(settings.largestText) {
    // Static because the library keeps the pointer, and the empty entry ends the list. Connect
    // names "texts" again. A text longer than the 65536 bytes of the buffer comes in pieces, which
    // Receive joins.
    static const lws_protocols protocols[] = {{"texts", OnEvent, 0, 65536, 0, nullptr, 0}, {}};
    lws_set_log_level(0, nullptr);

    lws_context_creation_info info{};
    info.options = LWS_SERVER_OPTION_EXPLICIT_VHOSTS | LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
    info.user = this;
    info.port = CONTEXT_PORT_NO_LISTEN;
    info.fd_limit_per_thread = 1024;
    _context = lws_create_context(&info);
    if (!_context) throw std::runtime_error("Web sockets can't be had.");

    info.options = 0;
    info.protocols = protocols;
    info.vhost_name = "all";
    info.alpn = "http/1.1";
    // The default of -1 is for clients, whose side listens nowhere.
    if (settings.port >= 0) {
        info.port = settings.port;
        if (!settings.isOpenToAll) info.iface = "127.0.0.1";
        // Otherwise the library takes the address for one of IPv6, and listens to the whole network.
        info.options |= LWS_SERVER_OPTION_DISABLE_IPV6;
    }
    if (!settings.certificate.empty()) {
        info.options |= LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT | LWS_SERVER_OPTION_DISABLE_OS_CA_CERTS;
        info.ssl_cert_filepath = settings.certificate.c_str();
        info.ssl_private_key_filepath = settings.key.c_str();
    }
    lws_vhost* host = lws_create_vhost(_context, &info);
    // A host alone doesn't prove that the port was had, so the port is asked for too. The
    // destructor doesn't run after a throw here, so the context must be destroyed first.
    if (!host || (settings.port >= 0 && lws_get_vhost_listen_port(host) <= 0)) {
        lws_context_destroy(_context);
        throw std::runtime_error("Port " + std::to_string(settings.port) + " can't be had.");
    }
    _host = host;
}

Sockets::~Sockets() { End(); }

// Destroying the context reports each closing through TellClosed, which only queues it; Tell has
// to follow if anyone is to hear. Calling End twice does no harm, but Connect, Move, Wait and
// port() need what is gone.
void Sockets::End() {
    if (_context) lws_context_destroy(std::exchange(_context, nullptr));
}

int Sockets::port() const { return lws_get_vhost_listen_port(static_cast<lws_vhost*>(_host)); }

/// Reading the certificates of all authorities takes as long as a frame, so only who needs them has them.
void Sockets::LearnWhomToTrust() {
    if (std::exchange(_knowsWhomToTrust, true)) return;
    lws_context_creation_info info{};
    info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
    if (!_authorities.empty()) info.client_ssl_ca_filepath = _authorities.c_str();
    lws_init_vhost_client_ssl(&info, static_cast<lws_vhost*>(_host));
}

void Sockets::Connect(const std::shared_ptr<SocketConnection>& connection, const std::string& address,
                      const std::string& host, int port, const std::string& path, bool isEncrypted) {
    if (isEncrypted) LearnWhomToTrust();
    const std::string hostAndPort = host + ':' + std::to_string(port);
    lws_client_connect_info info{};
    info.context = _context;
    info.vhost = static_cast<lws_vhost*>(_host);
    info.address = address.c_str();
    info.port = port;
    info.path = path.c_str();
    info.host = hostAndPort.c_str();
    info.local_protocol_name = "texts";
    info.ssl_connection = isEncrypted ? LCCSCF_USE_SSL : 0;
    // A bare pointer, which is why _connections must hold the connection as long as the library
    // may call.
    info.opaque_user_data = connection.get();
    // The library puts the handle here itself, so callbacks inside the call below find it set.
    info.pwsi = &connection->handle;
    connection->port = port;
    // Must come before the call: a failure told inside it takes the connection out again, and that
    // shows below that it needn't be told twice.
    _connections.push_back(connection);
    // Most failures, but not all, are told inside the call.
    if (!lws_client_connect_via_info(&info) && std::ranges::count(_connections, connection))
        TellClosed(*connection, "No connection came about.");
}

// Must be called when the connection is established, as later callbacks take the connection from
// the handle. It has no owner until a WebSocket is made for it.
std::shared_ptr<SocketConnection> Sockets::Adopt(lws* handle) {
    const auto connection = _connections.emplace_back(new SocketConnection);
    connection->handle = handle;
    connection->isOpen = true;
    lws_set_opaque_user_data(handle, connection.get());
    return connection;
}

void Sockets::Move() { lws_service(_context, -1); }

void Sockets::Wait(double seconds) {
    lws_sorted_usec_list_t alarm{};
    // The alarm does nothing but end the wait in time: 0.5 seconds become 500001 microseconds, and
    // 0 still gives 1. It lives on the stack, so it must be cancelled before returning.
    lws_sul_schedule(
        _context, 0, &alarm, [](lws_sorted_usec_list_t*) {}, static_cast<lws_usec_t>(seconds * 1e6) + 1);
    lws_service(_context, 0);
    lws_sul_cancel(&alarm);
}

bool Sockets::Handle(lws* handle, int reason, std::string_view bytes) {
    // Called only for web sockets, since other handles carry no connection.
    const auto connection = [handle]() -> SocketConnection& {
        return *static_cast<SocketConnection*>(lws_get_opaque_user_data(handle));
    };
    switch (reason) {
        case LWS_CALLBACK_CLIENT_ESTABLISHED:
            connection().isOpen = true;
            Later([connection = connection().shared_from_this()] {
                if (connection->owner) Call(connection->owner->onOpened);
            });
            // Sends what was queued before the opening, or closes if Close came first.
            lws_callback_on_writable(handle);
            return true;
        case LWS_CALLBACK_CLIENT_RECEIVE:
        case LWS_CALLBACK_RECEIVE: return Receive(connection(), bytes);
        case LWS_CALLBACK_CLIENT_WRITEABLE:
        case LWS_CALLBACK_SERVER_WRITEABLE: return Write(connection());
        case LWS_CALLBACK_CLIENT_CONNECTION_ERROR: TellClosed(connection(), std::string(bytes)); return true;
        case LWS_CALLBACK_CLIENT_CLOSED:
        case LWS_CALLBACK_CLOSED: TellClosed(connection(), "The connection was closed."); return true;
        default: return !_handler || _handler(handle, reason, bytes);
    }
}

bool Sockets::Receive(SocketConnection& connection, std::string_view bytes) {
    // Counts all pieces of a text so far; beyond the limit the connection is cut.
    if (connection.incoming.size() + bytes.size() > _largestText) return false;
    connection.incoming += bytes;
    // A text is complete when its last fragment is here and nothing of that is outstanding.
    if (!lws_is_final_fragment(connection.handle) || lws_remaining_packet_payload(connection.handle)) return true;
    ++connection.receivedCount;
    Later([connection = connection.shared_from_this(), text = std::exchange(connection.incoming, {})] {
        if (connection->owner) Call(connection->owner->onText, text);
    });
    return true;
}

bool Sockets::Write(SocketConnection& connection) {
    // Close only sets a flag, and this makes it take effect once the queue is empty.
    if (connection.outgoing.empty()) return !connection.isClosing;
    std::string text = std::string(LWS_PRE, '\0') + connection.outgoing.front();
    connection.outgoing.pop_front();
    auto* start = reinterpret_cast<unsigned char*>(text.data()) + LWS_PRE;
    if (lws_write(connection.handle, start, text.size() - LWS_PRE, LWS_WRITE_TEXT) < 0) return false;
    // One text goes out per callback. Asking again after the last one too leads to the empty queue
    // above, where a wanted closing happens.
    lws_callback_on_writable(connection.handle);
    return true;
}

// Clears the handle and isOpen at once, so that Send and Close no longer touch the library, while
// the owner hears of it later. The queued event shares the connection and keeps it alive after it
// leaves the list.
void Sockets::TellClosed(SocketConnection& connection, const std::string& reason) {
    if (connection.handle) lws_set_opaque_user_data(connection.handle, nullptr);
    connection.handle = nullptr;
    connection.isOpen = false;
    Later([connection = connection.shared_from_this(), reason] {
        if (connection->owner) Call(connection->owner->onClosed, reason);
    });
    std::erase(_connections, connection.shared_from_this());
}

}  // namespace engine
