/*
 * Serves HTTP requests and web sockets on one port, on top of libwebsockets. The library's
 * callbacks reach OnEvent while Sockets moves or waits. There a request is gathered in an
 * Exchange, and Handle queues it, so that Run tells it outside the library's calls. The answer is
 * stored in the Exchange and goes out in later writable callbacks through Write. _exchanges holds
 * the current request of each connection, but an Answer shares the Exchange too and may outlive
 * the connection, which is why a closed one has its handle set to null.
 */
#include "engine/net/Server.h"

#include <libwebsockets.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <utility>

#include "engine/Log.h"
#include "engine/net/Sockets.h"
#include "engine/net/Traffic.h"
#include "engine/platform/Files.h"

namespace engine {

/// A request and its answer.
struct Server::Exchange {
    /// Null once the connection is closed.
    lws* handle = nullptr;
    // Kept until the answer goes out, because Write still needs the method.
    HttpRequest request{};
    HttpAnswer answer{};
    // The end of the body has been reported once; a second report closes the connection.
    bool isComplete = false;
    /// It is waiting for its answer.
    bool isOpen = false;
    bool areHeadersSent = false;

    // Does one step per writable callback: first the headers, then the body. False closes the
    // connection.
    bool Write();
};

static std::string Header(lws* handle, lws_token_indexes token) {
    // One byte more than the value, for the zero that the library writes behind it. The resize
    // then takes it off again, and a failed copy gives an empty string.
    std::string value(static_cast<std::size_t>(lws_hdr_total_length(handle, token)) + 1, '\0');
    const int length = lws_hdr_copy(handle, value.data(), static_cast<int>(value.size()), token);
    value.resize(length > 0 ? static_cast<std::size_t>(length) : 0);
    return value;
}

// Must run inside the library's callback, while it still holds the headers. Headers for which the
// library has no token don't get into the request.
static HttpRequest ReadRequest(lws* handle) {
    static constexpr std::pair<const char*, lws_token_indexes> methods[] = {{"GET", WSI_TOKEN_GET_URI},
                                                                            {"HEAD", WSI_TOKEN_HEAD_URI},
                                                                            {"POST", WSI_TOKEN_POST_URI},
                                                                            {"PUT", WSI_TOKEN_PUT_URI},
                                                                            {"DELETE", WSI_TOKEN_DELETE_URI}};
    HttpRequest request;
    for (const auto& [method, token] : methods) {
        if (!lws_hdr_total_length(handle, token)) continue;
        request.method = method;
        request.url = Header(handle, token);
    }
    // The library keeps each "name=value" apart.
    std::string part(static_cast<std::size_t>(lws_hdr_total_length(handle, WSI_TOKEN_HTTP_URI_ARGS)) + 1, '\0');
    // The first part gets '?' and the later ones '&': "/a" with "x=1" and "y=2" becomes
    // "/a?x=1&y=2". The buffer has room for all parts together, so each single one fits.
    for (int i = 0, length; (length = lws_hdr_copy_fragment(handle, part.data(), static_cast<int>(part.size()),
                                                            WSI_TOKEN_HTTP_URI_ARGS, i)) > 0;
         ++i)
        request.url += (i ? '&' : '?') + part.substr(0, static_cast<std::size_t>(length));
    for (int token = 0; token < WSI_TOKEN_COUNT; ++token) {
        const auto* name = reinterpret_cast<const char*>(lws_token_to_string(static_cast<lws_token_indexes>(token)));
        // Tokens of headers end with a colon, like "host:", while those of methods don't. The
        // colon is cut off, and the names stay in lower case, as HeaderOf is asked for them.
        if (!name || !std::string_view(name).ends_with(':')) continue;
        if (std::string value = Header(handle, static_cast<lws_token_indexes>(token)); !value.empty())
            request.headers.emplace_back(std::string(name, std::strlen(name) - 1), std::move(value));
    }
    return request;
}

bool Server::Exchange::Write() {
    // The first call writes the headers, and the second finds the flag set and writes the body.
    if (!std::exchange(areHeadersSent, true)) {
        std::string buffer(LWS_PRE + 16384, '\0');
        auto* const start = reinterpret_cast<unsigned char*>(buffer.data()) + LWS_PRE;
        // All headers together have 16384 bytes. When they don't fit, the library's functions
        // report it and the connection is closed.
        unsigned char *place = start, *end = start + buffer.size() - LWS_PRE;
        if (lws_add_http_header_status(handle, static_cast<unsigned>(answer.status), &place, end)) return false;
        for (const auto& [name, value] : answer.headers)
            if (lws_add_http_header_by_name(handle, reinterpret_cast<const unsigned char*>((name + ':').c_str()),
                                            reinterpret_cast<const unsigned char*>(value.c_str()),
                                            static_cast<int>(value.size()), &place, end))
                return false;
        if (lws_add_http_header_content_length(handle, answer.body.size(), &place, end) ||
            lws_finalize_write_http_header(handle, start, &place, end))
            return false;
        // The body has to wait for the next writable callback. An answer to HEAD states the length
        // of its body but ends here, as does an empty one.
        if (!answer.body.empty() && request.method != "HEAD") return lws_callback_on_writable(handle) >= 0;
    } else {
        // The library writes its own framing into the LWS_PRE bytes before the text, so they must
        // belong to the buffer.
        std::string body = std::string(LWS_PRE, '\0') + answer.body;
        auto* const start = reinterpret_cast<unsigned char*>(body.data()) + LWS_PRE;
        if (lws_write(handle, start, answer.body.size(), LWS_WRITE_HTTP_FINAL) < 0) return false;
    }
    // Makes the connection ready for its next request; when the library can't keep it, the result
    // is false and it is closed.
    return !lws_http_transaction_completed(handle);
}

Server::Server(Settings settings) : _settings(std::move(settings)) { Open(); }

// _sockets is the last member and so goes first. Closing its connections still calls OnEvent,
// which needs _exchanges.
Server::~Server() = default;

void Server::Open() {
    _sockets = std::make_unique<Sockets>(
        Sockets::Settings{.port = _settings.port,
                          .isOpenToAll = _settings.isOpenToAll,
                          .certificate = _settings.certificate,
                          .key = _settings.key,
                          .largestText = _settings.largestRequest},
        [this](lws* handle, int reason, std::string_view bytes) { return OnEvent(handle, reason, bytes); });
    // Port 0 is replaced by the one that was taken, so that url() is right and a later Open()
    // comes back on the same port.
    _settings.port = _sockets->port();
}

bool Server::OnEvent(lws* handle, int reason, std::string_view bytes) {
    switch (reason) {
        case LWS_CALLBACK_ESTABLISHED:
            // Adopted and read at once, but told later. As events keep their order, onSocket can
            // set its callbacks before the first text is told. Without an onSocket the new
            // WebSocket is destroyed right away, which closes the connection.
            _sockets->Later([this, connection = _sockets->Adopt(handle), request = ReadRequest(handle)] {
                auto socket = std::unique_ptr<WebSocket>(new WebSocket(connection));
                if (onSocket) onSocket(request, std::move(socket));
            });
            return true;
        case LWS_CALLBACK_HTTP: {
            // On a connection that is kept, the next request takes the place of the last one.
            const auto& exchange = _exchanges[handle] = std::make_shared<Exchange>(handle, ReadRequest(handle));
            // With any other method a body follows.
            if (exchange->request.method == "GET" || exchange->request.method == "HEAD") Handle(exchange);
            return true;
        }
        case LWS_CALLBACK_HTTP_BODY: {
            std::string& body = _exchanges[handle]->request.body;
            // Checked before the piece is added, so the body never grows beyond the limit; exactly
            // largestRequest bytes still pass.
            if (body.size() + bytes.size() > _settings.largestRequest) return false;
            body += bytes;
            return true;
        }
        case LWS_CALLBACK_HTTP_BODY_COMPLETION:
            // With the next request right behind this one the library says so again, for ever.
            if (std::exchange(_exchanges[handle]->isComplete, true)) return false;
            Handle(_exchanges[handle]);
            return true;
        case LWS_CALLBACK_HTTP_WRITEABLE: return _exchanges[handle]->Write();
        // If both come for one connection, the second finds nothing to extract. Setting the handle
        // to null makes a late Answer do nothing.
        case LWS_CALLBACK_HTTP_DROP_PROTOCOL:
        case LWS_CALLBACK_CLOSED_HTTP:
            if (const auto exchange = _exchanges.extract(handle)) exchange.mapped()->handle = nullptr;
            return true;
        default: return true;
    }
}

std::string Server::url() const { return Scheme() + "127.0.0.1:" + std::to_string(port()); }

/// Empty if the request hasn't got it.
static std::string HeaderOf(const HttpRequest& request, std::string_view name) {
    // Compares exactly, so the name must be given in lower case.
    const auto found = std::ranges::find(request.headers, name, &HttpFields::value_type::first);
    return found == request.headers.end() ? "" : found->second;
}

std::string Server::UrlFor(const HttpRequest& request) const {
    // Browsers say it themselves: whoever stands between them and the server may have encrypted the way.
    if (const std::string origin = HeaderOf(request, "origin"); origin.starts_with("http")) return origin;
    // Reached without an origin, or with one like "null" that is no address. The host header
    // brings its port along, so only the scheme is missing.
    const std::string host = HeaderOf(request, "host");
    return host.empty() ? url() : Scheme() + host;
}

// The slashes at the end keep "/art" from matching "/artist/x". Adding the same path again
// replaces its folder.
void Server::AddFolder(const std::string& path, const std::string& folder) { _folders[path + '/'] = folder + '/'; }

void Server::Handle(const std::shared_ptr<Exchange>& exchange) {
    exchange->isOpen = true;
    // The answer may take any time, so the library mustn't close the connection for being idle.
    lws_set_timeout(exchange->handle, NO_PENDING_TIMEOUT, 0);
    _sockets->Later([this, exchange] {
        // Holds the Exchange but not the server. If the connection has closed meanwhile, the
        // answer is dropped; a status of 0 becomes 200.
        const Answer answer = [exchange](HttpAnswer given) {
            if (!exchange->handle) return;
            exchange->isOpen = false;
            exchange->answer = std::move(given);
            if (!exchange->answer.status) exchange->answer.status = 200;
            lws_callback_on_writable(exchange->handle);
        };
        if (onRequest) return onRequest(exchange->request, answer);
        answer(FindFile(exchange->request).value_or(HttpAnswer{.status = 404}));
    });
}

static std::string TypeOf(const std::string& file) {
    static const std::map<std::string, std::string> types{{".html", "text/html; charset=utf-8"},
                                                          {".js", "text/javascript"},
                                                          {".css", "text/css"},
                                                          {".json", "application/json"},
                                                          {".wasm", "application/wasm"},
                                                          {".png", "image/png"},
                                                          {".jpg", "image/jpeg"},
                                                          {".ogg", "audio/ogg"},
                                                          {".mp3", "audio/mpeg"},
                                                          {".woff2", "font/woff2"}};
    // Only the last ending counts, and its case matters: "a.min.js" is found as ".js", but "A.PNG"
    // is not found.
    const auto found = types.find(std::filesystem::path(file).extension());
    return found == types.end() ? "application/octet-stream" : found->second;
}

/// Whoever has the file already only hears that it is the same.
static HttpAnswer Give(const std::string& file, const HttpRequest& request) {
    const auto asks = [&](std::string_view name, const std::string& value) {
        return HeaderOf(request, name).find(value) != std::string::npos;
    };
    // Smaller forms stand beside a file.
    std::string form = file, packing;
    // The later one wins: if "app.js" has both forms and the request accepts "gzip, br", the
    // answer is "app.js.br".
    for (const auto& [name, ending] : {std::pair("gzip", ".gz"), std::pair("br", ".br")})
        if (asks("accept-encoding", name) && std::filesystem::exists(file + ending)) {
            form = file + ending;
            packing = name;
        }
    const bool isPicture = asks("accept", "image/webp") && std::filesystem::exists(file + ".webp");
    if (isPicture) form = file + ".webp";
    // What has a version in its address is another file when it changes.
    const bool isForEver = request.url.find("?v=") != std::string::npos;
    // The time of the original's last change, in the quotes that an ETag needs.
    const std::string version =
        '"' + std::to_string(std::filesystem::last_write_time(file).time_since_epoch().count()) + '"';
    HttpAnswer answer{.status = 200,
                      .headers = {{"Content-Type", TypeOf(file)},
                                  {"Cache-Control", isForEver ? "max-age=31536000, immutable" : "no-cache"},
                                  {"Vary", "Accept, Accept-Encoding"},
                                  {"ETag", version}}};
    // Looks for the tag anywhere in the header, since that may list several. Returning here spares
    // reading the file, and a 304 has no body.
    if (asks("if-none-match", version)) {
        answer.status = 304;
        return answer;
    }
    if (!packing.empty()) answer.headers.emplace_back("Content-Encoding", packing);
    // Relies on Content-Type being the first header above; TypeOf has seen only the original's
    // ending.
    if (isPicture) answer.headers[0].second = "image/webp";
    answer.body = ReadFile(form).value_or("");
    return answer;
}

std::optional<HttpAnswer> Server::FindFile(const HttpRequest& request) const {
    const std::string path = request.url.substr(0, request.url.find('?'));
    // Goes through the paths in sorted order, so "/" is tried before "/art/". A folder without the
    // file doesn't end the search, and the first that has it wins.
    for (const auto& [start, folder] : _folders) {
        if (!path.starts_with(start) || path.find("/../") != path.npos) continue;
        // A path that ends at the folder itself gives its "index.html".
        const std::string name = path.substr(start.size()), file = folder + (name.empty() ? "index.html" : name);
        if (std::error_code error; std::filesystem::is_regular_file(file, error)) return Give(file, request);
    }
    return std::nullopt;
}

void Server::Run() {
    if (!_sockets) return;
    // Move only queues what happened, and Tell then calls the game. An answer given there is
    // written by a later Move or Wait.
    _sockets->Move();
    _sockets->Tell();
}

/// The library notices only when it writes the answer.
static bool IsAbandoned(lws* handle) {
    char next;
    // Zero means that the other end has closed its side; with nothing to read the result is -1.
    // Peeking leaves the byte to the library, and the call doesn't block.
    return recv(lws_get_socket_fd(handle), &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0;
}

// Sent texts count from when they are queued, received ones from when they are complete. The
// counts of a closed connection vanish with it.
Traffic Server::traffic() const {
    Traffic traffic;
    if (!_sockets) return traffic;
    for (const auto& [handle, exchange] : _exchanges)
        if (exchange->isOpen && !IsAbandoned(handle)) ++traffic.openRequests;
    for (const auto& connection : _sockets->connections()) {
        ++traffic.sockets;
        traffic.textsToServer += connection->receivedCount;
        traffic.textsToClient += connection->sentCount;
    }
    return traffic;
}

void Server::Wait(double seconds) {
    if (_sockets) _sockets->Wait(seconds);
}

void Server::isReachable(bool value) {
    if (value == (_sockets != nullptr)) return;
    if (value) return Open();
    // Moved out first, so whatever is told below already finds the server unreachable. End queues
    // the closings, and Tell must follow because Run no longer reaches these sockets.
    const auto sockets = std::move(_sockets);
    sockets->End();
    sockets->Tell();
}

}  // namespace engine
