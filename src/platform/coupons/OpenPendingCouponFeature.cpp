/*
 * Brings coupons to the popup from two sources: the one pending in the game flow and the one named
 * in the config at the start. Both go through Issue, which asks the server about the id and hands
 * back the coupon's data or null. Putting the data on the popup sets off the download of its
 * pictures. The start coupon has two featured steps: the first asks the server and shows a coin
 * coupon, or lays a location coupon aside in the game info for the second.
 */
#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/CouponData.h"
#include "backend/records/Cpn.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/GetCouponRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/AfterPopups.h"
#include "popups/Bubbles.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupPictures.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("game::OpenPendingCouponSystem");

// None is the fallback for the type. OpenPending shows a coupon of any type, while
// ShowCoinItemCoupon passes over one with None.
static CouponInfoComponent ToInfo(const CouponData& data) {
    return {.Id = data.Id,
            .Type = FromWire(data.Type, CouponType::None),
            .IsNew = data.IsNew,
            .BackgroundImageUrl = data.Background,
            .ItemImageUrl = data.Image,
            .TitleText = data.Title,
            .ButtonText = data.Button,
            .DescriptionText = data.Description,
            .ItemText = data.Text,
            .Amount = data.Amount};
}

static void ShowCoupon(PopupContext& popups, const CouponInfoComponent& coupon) {
    // OpenPopup may give null, and then the coupon is dropped.
    if (PopupEntity* popup = OpenPopup(popups, PlatformPopup::Coupon)) popup->Put(coupon);
}

/// While the player waits. The server's answer may be that there is no such coupon: null. Without an answer it is as
/// good as before.
static void Issue(Contexts& contexts, const std::string& id, std::function<void(const CouponInfoComponent*)> onAnswer,
                  std::function<void()> onFailure) {
    // The receiver gets a pointer to a local, good for the length of the call; whoever needs the
    // coupon later must copy it.
    const auto answered = [&contexts, onAnswer = std::move(onAnswer)](const Request<GetCouponRequest>& request) {
        ShowWaiting(contexts.popup(), false);
        const CouponInfoComponent coupon = ToInfo(request.Response);
        // The server can say no in two ways: by refusing the request, or by answering with an
        // ErrorMessage. Both end in the same bubble and a null.
        const bool isValid = !request.isRefused() && request.Response.ErrorMessage.empty();
        if (!isValid) {
            logger.Warning("OpenCouponSystem.Execute: cant issue coupon");
            ShowInfoBubble(contexts.popup(), "This coupon isn't valid.");
        }
        onAnswer(isValid ? &coupon : nullptr);
    };
    // Kept apart from the null answer, so that a caller can tell "no such coupon" from "nobody
    // knows" and hold on to the coupon in the second case.
    const auto failed = [&contexts, onFailure = std::move(onFailure)](std::exception_ptr) {
        logger.Warning("OpenCouponSystem.Execute: request completed with error");
        ShowWaiting(contexts.popup(), false);
        ShowInfoBubble(contexts.popup(), "No answer came. Your coupon is still good.");
        onFailure();
    };
    logger.Info("OpenCouponSystem.Execute: {0}", id);
    ShowWaiting(contexts.popup(), true);
    GetCouponRequest request;
    request.CpnId = id;
    contexts.dI().requestManager()->Send(std::move(request)).Timeout(SecondsToWait)(answered, failed).Forget();
}

static void OpenPending(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Copied, since the pending coupon may be replaced or removed before the answer comes.
    const std::string id = gameFlow.pendingCoupon().CouponId;
    const auto onAnswer = [&, id](const CouponInfoComponent* coupon) {
        // A newer coupon may have come while the request ran. If "A" was asked about and "B" is
        // pending by now, B stays. Otherwise the coupon is removed whether valid or not, so a bad
        // one isn't asked about again.
        if (gameFlow.hasPendingCoupon() && gameFlow.pendingCoupon().CouponId == id) gameFlow.RemovePendingCoupon();
        if (coupon) ShowCoupon(contexts.popup(), *coupon);
    };
    // A failure removes nothing: the coupon stays pending until isDue is set again.
    Issue(contexts, id, onAnswer, [] {});
}

/// Shows the coupon that a link has brought. Without an answer it is asked for again after the next match.
void OpenPendingCouponFeature(ecs::Feature& coupons, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Both systems below use it long after this function has returned, so it is kept by the
    // feature and can't be a plain local.
    auto& isDue = coupons.Keep<bool>();
    coupons.On("AwaitPendingCouponSystem", gameFlow, {GameFlowMatcher::PendingCoupon(), GameFlowMatcher::GameState()},
               [&] { isDue = true; });
    InQuietLobby(
        coupons, "OpenPendingCouponSystem", contexts, [&] { return isDue && gameFlow.hasPendingCoupon(); },
        [&] {
            // Cleared before the request goes out: the coupon stays pending until the answer, so
            // the condition above would otherwise still hold and could send the request again.
            isDue = false;
            OpenPending(contexts);
        });
    coupons.On("CouponPopupDownloadResourcesSystem", contexts.popup(), {PopupMatcher::CouponInfo()},
               [&](PopupEntity& popup) {
                   if (!popup.hasPopupRequest()) return;
                   const CouponInfoComponent& coupon = popup.couponInfo();
                   // The order of the addresses matters: the background is taken from place 0 and
                   // the item from place 1. CouponPopupView shows nothing until this resource is
                   // there.
                   LoadPictures(contexts, popup, {coupon.BackgroundImageUrl, coupon.ItemImageUrl},
                                [](PopupEntity& popup, const std::vector<engine::SpritePtr>& pictures) {
                                    popup.ReplaceCouponResource(pictures[0], pictures[1]);
                                });
               });
}

/// The coupon that comes with the start. One for a place has a step of its own.
static FeaturedStepStart ShowCoinItemCoupon(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // Each record on the way to the id may be absent, and an empty id counts as no coupon.
    if (!config || !config->UserInfo || !config->UserInfo->Cpn || config->UserInfo->Cpn->CouponId.empty())
        return FeaturedStepStart::NothingToShow;
    // A coin coupon leaves the step open, to end with its popup. In the other cases, null
    // included, no popup opens, so the step has to be finished here or the queue would stay on it.
    const auto onAnswer = [&](const CouponInfoComponent* coupon) {
        if (coupon && coupon->Type == CouponType::CoinsItem) return ShowCoupon(contexts.popup(), *coupon);
        if (coupon && coupon->Type == CouponType::Location) contexts.gameInfo().CreateEntity().Put(*coupon);
        FinishFeaturedStep(contexts.featured());
    };
    Issue(contexts, config->UserInfo->Cpn->CouponId, onAnswer, [&] { FinishFeaturedStep(contexts.featured()); });
    // Returned before the answer is known, which is why both callbacks must see to the end of the
    // step.
    return FeaturedStepStart::Shown;
}

static FeaturedStepStart ShowLocationCoupon(Contexts& contexts) {
    const auto coupons = contexts.gameInfo().GetGroup(GameInfoMatcher::CouponInfo()).entities();
    if (coupons.size() == 0) return FeaturedStepStart::NothingToShow;
    // The data still belong to the entity, so it may be destroyed only after they have been passed
    // on. One coupon is taken per call.
    ShowCoupon(contexts.popup(), coupons[0].couponInfo());
    coupons[0].Destroy();
    return FeaturedStepStart::Shown;
}

// The second step shows what the first has laid aside, so it finds that coupon only if it runs
// later.
static const FeaturedStep steps[] = {FeaturedStep({.Alias = FeaturedQueueStepAlias::CoinItemCoupon,
                                                   .Show = ShowCoinItemCoupon,
                                                   .EndsWhenAskedToClose = {PlatformPopup::Coupon}}),
                                     FeaturedStep({.Alias = FeaturedQueueStepAlias::LocationCoupon,
                                                   .Show = ShowLocationCoupon,
                                                   .EndsWhenAskedToClose = {PlatformPopup::Coupon}})};

}  // namespace game
