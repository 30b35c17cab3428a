#pragma once

#include <string>

#include "backend/http/WebRequestCore.h"

namespace game {

/// Counts how far players get before they sign in. Nobody is named: each run has an id of its own.
class AnonymousAnalyticsService {
public:
    AnonymousAnalyticsService(Contexts& contexts, std::string hostUrl, std::string deviceId)
        : _requestSender(contexts), _hostUrl(std::move(hostUrl)), _deviceId(std::move(deviceId)) {}

    /// With a new id.
    void InitAnonymousSession();
    /// What isn't delivered is lost.
    void SendAnonymousBi(const std::string& type, const std::string& subtype);

private:
    WebRequestCore _requestSender;
    std::string _hostUrl, _deviceId, _anonymousSessionId;
};

}  // namespace game
