#pragma once

#include <string>

#include "analytics/AnonymousAnalyticsService.h"
#include "start/BootstrapRequestManager.h"

namespace game {

/// Where the server is, and what talks to it before anybody signs in. It stays when the game starts over.
class AppManagerUtils {
public:
    /// hostUrl: "https://play.example.com"
    AppManagerUtils(Contexts& contexts, std::string hostUrl, std::string deviceId)
        : Bootstrap(contexts, hostUrl),
          AnonymousAnalytics(contexts, hostUrl, std::move(deviceId)),
          _hostUrl(std::move(hostUrl)) {}

    const std::string& HostUrl() const { return _hostUrl; }

    BootstrapRequestManager Bootstrap;
    AnonymousAnalyticsService AnonymousAnalytics;

private:
    std::string _hostUrl;
};

}  // namespace game
