/*
 * Appends reports from clients as lines of JSON to log files, one file for each kind, and accepts
 * some other reports without keeping them. The handlers that keep something share Note, which
 * limits both the line and the file.
 */
#include <filesystem>

#include "backend/records/TrackingEvent.h"
#include "backend/requests/FlexErrorHandler.h"
#include "backend/requests/FunnelRequest.h"
#include "backend/requests/SetAttributionIdRequest.h"
#include "backend/requests/SetConversionDataRequest.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "backend/requests/TrackScreenshotRequest.h"
#include "engine/platform/Files.h"
#include "platform/identity/PracticePostRequest.h"
#include "server/Answer.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"

namespace game::practice {

/// Anybody may report, and as often as they like: what is too long is left out, and a full file begins anew.
template <class T>
static void Note(const Call& call, const char* file, const T& report) {
    // That is 64 KiB for a line, with its line break, and 16 MiB for a file.
    constexpr std::size_t longestLine = 64 << 10, longestFile = 16 << 20;
    const std::string path = call.server.PathOf(file), line = WriteJson(report) + '\n';
    // Dropped without an error, so the handler answers as it does for a report that was written.
    if (line.size() > longestLine) return;
    // With an error code, file_size doesn't throw when there is no file yet. The size it then
    // returns is the largest possible number, so it must not be used before isMissing is checked.
    std::error_code isMissing;
    const std::uintmax_t size = std::filesystem::file_size(path, isMissing);
    // An earlier .old file is replaced, so a log and its predecessor together stay at about 32
    // MiB.
    if (!isMissing && size + line.size() > longestFile) std::filesystem::rename(path, path + ".old");
    engine::AppendToFile(path, line);
}

static const Answer<FunnelRequest> funnel([](Call& call, const FunnelRequest& request) {
    Note(call, "funnel.log", request);
});

static const Answer<FlexErrorHandler> errorReport([](Call& call, const FlexErrorHandler& request) {
    Note(call, "errors.log", request);
});

static const Answer<TrackBIEventRequest> event([](Call& call, const TrackBIEventRequest& request) {
    Note(call, "events.log", request);
});

/// What the player's friends would see.
static const Answer<PracticePostRequest> post([](Call& call, const PracticePostRequest& request) {
    Note(call, "posts.log", request);
});

/// Nobody here counts players or looks at their screens.
static const HubAnswer<TrackingEvent, void> tracking("TrackingHub", "Send", [](HubClient&, const TrackingEvent&) {});
static const Answer<TrackScreenshotRequest> screenshot([](Call&, const TrackScreenshotRequest&) {});
static const Answer<SetConversionDataRequest> source([](Call&, const SetConversionDataRequest&) {});
static const Answer<SetAttributionIdRequest> attribution([](Call&, const SetAttributionIdRequest&) {});

}  // namespace game::practice
