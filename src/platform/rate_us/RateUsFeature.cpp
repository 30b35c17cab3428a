/*
 * Turns reasons to ask for a rating, kept as RateUsEvent entities in the GameFlow context, into a
 * chain of popups. The config creates a reason; then either the featured queue or a quiet lobby
 * finds it and calls AskForStars, which uses up the reasons. Closing a popup of the chain leads on
 * to the coins or, once none is left, releases the wallet and ends the featured step.
 */
#include <algorithm>

#include "app/BuildSettings.h"
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Popups.h"
#include "backend/records/RateUsUpdateData.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/WalletHolds.h"
#include "popups/AfterPopups.h"
#include "popups/PlatformPopup.h"

namespace game {

/// Null without one. The server has more of them, which lead to nothing; nor is there a store to rate in for browsers.
static const GameFlowEntity* FindReason(GameFlowContext& gameFlow) {
    if (!BuildSettings::IsMobilePlatform()) return nullptr;
    for (const GameFlowEntity& reason : gameFlow.GetGroup(GameFlowMatcher::RateUsEvent()).entities()) {
        const RateUsEvent event = reason.rateUsEvent().RateUsEvent;
        if (event == RateUsEvent::FirstPurchase || event == RateUsEvent::WinsGamesInARow) return &reason;
    }
    return nullptr;
}

static void AskForStars(Contexts& contexts) {
    // The event is put on the popup because the reasons are destroyed next, and the request to the
    // server needs it later. Callers must have checked FindReason, since its result is
    // dereferenced here.
    if (PopupEntity* popup = OpenPopup(contexts.popup(), PlatformPopup::RateUsSubmitPopup))
        popup->Put(FindReason(contexts.gameFlow())->rateUsEvent());
    // Reasons of the kinds that FindReason passes over go too, so one question answers for them
    // all.
    for (GameFlowEntity& reason : contexts.gameFlow().GetGroup(GameFlowMatcher::RateUsEvent()).entities())
        reason.Destroy();
}

static bool IsPlayerBusy(PopupContext& popups) {
    return std::ranges::any_of(popups.GetGroup(PopupMatcher::PopupRequest()).entities(), [](const PopupEntity& popup) {
        // A popup that is still pending doesn't count, nor do tutorials and news.
        const auto [alias, show] = popup.popupRequest();
        return show && popup.isPopupShowing() && !IsTutorial(alias) && !IsNews(alias);
    });
}

static const FeaturedStep step({.Alias = FeaturedQueueStepAlias::RateUs, .Show = [](Contexts& contexts) {
                                    if (!FindReason(contexts.gameFlow()) || IsPlayerBusy(contexts.popup()))
                                        return FeaturedStepStart::NothingToShow;
                                    AskForStars(contexts);
                                    // The step stays current until
                                    // RateUsFeaturedStepCompleteSystem finishes it.
                                    return FeaturedStepStart::Shown;
                                }});

/// One leads to the next.
static const std::vector<PopupAlias> popups{PlatformPopup::RateUsSubmitPopup, PlatformPopup::RateUsRatePopup,
                                            PlatformPopup::RateUsFeedbackPopup, PlatformPopup::RateUsCollectPopup};

/// Asks happy players for stars, and thanks them with coins.
void RateUsFeature(ecs::Feature& rating, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    OnConfig(rating, "InitRateUsEventSystem", contexts, [&](const ConfigSignature& config) {
        if (config.Popups && config.Popups->RateUsEvent)
            gameFlow.CreateEntity().AddRateUsEvent(config.Popups->RateUsEvent->Event);
    });
    // Losing the gamble removes the reasons of wins in a row; a first purchase still counts.
    rating.On("CancelRateUsEventWhenDoubleOrNothingFailedSystem", contexts.gameplay(),
              {GameplayMatcher::DoubleOrNothingResult()}, [&](const GameplayEntity& gamble) {
                  if (gamble.doubleOrNothingResult().IsWin) return;
                  for (GameFlowEntity& reason : gameFlow.GetGroup(GameFlowMatcher::RateUsEvent()).entities())
                      if (reason.rateUsEvent().RateUsEvent == RateUsEvent::WinsGamesInARow) reason.Destroy();
              });
    InQuietLobby(
        rating, "ShowRateUsIfPossibleSystem", contexts, [&] { return FindReason(gameFlow); },
        [&] { AskForStars(contexts); });

    // Runs whether the player went to the store or just closed the popup. The system below relies
    // on the coins popup being open or pending by then; otherwise it would release the wallet and
    // end the step too early.
    OnPopupClosed(rating, "ShowRateUsCollectPopupSystem", contexts,
                  {PlatformPopup::RateUsRatePopup, PlatformPopup::RateUsFeedbackPopup}, [&] {
                      if (IsRateUsRewardFeatureOn(contexts.gameInfo()))
                          OpenPopup(contexts.popup(), PlatformPopup::RateUsCollectPopup);
                  });
    OnPopupClosed(rating, "RateUsFeaturedStepCompleteSystem", contexts, popups, [&] {
        const auto isThere = [&](PopupAlias popup) { return IsShowingNowOrPending(contexts.popup(), popup); };
        if (std::ranges::any_of(popups, isThere)) return;
        // Reached also when the first popup was closed without sending, in which case nothing was
        // held.
        ReleaseWallet(contexts.gameInfo(), WalletHolder::RateUs);
        // From the lobby the chain runs without being the current step, and another feature's step
        // must not be finished.
        if (GetCurrentStepAlias(contexts.featured()) == FeaturedQueueStepAlias::RateUs)
            FinishFeaturedStep(contexts.featured());
    });
}

}  // namespace game
