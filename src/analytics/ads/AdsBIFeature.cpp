#include "analytics/BIAttributes.h"
#include "analytics/BIEventNameEnum.h"
#include "analytics/BIEventTypeEnum.h"
#include "analytics/ads/Placements.h"
#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "backend/records/CollectAttributes.h"
#include "contexts/Ads.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "util/Format.h"

namespace game {

namespace Name = BIEventNameEnum;
namespace Type = BIEventTypeEnum;

/// With what is known of the latest video.
static BIAttributes Describe(Contexts& contexts, const std::string& placement = {}) {
    AdsContext& ads = contexts.ads();
    const std::string config = ads.hasCfg() ? ads.cfg().Id : "no-cfg";
    std::string level;
    if (IsPlayerProfileExist(contexts.playerData()))
        level = std::to_string(PlayerProfile(contexts.playerData()).level().Value);
    if (!ads.hasInfo()) return {{"placement", placement}, {"ad_config", config}, {"player_level", level}};
    const InfoComponent& video = ads.info();
    return {{"auction_id", video.AuctionId}, {"instance_id", video.InstanceId},
            {"placement", placement},        {"ad_network", video.AdNetwork},
            {"country", video.Country},      {"revenue", ToText(video.Revenue)},
            {"precision", video.Precision},  {"lifetime_revenue", ToText(video.LifetimeRevenue)},
            {"ad_config", config},           {"player_level", level}};
}

static void Report(Contexts& contexts, const char* name, const char* type, const std::string& subtype = "",
                   BIAttributes attributes = {}) {
    BIEntity& event = contexts.bI().CreateEntity();
    event.AddBIEvent(name);
    event.AddBIEventType(type);
    if (!subtype.empty()) event.AddBIEventSubType(subtype);
    if (!attributes.entries().empty()) event.AddBIEventAttributes(std::make_shared<BIAttributes>(attributes));
}

static void ReportFailure(Contexts& contexts, const char* name, const char* type, const char* subtype,
                          const std::string& description, int code) {
    BIAttributes attributes = Describe(contexts);
    const BIAttributes failure{{"error_code", code}, {"error_description", description}};
    for (const auto& [key, value] : failure.entries()) attributes.Add(key, value);
    Report(contexts, name, type, subtype, std::move(attributes));
}

static void ReportButton(Contexts& contexts, const char* type) {
    const PlacementComponent* placement = LobbyPlacement(contexts.ads());
    const std::string name = placement ? placement->PlacementName : "";
    if (IsAdsNetworkFeatureOn(contexts.gameInfo()))
        Report(contexts, Name::LobbyADSBtn, type, name, Describe(contexts, name));
}

static void ReportReward(Contexts& contexts, const char* type, const char* subtype = "") {
    std::string source = "no-placement";
    for (const GameFlowEntity& entity : contexts.gameFlow()
                                            .GetGroup(GameFlowMatcher::AllOf({GameFlowMatcher::CurrentlyShownReward(),
                                                                              GameFlowMatcher::CollectReward()}))
                                            .entities())
        if (const auto& attributes = entity.collectReward().Attributes) source = attributes->SourceId;
    Report(contexts, Name::AdsRvCollect, type, subtype, Describe(contexts, source));
}

static void ButtonsFeature(ecs::Feature& events, Contexts& contexts) {
    events.On("SendShowLobbyAdsButtonBISystem", contexts.ads(), {AdsMatcher::ShowLobbyAdsButton()},
              [&] { ReportButton(contexts, Type::ShowNew); });
    events.On("SendHideLobbyAdsButtonBISystem", contexts.ads(), {Removed(AdsMatcher::ShowLobbyAdsButton())},
              [&] { ReportButton(contexts, Type::Hide); });
    events.On("SendClickAdsBISystem", contexts.input(), {InputMatcher::InputEvent()}, [&](const InputEntity& input) {
        const InputEventComponent& event = input.inputEvent();
        if (event.EventType != InputEventType::PointerClick) return;
        if (event.ViewAlias == ViewsLookup::BottomBarViewName &&
            event.ElementAlias == ViewsLookup::BottomBarView::AdsVideoButton)
            ReportButton(contexts, Type::ClickNew);
        if (event.ViewAlias == ViewsLookup::AdsCollectRewardPopupViewName)
            ReportReward(contexts, Type::ClickNew, Type::Collect);
    });
    events.On("BIShowHideAdsRVCollectBISystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  if (popup.popupRequest().Alias == PopupAlias::AdsCollectRewardPopup)
                      ReportReward(contexts, popup.popupRequest().Show ? Type::ShowNew : Type::CloseNew);
              });
}

/// Tells the server of each step from the offer of a video to its reward.
void AdsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using Is = AdsMatcher;
    AdsContext& ads = contexts.ads();

    const auto report = [&](const char* name, const char* type, const char* subtype = "") {
        return [&contexts, name, type, subtype] { Report(contexts, name, type, subtype, Describe(contexts)); };
    };
    events.Add(ButtonsFeature, contexts);
    events.On("SendInitAdsBIEventSystem", ads, {Is::InitAdsService()},
              [&] { Report(contexts, Name::AdsInit, Type::Start); });
    events.On("SendInitCompletedAdsBIEventSystem", ads, {Is::AdsServiceInitialized()},
              [&] { Report(contexts, Name::AdsInit, Type::Completed); });
    events.On("SendRvLoadStartBIEventSystem", ads, {Is::LoadRewardedVideo()},
              report(Name::AdsRvLoading, Type::Request));
    events.On("SendRvLoadedBIEventSystem", ads, {Is::RewardedVideoLoaded()},
              report(Name::AdsRvLoading, Type::Response));
    events.On("SendRvLoadFailedBIEventSystem", ads, {Is::RewardedVideoLoadingFailed()}, [&](const AdsEntity& failed) {
        const auto& [description, code] = failed.rewardedVideoLoadingFailed();
        ReportFailure(contexts, Name::AdsRvLoading, Type::Failed, "", description, code);
    });
    events.On("SendRvAvailableBIEventSystem", ads, {Is::RewardedVideoStatus()}, [&] {
        const bool isAvailable = ads.rewardedVideoStatus().Available;
        Report(contexts, Name::AdsRvAvailable, isAvailable ? Type::True : Type::False, "", Describe(contexts));
    });
    events.On("SendRvOpenedBIEventSystem", ads, {Is::RewardedVideoOpened()},
              report(Name::AdsRv, Type::ShowNew, "success"));
    events.On("SendRvShowFailedBIEventSystem", ads, {Is::RewardedVideoShowFailed()}, [&](const AdsEntity& failed) {
        const auto& [description, code] = failed.rewardedVideoShowFailed();
        ReportFailure(contexts, Name::AdsRv, Type::ShowNew, Type::Failed, description, code);
    });
    events.On("SendRvClickBIEventSystem", ads, {Is::RewardedVideoClicked()}, [&](const AdsEntity& clicked) {
        Report(contexts, Name::AdsRv, Type::ClickNew, "",
               Describe(contexts, clicked.rewardedVideoClicked().PlacementName));
    });
    events.On("SendRvShowingCompleteBIEventSystem", ads, {Is::RewardedVideoRewarded()}, [&](const AdsEntity& watched) {
        Report(contexts, Name::AdsRv, Type::Completed, "",
               Describe(contexts, watched.rewardedVideoRewarded().PlacementName));
    });
    events.On("SendRvClosedBiEventSystem", ads, {Is::RewardedVideoClosed()}, report(Name::AdsRv, Type::BackToGame));
}

}  // namespace game
