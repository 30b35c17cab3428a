/*
 * Describes the welcome step of the featured queue: a popup with the bonus amount from the
 * player's config, which ends the step when it is asked to close.
 */
#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static FeaturedStepStart ShowWelcome(Contexts& contexts) {
    // Has to come first, since the amount below is read through several pointers without further
    // checks.
    if (!HasValidWelcomeConfig(contexts.gameInfo())) return FeaturedStepStart::NothingToShow;
    PopupEntity* popup = OpenPopup(contexts.popup(), LobbyPopup::Welcome);
    // Without a popup nothing would ever close, so the step is reported as empty and the queue
    // moves on.
    if (!popup) return FeaturedStepStart::NothingToShow;
    popup->AddWelcomBonusInfo(FindConfig(contexts.gameInfo())->UserInfo->Wb->Amount);
    return FeaturedStepStart::Shown;
}

static const FeaturedStep welcome({.Alias = FeaturedQueueStepAlias::Welcome,
                                   .Show = ShowWelcome,
                                   .EndsWhenAskedToClose = {LobbyPopup::Welcome}});

}  // namespace game
