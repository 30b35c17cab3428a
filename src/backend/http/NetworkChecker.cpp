/*
 * Finds out whether the server can be reached and writes the result as the network status. A
 * failed check plans the next one, and a good check or OnServerReached ends the series.
 */
#include "backend/http/NetworkChecker.h"

#include "backend/http/WebRequestCore.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Stage.h"

namespace game {

static constexpr double SecondsBetweenChecks = 5;

static InternetStatus StatusOf(const engine::HttpAnswer& answer) {
    // Any status but 0 means that something answered, so even a 500 counts as connected unless a
    // web page came back.
    if (answer.status == 0) return InternetStatus::NoDnsConnection;
    return IsWebPage(answer) ? InternetStatus::WalledGarden : InternetStatus::Connected;
}

void NetworkChecker::StartConnectionCheck() {
    _nextCheck.End();
    _check = std::make_unique<engine::HttpCall>(_request,
                                                [this](const engine::HttpAnswer& answer) { OnCheckFinished(answer); });
}

void NetworkChecker::OnServerReached() {
    _nextCheck.End();
    _check.reset();
    _contexts.gameFlow().ReplaceNetworkStatus(InternetStatus::Connected);
}

// The exchange yields the previous result while storing the new one. After a good check the first
// failure is only remembered, and a second in a row is reported.
void NetworkChecker::OnCheckFinished(const engine::HttpAnswer& answer) {
    const InternetStatus status = StatusOf(answer);
    const bool isConnected = status == InternetStatus::Connected;
    // A line that only blinks isn't worth a word.
    if (std::exchange(_isCutOff, !isConnected) || isConnected) _contexts.gameFlow().ReplaceNetworkStatus(status);
    if (!isConnected)
        _nextCheck = engine::Stage::current().After(SecondsBetweenChecks, [this] { StartConnectionCheck(); });
}

}  // namespace game
