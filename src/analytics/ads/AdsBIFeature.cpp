/*
 * Reports the life of a rewarded video: the service starts, a video is requested, loaded or
 * refused, shown, clicked, watched and closed, and its reward collected. Each rule waits for one
 * component in the ads context and turns it into an event, with attributes from Describe or
 * DescribeNext. Which of the two is used matters, because the context keeps the details of the
 * latest video until others take their place.
 */
#include "analytics/EventTable.h"
#include "analytics/ads/Placements.h"
#include "app/Features.h"
#include "backend/records/CollectAttributes.h"
#include "contexts/Ads.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "popups/LobbyPopup.h"
#include "views/AdsCollectRewardPopupView.h"
#include "views/BottomBarView.h"

namespace game {

/// For a video that is still to come.
static BIAttributes DescribeNext(Contexts& contexts, const std::string& placement) {
    // Leaves out the details in InfoComponent, which would belong to an earlier video. Before
    // there is a profile, the level is sent as empty text; without a config, the id is "no-cfg".
    AdsContext& ads = contexts.ads();
    std::string level;
    if (IsPlayerProfileExist(contexts.playerData()))
        level = std::to_string(PlayerProfile(contexts.playerData()).level().Value);
    return {{"placement", placement}, {"ad_config", ads.hasCfg() ? ads.cfg().Id : "no-cfg"}, {"player_level", level}};
}

/// With what is known of the latest video.
static BIAttributes Describe(Contexts& contexts, const std::string& placement) {
    BIAttributes attributes = DescribeNext(contexts, placement);
    // Before the first video there are no details, and the three attributes from DescribeNext are
    // all that is sent.
    if (!contexts.ads().hasInfo()) return attributes;
    const InfoComponent& video = contexts.ads().info();
    attributes.Add({{"auction_id", video.AuctionId},
                    {"instance_id", video.InstanceId},
                    {"ad_network", video.AdNetwork},
                    {"country", video.Country},
                    {"revenue", video.Revenue},
                    {"precision", video.Precision},
                    {"lifetime_revenue", video.LifetimeRevenue}});
    return attributes;
}

// Works on its own copy, so what the caller holds isn't changed.
static BIAttributes WithError(BIAttributes attributes, const std::string& description, int code) {
    attributes.Add({{"error_code", code}, {"error_description", description}});
    return attributes;
}

static std::string ButtonPlacement(Contexts& contexts) {
    const PlacementComponent* placement = LobbyPlacement(contexts.ads());
    // The lobby may have no placement at the moment.
    return placement ? placement->PlacementName : "";
}

static BIAttributes DescribeButton(Contexts& contexts) { return Describe(contexts, ButtonPlacement(contexts)); }

// Finds where the reward on screen came from. Rewards without attributes are passed over; if
// several have them, the last one counts, and if none has, "no-placement" is sent.
static BIAttributes DescribeReward(Contexts& contexts) {
    using Is = GameFlowMatcher;
    const auto rewards = contexts.gameFlow().GetGroup(Is::AllOf({Is::CurrentlyShownReward(), Is::CollectReward()}));
    std::string source = "no-placement";
    for (const GameFlowEntity& entity : rewards.entities())
        if (const auto& attributes = entity.collectReward().Attributes) source = attributes->SourceId;
    return Describe(contexts, source);
}

// Covers the button in the lobby and the popup that hands out the reward. The button is told of
// only while the ads feature is on; the popup's rows don't ask.
static void ButtonsFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    const auto isOn = [](Contexts& contexts) { return IsAdsNetworkFeatureOn(contexts.gameInfo()); };
    const auto report = [=, &contexts](const char* type) {
        if (isOn(contexts))
            ReportEvent(contexts.bI(), "rv_btn", type, ButtonPlacement(contexts), DescribeButton(contexts));
    };
    events.On("SendShowLobbyAdsButtonBISystem", contexts.ads(), {AdsMatcher::ShowLobbyAdsButton()},
              [=] { report("show"); });
    // The button is a component that comes and goes, so its removal is what counts as hiding.
    events.On("SendHideLobbyAdsButtonBISystem", contexts.ads(), {Removed(AdsMatcher::ShowLobbyAdsButton())},
              [=] { report("hide"); });
    // isOn serves as the condition of the row, and the next two functions are called when a click
    // is told, so they give the placement of that moment.
    AddEvents(
        events, contexts, "rv_btn",
        {{Clicked(BottomBarViewName, BottomBarView::AdsVideoButton, isOn), "click", ButtonPlacement, DescribeButton}});
    // The next video may be there before its reward has been collected.
    auto& reward = events.Keep<BIAttributes>();
    // Filled when the popup opens and handed out again for click and close. If video A is being
    // collected while B loads, the context may already hold B's auction id, but all three events
    // carry A's. The row for opening must therefore keep using describe, or the others would
    // repeat an older reward.
    const auto describe = [&](Contexts& contexts) { return reward = DescribeReward(contexts); };
    const auto remember = [&](Contexts&) { return reward; };
    AddEvents(events, contexts, "rv_collect",
              {
                  {Opened(LobbyPopup::AdsCollectRewardPopup), "show", "", describe},
                  {Clicked(AdsCollectRewardPopupViewName, AdsCollectRewardPopupView::CollectBtn), "click", "collect",
                   remember},
                  {Closed(LobbyPopup::AdsCollectRewardPopup), "close", "", remember},
              });
}

/// Tells the server of each step from the offer of a video to its reward.
void AdsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using Is = AdsMatcher;
    AdsContext& ads = contexts.ads();
    BIContext& bI = contexts.bI();

    // Builds a rule for events that need nothing from their entity. The three texts are copied,
    // since these parameters are gone when the rule runs; contexts and bI outlive it and are
    // captured by reference. Describe is called at that later time, not here.
    const auto report = [&](const char* name, const char* type, const char* subtype = "") {
        return [&, name, type, subtype] { ReportEvent(bI, name, type, subtype, Describe(contexts, "")); };
    };
    events.Add(ButtonsFeature, contexts);
    events.On("SendInitAdsBIEventSystem", ads, {Is::InitAdsService()},
              [&] { ReportEvent(bI, "iron_source_init", "start"); });
    events.On("SendInitCompletedAdsBIEventSystem", ads, {Is::AdsServiceInitialized()},
              [&] { ReportEvent(bI, "iron_source_init", "completed"); });
    // The video is only being asked for, so details in the context would be those of the one
    // before.
    events.On("SendRvLoadStartBIEventSystem", ads, {Is::LoadRewardedVideo()},
              [&] { ReportEvent(bI, "rv_loading", "request", "", DescribeNext(contexts, "")); });
    events.On("SendRvLoadedBIEventSystem", ads, {Is::RewardedVideoLoaded()}, report("rv_loading", "response"));
    // Nothing was loaded, so the details of a former video are left out here too. Description and
    // code are taken in the order in which the component declares them.
    events.On("SendRvLoadFailedBIEventSystem", ads, {Is::RewardedVideoLoadingFailed()}, [&](const AdsEntity& failed) {
        const auto& [description, code] = failed.rewardedVideoLoadingFailed();
        ReportEvent(bI, "rv_loading", "failed", "", WithError(DescribeNext(contexts, ""), description, code));
    });
    // The answer stands in the type, as "true" or "false", and is told whenever the status is set.
    events.On("SendRvAvailableBIEventSystem", ads, {Is::RewardedVideoStatus()}, [&] {
        ReportEvent(bI, "rv_available", ads.rewardedVideoStatus().Available ? "true" : "false", "",
                    Describe(contexts, ""));
    });
    events.On("SendRvOpenedBIEventSystem", ads, {Is::RewardedVideoOpened()}, report("rv_ad", "show", "success"));
    // Shares name and type with a video that opened; the subtype tells success from failure.
    // Unlike a failed load this has a video, so its details are sent along.
    events.On("SendRvShowFailedBIEventSystem", ads, {Is::RewardedVideoShowFailed()}, [&](const AdsEntity& failed) {
        const auto& [description, code] = failed.rewardedVideoShowFailed();
        ReportEvent(bI, "rv_ad", "show", "failed", WithError(Describe(contexts, ""), description, code));
    });
    // Click and reward name their placement themselves, so it is taken from the entity that
    // reports them.
    events.On("SendRvClickBIEventSystem", ads, {Is::RewardedVideoClicked()}, [&](const AdsEntity& clicked) {
        ReportEvent(bI, "rv_ad", "click", "", Describe(contexts, clicked.rewardedVideoClicked().PlacementName));
    });
    events.On("SendRvShowingCompleteBIEventSystem", ads, {Is::RewardedVideoRewarded()}, [&](const AdsEntity& watched) {
        ReportEvent(bI, "rv_ad", "completed", "", Describe(contexts, watched.rewardedVideoRewarded().PlacementName));
    });
    // Told for each closed video, whether or not it was watched to its end; that is what
    // "completed" says.
    events.On("SendRvClosedBiEventSystem", ads, {Is::RewardedVideoClosed()}, report("rv_ad", "back_to_game"));
}

}  // namespace game
