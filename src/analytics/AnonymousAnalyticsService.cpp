/*
 * Posts small funnel events as JSON and doesn't wait for the outcome. InitAnonymousSession comes
 * first, because it makes the id that each later event carries, and it sends the first event
 * itself.
 */
#include "analytics/AnonymousAnalyticsService.h"

#include "app/BuildSettings.h"
#include "backend/records/Json.h"
#include "backend/requests/FunnelRequest.h"
#include "util/Guid.h"
#include "util/LogUtils.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("AnonymousAnalyticsService");

void AnonymousAnalyticsService::InitAnonymousSession() {
    // A second call starts a new session: events sent from then on carry the new id, both as Guid
    // and as FunnelSessionId.
    _anonymousSessionId = ToText(Guid::New());
    SendAnonymousBi("unity", "loaded");
}

void AnonymousAnalyticsService::SendAnonymousBi(const std::string& type, const std::string& subtype) {
    // In a WebGL build nothing is sent or logged, though the session id is still made.
    if (BuildSettings::CurrentPlatform() == BuildPlatform::WebGL) return;
    const FunnelRequest event{.Guid = _anonymousSessionId,
                              .DeviceType = BuildSettings::GetUserDevice(),
                              .DeviceId = _deviceId,
                              .FunnelSessionId = _anonymousSessionId,
                              .Type = type,
                              .Subtype = subtype,
                              .Version = LogUtils::ApplicationVersion()};
    logger.Debug("{0}: {1}", type, subtype);
    // The answer is ignored and a failure ends as a warning in the log, so callers never learn of
    // either. There is no second try.
    _requestSender
        .Send({.url = _hostUrl + "/api" + FunnelRequest::target.path,
               .method = "POST",
               .headers = {{"Content-Type", "application/json"}},
               .body = WriteRequestBody(event),
               .timeout = 3})([](const std::string&) {},
                              [](std::exception_ptr failure) {
                                  logger.Warning("[AnonymousAnalytics] Request error: {0}", engine::WhatOf(failure));
                              })
        .Forget();
}

}  // namespace game
