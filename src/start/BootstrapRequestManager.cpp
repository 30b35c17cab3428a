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

void BootstrapRequestManager::Ask() {
    _isAwaited = false;
    Send();
}

void BootstrapRequestManager::Initialize() {
    _isAwaited = true;
    _answer ? HandOver() : Send();
}

void BootstrapRequestManager::Send() {
    if (std::exchange(_isAsking, true)) return;
    const engine::HttpRequest request = Request();
    logger.Warning("MakeRequest {0}", request.url);
    _requestSender.Send(request)
        .Timeout(SecondsToAnswer)
        .Map([](const std::string& text) { return ReadJson<BootstrapConfig>(text); })
        .Retry(Attempts)(
            [this](const BootstrapConfig& config) {
                logger.Info("Response {0}", WriteJson(config));
                _isAsking = false;
                _answer = config;
                if (_isAwaited) HandOver();
            },
            [this](std::exception_ptr failure) { OnError(failure); })
        .Forget();
}

void BootstrapRequestManager::HandOver() {
    _isAwaited = false;
    BootstrapLoaded.Next(*std::exchange(_answer, std::nullopt));
}

void BootstrapRequestManager::OnError(std::exception_ptr failure) {
    _isAsking = false;
    logger.Error("Request error: {0}", WhatOf(failure));
    // While the game starts over nobody could show it, and it will ask again.
    if (_contexts.appStart().hasCurrentState()) ShowNoInternetPopup(_contexts.popup());
}

}  // namespace game
