#include "backend/http/NetworkChecker.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Stage.h"

namespace game {

static constexpr double SecondsBetweenChecks = 5;

/// The network of a hotel or a train answers in the server's place, with a page to log in on.
static bool IsWebPage(const engine::HttpAnswer& answer) {
    for (const std::string& type : answer.HeaderValues("Content-Type"))
        if (type.find("text/html") != type.npos) return true;
    return false;
}

static InternetStatus StatusOf(const engine::HttpAnswer& answer) {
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

void NetworkChecker::OnCheckFinished(const engine::HttpAnswer& answer) {
    const InternetStatus status = StatusOf(answer);
    _contexts.gameFlow().ReplaceNetworkStatus(status);
    if (status != InternetStatus::Connected)
        _nextCheck = engine::Stage::current().After(SecondsBetweenChecks, [this] { StartConnectionCheck(); });
}

}  // namespace game
