#pragma once

#include "analytics/ads/IAdsService.h"
#include "backend/requests/VideoWatchedReport.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Stands for a company that can't be reached here. The practice server has a few films; it is told in the company's
/// name which have been watched.
class PracticeAds final : public IAdsService {
public:
    explicit PracticeAds(Contexts& contexts) : _contexts(contexts) {}

    void Init(std::int64_t playerId, IAdsListener& listener) override;
    void SetConsent(bool) override {}
    void LoadRewardedVideo() override;
    void ShowRewardedVideo(const std::string& placement) override;
    void SetRewardedParams(const std::map<std::string, std::string>& parameters) override;
    void OnApplicationPause(bool) override {}

private:
    /// Until the server has heard it.
    void Report(const VideoWatchedReport& watched);

    Contexts& _contexts;
    IAdsListener* _listener = nullptr;
    VideoWatchedReport _report;
    engine::Subscription _nextTry;
    std::vector<std::string> _pictures;
};

}  // namespace game
