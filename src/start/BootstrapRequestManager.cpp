/*
 * Fetches the bootstrap answer over HTTP and passes it on through BootstrapLoaded. Ask() sends the
 * question early, Initialize() says that somebody now waits, and whichever of answer and waiter
 * comes last sets off HandOver(). Until then `_answer` keeps an early reply and `_isAwaited` an
 * early waiter.
 */
#include "start/BootstrapRequestManager.h"

#include <boost/json.hpp>

#include "backend/records/GdprData.h"
#include "backend/records/Json.h"
#include "backend/requests/BootstrapRequest.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "popups/CommonPopups.h"
#include "util/LogUtils.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("BootstrapRequestManager");

static constexpr double SecondsToAnswer = 3, SecondsOnSlowLine = 15;
static constexpr int Attempts = 3;

engine::HttpRequest BootstrapRequestManager::Request() const {
    return {.url = _hostUrl + "/api" + BootstrapRequest::target.path,
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = WriteRequestBody(BootstrapRequest{LogUtils::ApplicationVersion()})};
}

void BootstrapRequestManager::Ask() {
    _isAwaited = false;
    Send(SecondsToAnswer);
}

void BootstrapRequestManager::Initialize() {
    _isAwaited = true;
    if (_answer) return HandOver();
    if (!_question) Send(SecondsToAnswer);
}

void BootstrapRequestManager::Send(double patience) {
    const engine::HttpRequest request = Request();
    logger.Warning("MakeRequest {0}", request.url);
    // Retry() stands behind Timeout() and Map(), so each attempt has its own limit and an
    // unreadable answer counts as a failure: three silent attempts of 3 seconds reach OnError()
    // after about 9.
    _question = _requestSender.Send(request)
                    .Timeout(patience)
                    .Map([](const std::string& text) { return ReadAnswer<BootstrapConfig>(ParseJson(text, {})); })
                    .Retry(Attempts)(
                        [this](const BootstrapConfig& config) {
                            logger.Info("Response {0}", WriteJson(config));
                            _question.End();
                            _answer = config;
                            if (_isAwaited) HandOver();
                        },
                        [this](std::exception_ptr failure) { OnError(failure); });
}

void BootstrapRequestManager::HandOver() {
    _isAwaited = false;
    // The exchange empties `_answer` before a listener runs, so one answer is handed over once;
    // the caller must make sure that there is one.
    BootstrapLoaded.Next(*std::exchange(_answer, std::nullopt));
}

void BootstrapRequestManager::OnError(std::exception_ptr failure) {
    _question.End();
    logger.Error("Request error: {0}", engine::WhatOf(failure));
    // While the game starts over nobody could show it, and it will ask again.
    if (!_contexts.appStart().hasCurrentState()) return;
    ShowNoInternetPopup(_contexts.popup());
    // Asks on behind the popup, so a line that recovers still brings the answer.
    Send(SecondsOnSlowLine);
}

}  // namespace game
