/*
 * Covers a request as its owner sees it, and the telling of answers. An HttpCall shares its
 * HttpTransfer with the HttpTransfers of the network, so the transfer can outlast the call.
 * Starting and aborting call nobody back: what has ended waits in a list until Tell runs the
 * callbacks.
 */
#include "engine/net/Http.h"

#include <algorithm>
#include <cctype>
#include <string_view>
#include <utility>

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/net/HttpTransfers.h"
#include "engine/net/Network.h"
#include "engine/platform/Codecs.h"

namespace engine {

static bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::vector<std::string> HttpAnswer::HeaderValues(const std::string& name) const {
    std::vector<std::string> values;
    for (const auto& [header, value] : headers)
        if (EqualIgnoringCase(header, name)) values.push_back(value);
    return values;
}

std::string FormText(const HttpFields& fields) {
    std::string text;
    for (const auto& [name, value] : fields)
        text += (text.empty() ? "" : "&") + UrlEncode(name) + '=' + UrlEncode(value);
    return text;
}

HttpCall::HttpCall(HttpRequest request, Answered answered, Progress progress)
    : _transfer(new HttpTransfer{std::move(request), std::move(answered), std::move(progress)}) {
    Network::current()._transfers->Start(_transfer);
}

// The callbacks go first, because the aborted transfer still lands among the ended ones, where
// Tell then finds nobody to call.
HttpCall::~HttpCall() {
    _transfer->answered = nullptr;
    _transfer->progress = nullptr;
    Abort();
}

void HttpCall::Abort() {
    // Without a handle it has already ended, and End must not get it twice.
    if (_transfer->handle) Network::current()._transfers->End(*_transfer, HttpAnswer::State::Aborted);
}

double HttpTransfers::SilenceOf(HttpTransfer& transfer) const {
    // The mark stays set, since Tell still needs it to report the progress.
    if (transfer.hasProgress) transfer.lastTime = _clock.realTime();
    return _clock.realTime() - transfer.lastTime;
}

static float ShareOf(const HttpTransfer& transfer) {
    const auto received = static_cast<float>(transfer.received), length = static_cast<float>(transfer.length);
    // Browsers count what they have unpacked, and that may be more than was announced.
    const float rest = length > 0 ? 1e4f : 2e6f;
    // Without a length, 2 million bytes count as half. With 10000 announced and 30000 received, it
    // is 30000 / 40000, or 0.75.
    return length > 0 && received <= length ? received / length : received / (received + rest);
}

/// An answer may destroy its own call, and start others.
void HttpTransfers::Tell() {
    // The function is taken by value, so it survives when it destroys the call that owns it.
    const auto tell = [](auto call, const auto&... what) {
        if (!call) return;
        try {
            call(what...);
        } catch (...) {
            LogException("an HTTP answer");
        }
    };
    // Works on copies, as callbacks may change both lists. Whatever ends meanwhile is told next
    // time.
    auto transfers = _transfers;
    const auto ended = std::exchange(_ended, {});
    transfers.insert(transfers.end(), ended.begin(), ended.end());
    for (const auto& transfer : transfers)
        if (std::exchange(transfer->hasProgress, false)) tell(transfer->progress, ShareOf(*transfer));
    for (const auto& transfer : ended) tell(transfer->answered, transfer->answer);
}

}  // namespace engine
