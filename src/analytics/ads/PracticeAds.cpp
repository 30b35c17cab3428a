/*
 * Plays the part of the video service with films from the practice server. Init must come first,
 * since the other calls answer through the listener it stores. A loaded film waits in _pictures
 * until it is shown, while _report gathers the player's id from Init and the rest from
 * SetRewardedParams, to be sent when the film has been watched.
 */
#include "analytics/ads/PracticeAds.h"

#include "analytics/ads/PracticeVideoRequest.h"
#include "analytics/ads/PracticeVideoView.h"
#include "backend/Ask.h"
#include "contexts/Ads.h"
#include "engine/scene/Stage.h"
#include "engine/scene/View.h"

namespace game {

// The film's id travels as AuctionId through the listener and back in SetRewardedParams, which is
// how the report names the film.
static InfoComponent Describe(const std::string& video) {
    return {.AuctionId = video, .AdUnit = "rewarded_video", .AdNetwork = "practice", .InstanceId = "1"};
}

void PracticeAds::Init(std::int64_t playerId, IAdsListener& listener) {
    _listener = &listener;
    _report.UserId = playerId;
    listener.OnInitialized();
}

void PracticeAds::LoadRewardedVideo() {
    // A film that was loaded but not shown is used again, without a request and without another
    // OnVideoInfo.
    if (!_pictures.empty()) return _listener->OnVideoReady();
    const auto onFailure = [this](std::exception_ptr) { _listener->OnVideoLoadingFailed("No answer", 1); };
    const auto onAnswer = [this](const Request<PracticeVideoRequest>& answered) {
        const PracticeVideo& video = answered.Response;
        // Play needs at least one picture, so an answer without any counts as a failure.
        if (video.Id.empty() || video.Pictures.empty()) return _listener->OnVideoLoadingFailed("No video", 2);
        _pictures = video.Pictures;
        _listener->OnVideoReady();
        _listener->OnVideoInfo(Describe(video.Id));
    };
    _contexts.dI().requestManager()->Send(PracticeVideoRequest())(onAnswer, onFailure).Forget();
}

void PracticeAds::ShowRewardedVideo(const std::string& placement) {
    _listener->OnVideoOpened();
    _listener->OnVideoAvailable(false);
    engine::LoadView("popups/PracticeVideo")
        .GetComponent<PracticeVideoView>()
        ->Play(std::exchange(_pictures, {}), [this, placement](bool isWatched) {
            if (isWatched) {
                Report(_report);
                _listener->OnVideoRewarded(placement);
            }
            _listener->OnVideoClosed();
        });
}

void PracticeAds::Report(const VideoWatchedReport& watched) {
    // The report is captured by value, since _report may describe another film by then.
    const auto tryAgain = [this, watched](std::exception_ptr) {
        _repeats += engine::Stage::current().After(SecondsToNextTry, [this, watched] { Report(watched); });
    };
    _contexts.dI().requestManager()->Send(watched)([](const auto&) {}, tryAgain).Forget();
}

// A missing key makes at() throw, so the names must match those that DescribeVideo sends.
void PracticeAds::SetRewardedParams(const std::map<std::string, std::string>& parameters) {
    _report.AdsId = parameters.at("adsId");
    _report.AdNetwork = parameters.at("adNetwork");
    _report.InstanceId = parameters.at("instanceId");
    _report.AuctionId = parameters.at("auctionId");
    _report.Revenue = parameters.at("revenue");
    _report.LifetimeRevenue = parameters.at("lifetimeRevenue");
    _report.Precision = parameters.at("precision");
}

}  // namespace game
