/*
 * Runs the requests through curl's multi interface, without threads of its own. Start sets up a
 * curl handle and adds it; Move lets curl work, which fills the answer through the callbacks here,
 * and then ends what is finished or overdue. End moves a transfer from _transfers to _ended, where
 * it waits for Tell. Curl holds bare pointers to the transfer, and these stay valid because
 * _transfers shares ownership until the handle is gone.
 */
#include "engine/net/HttpTransfers.h"

#include <curl/curl.h>

#include <algorithm>
#include <string_view>

#include "engine/Clock.h"
#include "engine/net/Network.h"

namespace engine {

struct HttpTransfer::Handle {
    CURL* curl = curl_easy_init();
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = {};

    // Curl doesn't copy the header list, so the list may only go after the handle that uses it.
    ~Handle() {
        curl_easy_cleanup(curl);
        curl_slist_free_all(headers);
    }
};

// The size of an item, left unnamed here, is always 1 in curl, so the count is in bytes.
static std::size_t AddToBody(const char* bytes, std::size_t, std::size_t count, void* transfer) {
    std::string& body = static_cast<HttpTransfer*>(transfer)->answer.body;
    // Taking nothing ends the transfer.
    if (body.size() + count > Network::current().settings.largestAnswer) return 0;
    body.append(bytes, count);
    return count;
}

static std::string_view Trimmed(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

// Curl calls this once for each complete line. The empty line at the end of the headers has no
// colon and is passed over.
static std::size_t AddHeader(const char* bytes, std::size_t, std::size_t count, void* transfer) {
    HttpAnswer& answer = static_cast<HttpTransfer*>(transfer)->answer;
    const std::string_view line(bytes, count);
    // The status line is recognised first, since its message might contain a colon too. Other
    // lines are split at their first colon, so a value may have more of them.
    if (const auto colon = line.find(':'); line.starts_with("HTTP/")) {
        // "HTTP/1.1 404 Not Found", once more after a redirection.
        const auto status = std::min(line.find(' '), count - 1);
        // In the example the spaces are at 8 and 12, and what follows the second is "Not Found".
        // Without a second space the message is empty.
        answer.message = Trimmed(line.substr(std::min(line.find(' ', status + 1), count)));
        // Only the headers of the last answer remain, not those of a redirection before it.
        answer.headers.clear();
    } else if (colon != line.npos) {
        answer.headers.emplace_back(Trimmed(line.substr(0, colon)), Trimmed(line.substr(colon + 1)));
    }
    return count;
}

static int NoteProgress(void* pointer, curl_off_t length, curl_off_t received, curl_off_t, curl_off_t) {
    auto& transfer = *static_cast<HttpTransfer*>(pointer);
    // Curl also calls when nothing new has come, and that must not count as a sign of life for the
    // time-outs.
    if (received != transfer.received) transfer.hasProgress = true;
    transfer.received = received;
    transfer.length = length;
    return 0;
}

static void Prepare(HttpTransfer& transfer, const NetworkSettings& settings) {
    const HttpRequest& request = transfer.request;
    transfer.handle = std::make_shared<HttpTransfer::Handle>();
    // These are references into the handle, so the header list built below is freed along with it.
    auto& [curl, headers, error] = *transfer.handle;
    curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    if (request.method == "CONNECT") {
        curl_easy_setopt(curl, CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(curl, CURLOPT_PROXY, "");
    } else {
        if (request.method != "GET") {
            // Curl keeps only a pointer to the body, which therefore has to stay unchanged in the
            // transfer. With the size given, zero bytes in it don't cut it short.
            curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.c_str());
        }
        // Setting a body has made the request a POST; this changes the word that is sent, to PUT
        // for example.
        if (request.method != "GET" && request.method != "POST")
            curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        curl_easy_setopt(curl, CURLOPT_PROXY, settings.proxy.c_str());
    }
    if (!settings.certificates.empty()) curl_easy_setopt(curl, CURLOPT_CAINFO, settings.certificates.c_str());

    // Without it a body of some size waits for the server's permission.
    headers = curl_slist_append(nullptr, "Expect:");
    // Curl takes "Name;" for a header with an empty value, whereas "Name:" would remove the
    // header.
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);

    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, AddToBody);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, AddHeader);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &transfer);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, NoteProgress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &transfer);
    // Curl calls NoteProgress only when this is switched off.
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, error);
    // Lets EndFinished get from a curl handle back to its transfer.
    curl_easy_setopt(curl, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    // An address still being looked up must not hold up whoever gives up waiting for it.
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);
}

HttpTransfers::HttpTransfers(const Clock& clock, const NetworkSettings& settings) : _clock(clock), _settings(settings) {
    // Being static, it runs once in the process, before the first handle is made.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_ALL);
    static_cast<void>(ready);
    _multi = curl_multi_init();
}

HttpTransfers::~HttpTransfers() {
    while (!_transfers.empty()) End(*_transfers.back(), HttpAnswer::State::Aborted);
    // A call that nobody holds is held by what waits for its answer.
    for (const auto& transfer : _ended) {
        // The member is emptied before the function is destroyed, because that may destroy the
        // call, whose destructor sets the same member.
        std::exchange(transfer->answered, nullptr);
        std::exchange(transfer->progress, nullptr);
    }
    curl_multi_cleanup(_multi);
}

void HttpTransfers::Start(const std::shared_ptr<HttpTransfer>& transfer) {
    transfer->lastTime = _clock.realTime();
    Prepare(*transfer, _settings);
    // Set again with each start, so a changed limit holds from the next request on.
    curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, static_cast<long>(_settings.connectionsPerHost));
    curl_multi_add_handle(_multi, transfer->handle->curl);
    _transfers.push_back(transfer);
}

// Takes only a transfer that is still under way: it uses the handle and expects to find the
// transfer in _transfers. The text is a string of its own here, so it outlives the handle's error
// buffer that it may come from.
void HttpTransfers::End(HttpTransfer& transfer, HttpAnswer::State state, const std::string& error) {
    if (state == HttpAnswer::State::Finished) {
        long status = 0;
        const char* address = "";
        curl_easy_getinfo(transfer.handle->curl, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(transfer.handle->curl, CURLINFO_PRIMARY_IP, &address);
        transfer.answer.status = static_cast<int>(status);
        transfer.answer.address = address;
    } else {
        // Whatever had arrived is dropped, so an answer that failed has status 0 and no body.
        transfer.answer = {state, error};
    }
    // A handle has to leave the multi handle before it is destroyed.
    curl_multi_remove_handle(_multi, transfer.handle->curl);
    transfer.handle.reset();

    const auto found = std::ranges::find(_transfers, &transfer, [](const auto& each) { return each.get(); });
    _ended.push_back(std::move(*found));
    _transfers.erase(found);
}

void HttpTransfers::Move() {
    if (_transfers.empty()) return;
    int count = 0;
    curl_multi_perform(_multi, &count);
    // Comes before the time-outs, so that an answer completed in this turn still counts.
    EndFinished();
    EndOverdue();
}

void HttpTransfers::EndFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        HttpTransfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // Copied now, because the message is no longer valid once End has removed its handle.
        const CURLcode result = message->data.result;
        if (result == CURLE_OK)
            End(*transfer, HttpAnswer::State::Finished);
        else
            End(*transfer, HttpAnswer::State::Error,
                *transfer->handle->error ? transfer->handle->error : curl_easy_strerror(result));
    }
}

/// Time-outs follow the game's clock, so that a test needn't sit them out.
void HttpTransfers::EndOverdue() {
    const auto isOver = [this](HttpTransfer& transfer, double own, double general) {
        return SilenceOf(transfer) >= (own > 0 ? own : general);
    };
    // A copy, as End takes transfers out of the list during the loop.
    const auto transfers = _transfers;
    for (const auto& transfer : transfers) {
        curl_off_t connected = 0;
        // Remains 0 until the connection, with its TLS handshake, is ready for the request. Until
        // then both limits apply: with 10 seconds for connecting and 5 for silence, the request
        // ends after 5 as TimedOut.
        curl_easy_getinfo(transfer->handle->curl, CURLINFO_PRETRANSFER_TIME_T, &connected);
        if (!connected && isOver(*transfer, transfer->request.connectTimeout, _settings.connectTimeout))
            End(*transfer, HttpAnswer::State::ConnectionTimedOut, "No connection came about in time.");
        else if (isOver(*transfer, transfer->request.timeout, _settings.timeout))
            End(*transfer, HttpAnswer::State::TimedOut, "The answer didn't come in time.");
    }
}

std::size_t HttpTransfers::CountTo(const std::string& host) const {
    // Looks for the text anywhere in the address. Requests that have ended don't count, even when
    // their answers are still to be told.
    return std::ranges::count_if(_transfers,
                                 [&](const auto& each) { return each->request.url.find(host) != std::string::npos; });
}

// Returns early when a connection has something to do, but moves no data itself; that takes a call
// of Move. Unlike curl_multi_wait, this also waits when there are no connections to watch.
void HttpTransfers::Wait(int milliseconds) { curl_multi_poll(_multi, nullptr, 0, milliseconds, nullptr); }

}  // namespace engine
