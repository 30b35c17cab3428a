/*
 * Carries out HTTP requests through the browser. Start gives a transfer a number and hands it to
 * StartRequest; TellProgress and TellAnswer come back with that number and find the transfer in
 * Sent(). Whether by answer, failure, time-out or destruction, a transfer leaves through End,
 * which moves it to _ended.
 */
#include "engine/net/HttpTransfers.h"

#include <emscripten/emscripten.h>

#include <algorithm>
#include <map>

#include "engine/Clock.h"
#include "engine/net/Network.h"
#include "engine/scene/Fields.h"

extern "C" {
// The headers come from a string that is gone when Start returns, so they must be read within the
// call.
void StartRequest(int number, const char* method, const char* address, const char* headers, const char* body, int size);
void EndRequest(int number);
}

namespace engine {

struct HttpTransfer::Handle {
    int number;
    // Lets TellAnswer, which knows only a number, reach the object whose End it must call.
    HttpTransfers& all;
};

/// Those that the browser is busy with.
static std::map<int, HttpTransfer*>& Sent() {
    // One map for all HttpTransfers. Its bare pointers hold because End removes a transfer here
    // before _transfers lets go of it.
    static std::map<int, HttpTransfer*> sent;
    return sent;
}

HttpTransfers::HttpTransfers(const Clock& clock, const NetworkSettings& settings)
    : _clock(clock), _settings(settings) {}

HttpTransfers::~HttpTransfers() {
    while (!_transfers.empty()) End(*_transfers.back(), HttpAnswer::State::Aborted);
}

void HttpTransfers::Start(const std::shared_ptr<HttpTransfer>& transfer) {
    // Shared by all objects and only counted up, so a number doesn't come back for another
    // request.
    static int last = 0;
    transfer->lastTime = _clock.realTime();
    transfer->handle.reset(new HttpTransfer::Handle{++last, *this});
    _transfers.push_back(transfer);
    // Entered before StartRequest, so the number can already be found when the browser calls.
    Sent()[last] = transfer.get();
    const HttpRequest& request = transfer->request;
    std::string headers;
    for (const auto& [name, value] : request.headers) headers += name + ": " + value + '\n';
    StartRequest(last, request.method.c_str(), request.url.c_str(), headers.c_str(), request.body.data(),
                 static_cast<int>(request.body.size()));
}

void HttpTransfers::End(HttpTransfer& transfer, HttpAnswer::State state, const std::string& error) {
    // Any other state throws away what the answer held; Finished keeps what TellAnswer has filled
    // in.
    if (state != HttpAnswer::State::Finished) transfer.answer = {state, error};
    EndRequest(transfer.handle->number);
    Sent().erase(transfer.handle->number);
    // The number is needed up to here. Without a handle End can't be called again for this
    // transfer.
    transfer.handle.reset();
    const auto found = std::ranges::find(_transfers, &transfer, [](const auto& each) { return each.get(); });
    _ended.push_back(std::move(*found));
    _transfers.erase(found);
}

/// Time-outs follow the game's clock, like everywhere.
void HttpTransfers::Move() {
    // A copy, because End takes transfers out of the list during the loop.
    const auto transfers = _transfers;
    for (const auto& transfer : transfers) {
        // A request's own time-out counts if it is above 0; otherwise that of the settings does.
        const double timeout = transfer->request.timeout > 0 ? transfer->request.timeout : _settings.timeout;
        if (SilenceOf(*transfer) >= timeout)
            End(*transfer, HttpAnswer::State::TimedOut, "The answer didn't come in time.");
    }
}

}  // namespace engine

using namespace engine;

extern "C" {

// The number must belong to a running transfer, as at() fails for others. The sizes come as
// doubles, which hold whole numbers exactly up to 2^53.
EMSCRIPTEN_KEEPALIVE void TellProgress(int number, double received, double length) {
    HttpTransfer& transfer = *Sent().at(number);
    transfer.received = static_cast<std::int64_t>(received);
    transfer.length = static_cast<std::int64_t>(length);
    transfer.hasProgress = true;
}

EMSCRIPTEN_KEEPALIVE void TellAnswer(int number, bool hasFailed, int status, const char* message, const char* headers,
                                     const char* body, int size) {
    HttpTransfer& transfer = *Sent().at(number);
    // Only hasFailed makes an error; an answer with status 404 is still Finished.
    if (hasFailed) return transfer.handle->all.End(transfer, HttpAnswer::State::Error, message);
    HttpAnswer& answer = transfer.answer;
    answer.status = status;
    answer.message = message;
    answer.body.assign(body, static_cast<std::size_t>(size));
    // Takes one "name: value" per line and passes over lines without ": ".
    for (const std::string_view line : SplitList(headers, '\n'))
        if (const std::size_t colon = line.find(": "); colon != line.npos)
            answer.headers.emplace_back(line.substr(0, colon), line.substr(colon + 2));
    transfer.handle->all.End(transfer, HttpAnswer::State::Finished);
}

}  // extern "C"
