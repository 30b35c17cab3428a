/*
 * Offers players a Facebook login in a popup and asks the server for the present that goes with
 * it. The popup can come from the featured queue, from the ShowFbConnectionPopup event or after
 * the minigames popup has closed; each way needs the feature switch and the flag
 * isShowFbConnectionPopup. The close button lowers that flag, so the offer stays away until
 * something raises it again. When the popup shows, the server gets an acknowledgement.
 */
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/InvFriends.h"
#include "backend/records/Invite.h"
#include "backend/records/Popups.h"
#include "backend/requests/AckFbConnectPopupShownRequest.h"
#include "backend/requests/GetFbConnectionBonusRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "platform/login/LoginService.h"
#include "popups/MinigamesPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/FbConnectionPopupView.h"

namespace game {
namespace {

/// The server has seen that the purse is nearly empty, and has a present for whoever signs in.
class FbConnectionPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::FbConnection; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Each step down to InvFriends may be missing from the config; then the text keeps what it
        // had.
        const ConfigSignature* config = FindConfig(C().gameInfo());
        if (config && config->Popups && config->Popups->Invite && config->Popups->Invite->InvFriends)
            _amount->text(ToPriceFormat(config->Popups->Invite->InvFriends->FbConnectAmount));
        if (const Ftrs* features = FindFeatures(C().gameInfo()); features && features->InviteFriends.E)
            _friends->text(features->InviteFriends.Title);
        // The base class comes last, when both texts are already filled in.
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Text> _amount, _friends;
};

}  // namespace

const engine::ComponentClass FbConnectionPopupView::type = engine::Describe<FbConnectionPopupView>(
    "FbConnectionPopupView",
    {{"amount", &FbConnectionPopupView::_amount}, {"friends", &FbConnectionPopupView::_friends}}, {}, &PopupView::type);

static const ViewInput input(ViewsLookup::FbConnectionPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::FbConnectionPopupView::CloseButton, [&] {
        CloseByButton(contexts.popup(), PlatformPopup::FbConnection);
        contexts.gameFlow().isShowFbConnectionPopup(false);
    });
    on.OnClick(ViewsLookup::FbConnectionPopupView::ConnectButton, [&] {
        LoginService& logins = *contexts.plugins().loginService();
        // The popup isn't closed here, whether or not a login starts.
        if (!logins.HasProfile(LoginType::Facebook)) logins.InitiateLogin({LoginType::Facebook}, true);
    });
});

/// Whoever has signed in since the last time gets the present.
static FeaturedStepStart AskForBonus(Contexts& contexts) {
    // The step ends at once with NothingToShow, so the queue doesn't wait for the server's answer.
    Tell(contexts, GetFbConnectionBonusRequest());
    return FeaturedStepStart::NothingToShow;
}

static FeaturedStepStart OfferConnection(Contexts& contexts) {
    // The flag and the switch are read when the queue reaches this step, not when it is set up, so
    // a refusal earlier in the session counts.
    if (!IsFbConnectionPopupFeatureOn(contexts.gameInfo()) || !contexts.gameFlow().isShowFbConnectionPopup())
        return FeaturedStepStart::NothingToShow;
    OpenPopup(contexts.popup(), PlatformPopup::FbConnection);
    return FeaturedStepStart::Shown;
}

static const FeaturedStep bonus({.Alias = FeaturedQueueStepAlias::FbConnectBonus, .Show = AskForBonus});
// The queue's step is tied to the popup it opens: EndsWhenGone names the same alias that
// OfferConnection passes to OpenPopup.
static const FeaturedStep connection({.Alias = FeaturedQueueStepAlias::FbConnection,
                                      .Show = OfferConnection,
                                      .EndsWhenGone = {PlatformPopup::FbConnection}});

static void OpenFbConnectionPopup(Contexts& contexts) {
    // Events can come at any time, so this path checks the lobby itself, which OfferConnection
    // doesn't. While the minigames popup is showing or pending nothing opens and nothing is lost,
    // because its closing calls this function again.
    if (IsIn(contexts.gameFlow(), GameState::Lobby) && contexts.gameFlow().isShowFbConnectionPopup() &&
        IsFbConnectionPopupFeatureOn(contexts.gameInfo()) &&
        !IsShowingNowOrPending(contexts.popup(), MinigamesPopup::MiniGames))
        OpenPopup(contexts.popup(), PlatformPopup::FbConnection);
}

void FbConnectionPopupFeature(ecs::Feature& popups, Contexts& contexts) {
    popups.On("ShowFbConnectionPopupWhenEventReceivedSystem", contexts.gameFlow(),
              {GameFlowMatcher::ShowFbConnectionPopup()}, [&] { OpenFbConnectionPopup(contexts); });
    OnPopupClosed(popups, "ShowFbConnectionPopupWhenMinigamesClosedSystem", contexts, {MinigamesPopup::MiniGames},
                  [&] { OpenFbConnectionPopup(contexts); });
    popups.On("SendAckWhenConnectionPopupShownSystem", contexts.popup(), {PopupMatcher::PopupShowing()},
              [&](const PopupEntity& popup) {
                  // The rule runs for whichever popup shows, so the alias picks out this one; it
                  // may be read only after hasPopupRequest. Without a request manager the
                  // acknowledgement is left out.
                  if (popup.hasPopupRequest() && popup.popupRequest().Alias == PlatformPopup::FbConnection &&
                      contexts.dI().hasRequestManagerHolder())
                      Tell(contexts, AckFbConnectPopupShownRequest());
              });
}

}  // namespace game
