/*
 * Carries a link from the platform into the game. ReceiveLink parks it in a static string, a
 * system that runs each frame turns it into an entity, and Examine sorts it: a coupon becomes
 * pending, another link is noted as where the player comes from, and a partner's link asks for a
 * call back. That call waits until the player's profile exists.
 */
#include <algorithm>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Mobile.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "engine/platform/Codecs.h"
#include "gameinfo/Profiles.h"
#include "platform/links/Links.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

// Room for one link; empty means that none is waiting.
static std::string received;

void ReceiveLink(std::string link) { received = std::move(link); }

static void TakeCoupon(Contexts& contexts, const std::string& coupon) {
    // OpenPendingCouponFeature watches this component and asks the server about the coupon.
    contexts.gameFlow().ReplacePendingCoupon(coupon);
    contexts.plugins().CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::Coupon, "Coupon", coupon);
}

// Taken by value to be put in lower case on the spot, so the text searched for must be lower case
// too. The unsigned char matters, as tolower is undefined for most negative values.
static bool IsFromPartner(std::string link) {
    std::ranges::transform(link, link.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return link.find("partnerredirect_111122") != link.npos;
}

/// What a link says is heeded once.
static void Examine(Contexts& contexts, const std::string& link) {
    static const Logger logger("LinksFeature");
    MobileContext& mobile = contexts.mobile();
    if (link.find(':') == link.npos) return logger.Warning("'{0}' is no link", link);
    if (const std::optional<std::string> coupon = engine::QueryValue(link, "coupon"))
        TakeCoupon(contexts, *coupon);
    else if (!mobile.hasDeepLinkAttribution())
        mobile.ReplaceDeepLinkAttribution(link);
    // Stands outside the choice above, so a link with a coupon can be a partner's as well.
    if (IsFromPartner(link)) mobile.CreateEntity().isReceivedPartnerDeepLink(true);
}

/// Tells the partner's game who plays here, as soon as that is known.
static void CallPartner(Contexts& contexts) {
    const auto calls = contexts.mobile().GetGroup(MobileMatcher::ReceivedPartnerDeepLink()).entities();
    // The link and the profile may come in either order, so both set this off, and it does nothing
    // until the two are there.
    if (calls.size() == 0 || !IsPlayerProfileExist(contexts.playerData())) return;
    // Three waiting links still open the partner's game just once.
    for (MobileEntity& call : calls) call.Destroy();
    contexts.input().CreateEntity().AddApplicationOpenUrl(
        Format("partnerapp://app/user/pipvale/{0}", PlayerProfile(contexts.playerData()).id().Value));
}

/// A link may bring a coupon, tell where the player comes from, or want to know who that is.
void LinksFeature(ecs::Feature& links, Contexts& contexts) {
    MobileContext& mobile = contexts.mobile();

    links.EachFrame("CheckIfThereIsDeeplinkToProcessSystem", [&] {
        // The exchange empties the slot; otherwise the same link would become a new entity on each
        // frame.
        if (!received.empty()) mobile.CreateEntity().AddAppOpenAttribute(std::exchange(received, {}));
    });
    links.On("ProcessAppOpenAttributeSystem", mobile, {MobileMatcher::AppOpenAttribute()}, [&](MobileEntity& link) {
        Examine(contexts, link.appOpenAttribute().Value);
        link.isReadyToDestroy(true);
    });
    links.On("CallbackPartnerSystem", mobile, {MobileMatcher::ReceivedPartnerDeepLink()},
             [&] { CallPartner(contexts); });
    links.On("CallbackPartnerSystem", contexts.playerData(), {PlayerDataMatcher::Id()}, [&] { CallPartner(contexts); });
}

}  // namespace game
