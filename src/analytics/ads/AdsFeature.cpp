/*
 * Joins the game's ads state to the video service through systems that react to changes in the
 * ads, backend and input contexts. A config from the server replaces the placements and Cfg, Cfg
 * starts the service once there is a player profile, and LoadNext then asks for at most one video
 * per config. The service answers through AdsListener, which turns its calls into lasting flags
 * and short-lived event entities. These wake the systems that load, describe and offer a video, so
 * the ads context is where the parts meet.
 */
#include "analytics/ads/IAdsService.h"
#include "analytics/ads/Placements.h"
#include "app/Features.h"
#include "backend/records/AdsConfig.h"
#include "contexts/Ads.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "platform/plugins/GdprService.h"
#include "util/Format.h"

namespace game {

// The pointer leads into the placement entity, which TakeOver destroys when the next config comes,
// so look it up anew instead of keeping it.
const PlacementComponent* LobbyPlacement(AdsContext& ads) {
    for (const AdsEntity& entity : ads.GetGroup(AdsMatcher::Placement()).entities())
        if (entity.placement().Type == PlaceWhereToShowAds::Lobby) return &entity.placement();
    return nullptr;
}

namespace {

/// Notes what the company says, for all who want to know.
class AdsListener final : public IAdsListener {
public:
    explicit AdsListener(Contexts& contexts) : _contexts(contexts), _ads(contexts.ads()) {}

    void OnInitialized() override {
        // Consent goes first: the flag set next is one of the triggers of LoadNext, and the
        // service should know the player's choice before it is asked for a video.
        _ads.adsService().Mediator->SetConsent(_contexts.plugins().gdprService()->isAccepted());
        _ads.isAdsServiceInitialized(true);
    }
    void OnVideoAvailable(bool isAvailable) override { _ads.ReplaceRewardedVideoStatus(isAvailable); }
    void OnVideoReady() override {
        _ads.isRewardedVideoLoaded(true);
        _ads.ReplaceRewardedVideoStatus(true);
    }
    void OnVideoLoadingFailed(const std::string& description, int code) override {
        _ads.CreateEntity().AddRewardedVideoLoadingFailed(description, code);
        _ads.ReplaceRewardedVideoStatus(false);
    }
    void OnVideoOpened() override {
        _ads.isRewardedVideoLoaded(false);
        // This entity is not in the cleanup list. It stays while the video runs, and LoadNext
        // loads nothing as long as it is there.
        _ads.CreateEntity().isRewardedVideoOpened(true);
    }
    void OnVideoShowFailed(const std::string& description, int code) override {
        _ads.CreateEntity().AddRewardedVideoShowFailed(description, code);
    }
    void OnVideoClicked(const std::string& placement) override {
        _ads.CreateEntity().AddRewardedVideoClicked(placement);
    }
    void OnVideoRewarded(const std::string& placement) override {
        _ads.CreateEntity().AddRewardedVideoRewarded(placement);
    }
    void OnVideoClosed() override {
        // The opened mark must be gone before LoadNext reacts to the closing. A config that came
        // during the video is still unprocessed, and is used now.
        for (AdsEntity& opened : _ads.GetGroup(AdsMatcher::RewardedVideoOpened()).entities()) opened.Destroy();
        _ads.CreateEntity().isRewardedVideoClosed(true);
    }
    void OnVideoInfo(const InfoComponent& video) override { _ads.Put(video); }

private:
    Contexts& _contexts;
    AdsContext& _ads;
};

}  // namespace

/// The server counts what is left. With each count it sends, one more video may be loaded.
static void TakeOver(AdsContext& ads, const AdsConfig& config) {
    for (AdsEntity& placement : ads.GetGroup(AdsMatcher::Placement()).entities()) placement.Destroy();
    for (const AdsPlacementData& placement : config.PlacementData)
        ads.CreateEntity().AddPlacement(placement.Name, static_cast<PlaceWhereToShowAds>(placement.Type),
                                        placement.Capacity, placement.UsesLeft);
    ads.ReplaceCfg(std::to_string(config.Id));
    // Clearing the mark is what allows another load. It comes after ReplaceCfg, so that there is a
    // Cfg entity to take at index 0.
    ads.GetGroup(AdsMatcher::Cfg()).entities()[0].isProcessed(false);
}

static void LoadNext(AdsContext& ads) {
    const auto hasUsesLeft = [](const AdsEntity& entity) { return entity.placement().UsesLeft > 0; };
    // Uses left of 0 and 2 let a video load, whichever placement has the 2; 0 and 0, or no
    // placements, don't.
    if (!ads.isAdsServiceInitialized() || !ads.hasCfg() ||
        ads.GetGroup(AdsMatcher::RewardedVideoOpened()).count() > 0 ||
        std::ranges::none_of(ads.GetGroup(AdsMatcher::Placement()).entities(), hasUsesLeft))
        return;
    AdsEntity& config = ads.GetGroup(AdsMatcher::Cfg()).entities()[0];
    if (config.isProcessed()) return;
    // Marked before the service is called, as it may answer within the call. A failed load leaves
    // the mark, so the next try waits for another config.
    config.isProcessed(true);
    ads.CreateEntity().isLoadRewardedVideo(true);
    ads.adsService().Mediator->LoadRewardedVideo();
}

static void DescribeVideo(AdsContext& ads) {
    // The parameters carry the config's id, so without a config nothing is sent.
    if (!ads.hasCfg()) return;
    const InfoComponent& video = ads.info();
    ads.adsService().Mediator->SetRewardedParams({{"adsId", ads.cfg().Id},
                                                  {"adNetwork", video.AdNetwork},
                                                  {"instanceId", video.InstanceId},
                                                  {"auctionId", video.AuctionId},
                                                  {"revenue", ToText(video.Revenue)},
                                                  {"lifetimeRevenue", ToText(video.LifetimeRevenue)},
                                                  {"precision", video.Precision}});
}

FeatureRules AdsBIFeature;

/// The lobby offers a video when there is one. What it brings comes from the server as a message, so that nothing the
/// game says is worth a coin.
void AdsFeature(ecs::Feature& feature, Contexts& contexts) {
    using Is = AdsMatcher;
    AdsContext& ads = contexts.ads();
    // Both are kept by the feature because the systems, and the service in the listener's case,
    // refer to them after this function has returned.
    auto& listener = feature.Keep<AdsListener>(contexts);
    auto& isInitiated = feature.Keep<bool>();

    feature.On("HandleAdsConfigUpdateSystem", contexts.backend(), {BackendMatcher::AdsConfig()},
               [&](const BackendEntity& update) {
                   // Cfg is set behind this test, so the systems that wait for it use adsService()
                   // without asking again.
                   if (ads.hasAdsService() && IsAdsNetworkFeatureOn(contexts.gameInfo()))
                       TakeOver(ads, *update.adsConfig().Config);
               });
    feature.On("UpdateServerRewardedParamsSystem", ads, {Is::Info()}, [&] { DescribeVideo(ads); });
    feature.On("InitAdsServiceSystem", ads, {Is::Cfg()}, [&] {
        // Cfg is replaced with each server update, but Init may run once only. Without a profile
        // the flag stays false, and a later Cfg tries again.
        if (isInitiated || !IsPlayerProfileExist(contexts.playerData())) return;
        isInitiated = true;
        ads.CreateEntity().isInitAdsService(true);
        ads.adsService().Mediator->Init(PlayerProfile(contexts.playerData()).id().Value, listener);
    });
    feature.On("NotifyAppPauseEventToAdsServiceSystem", contexts.input(), {InputMatcher::ApplicationPause()},
               [&](const InputEntity& pause) {
                   if (isInitiated) ads.adsService().Mediator->OnApplicationPause(pause.applicationPause().Value);
               });
    // Any of the three may be the last to arrive, so each wakes LoadNext, which checks all its
    // conditions itself.
    feature.On("CheckForRewardedVideoAvailableSystem", ads,
               {Is::AdsServiceInitialized(), Is::RewardedVideoClosed(), Is::Cfg()}, [&] { LoadNext(ads); });
    feature.On("ShowLobbyAdsButtonSystem", ads, {Is::RewardedVideoLoaded()}, [&] {
        const PlacementComponent* placement = LobbyPlacement(ads);
        // The video may have been loaded for another placement's uses, so the lobby's own count is
        // checked too.
        if (placement && placement->UsesLeft > 0 && IsAdsInLobbyFeatureOn(contexts.gameInfo()))
            ads.isShowLobbyAdsButton(true);
    });
    feature.On("ShowRewardedVideoSystem", ads, {Is::ShowRewardedVideo()}, [&](const AdsEntity& request) {
        if (ads.isRewardedVideoLoaded())
            ads.adsService().Mediator->ShowRewardedVideo(request.showRewardedVideo().PlacementName);
    });
    feature.Add(AdsBIFeature, contexts);
    // RewardedVideoOpened is left out on purpose: OnVideoClosed destroys it.
    feature.Add<ecs::NextFrameCleanupSystem>(
        ads, Is::AnyOf({Is::InitAdsService(), Is::LoadRewardedVideo(), Is::ShowRewardedVideo(),
                        Is::RewardedVideoLoadingFailed(), Is::RewardedVideoShowFailed(), Is::RewardedVideoClicked(),
                        Is::RewardedVideoRewarded(), Is::RewardedVideoClosed()}));
}

}  // namespace game
