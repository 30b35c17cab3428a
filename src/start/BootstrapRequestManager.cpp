#include "start/BootstrapRequestManager.h"

#include "backend/records/GdprData.h"
#include "backend/records/Json.h"
#include "backend/requests/BootstrapRequest.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "popups/CommonPopups.h"
#include "resources/Downloads.h"
#include "util/LogUtils.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("BootstrapRequestManager");

static constexpr double SecondsToAnswer = 3;
static constexpr int Attempts = 3;

engine::HttpRequest BootstrapRequestManager::Request() const {
    return {.url = _hostUrl + "/api" + BootstrapRequest::target.path,
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = WriteRequestBody(BootstrapRequest{LogUtils::ApplicationVersion()})};
}

void BootstrapRequestManager::Initialize() {
    if (_isInitializing) return;
    _isInitializing = true;
    const engine::HttpRequest request = Request();
    logger.Warning("MakeRequest {0}", request.url);
    _requestSender.Send(request)
        .Timeout(SecondsToAnswer)
        .Map([](const std::string& text) { return ReadJson<BootstrapConfig>(text); })
        .Retry(Attempts)([this](const BootstrapConfig& config) { OnBootstrapLoaded(config); },
                         [this](std::exception_ptr failure) { OnError(failure); })
        .Forget();
}

void BootstrapRequestManager::OnBootstrapLoaded(const BootstrapConfig& config) {
    logger.Info("Response {0}", WriteJson(config));
    _isInitializing = false;
    BootstrapLoaded.Next(config);
}

void BootstrapRequestManager::OnError(std::exception_ptr failure) {
    _isInitializing = false;
    logger.Error("Request error: {0}", WhatOf(failure));
    // While the game starts over nobody could show it, and it will ask again.
    if (_contexts.appStart().hasCurrentState()) ShowNoInternetPopup(_contexts.popup());
}

}  // namespace game
