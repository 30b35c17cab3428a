/*
 * Handles a request to invite friends, reports to the server who was invited, and adds the
 * currency and share features. An invitation goes to the page around the game first; if that
 * doesn't take it, the Facebook dialog opens for a player who is logged in, and a login starts for
 * one who isn't. Both requests arrive as state in a context and are cleared by their handler, so
 * that the next one counts as new.
 */
#include <boost/algorithm/string/split.hpp>

#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/Custom.h"
#include "backend/records/CustomInitInfo.h"
#include "backend/records/Json.h"
#include "backend/requests/MobileRecentRecipientChunkRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Plugins.h"
#include "contexts/Social.h"
#include "gameinfo/PlayerInfos.h"
#include "platform/login/LoginService.h"
#include "platform/page/PageInvitation.h"
#include "platform/plugins/IdentityServices.h"

namespace game {

// FeatureRules is a function type, so this declares two functions, which are defined in files of
// their own.
FeatureRules LocalizedCurrencyFeature, ShareFeature;

static PageInvitation DescribeInvitation(GameInfoContext& gameInfo) {
    PageInvitation invitation;
    // Without a player or custom data the fields keep their defaults, and the invitation is still
    // sent on.
    if (const GameInfoEntity* player = PlayerEntity(gameInfo)) invitation.Sender = player->playerInfo().Id;
    if (gameInfo.hasCustomInitInfo())
        if (const auto& custom = gameInfo.customInitInfo().Info->Custom) invitation.ChannelId = custom->ChannelId;
    return invitation;
}

/// The page around the game has ways of its own.
static bool InvitesOnPage(Contexts& contexts, const PageInvitation& invitation) {
    return contexts.dI().application()->ExternalCall("page.facebook.inviteFriends", WriteRequestBody(invitation));
}

/// Invitations and results that the player shares with friends, and prices in the money of their country.
void SocialFeatures(ecs::Feature& features, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    SocialContext& social = contexts.social();

    features.On("OpenInviteFriendMobileSystem", gameFlow, {GameFlowMatcher::OpenInviteFriendsPopup()}, [&] {
        // Cleared before the early return below, so the request is used up whichever way the
        // invitation goes.
        gameFlow.isOpenInviteFriendsPopup(false);
        const PageInvitation invitation = DescribeInvitation(contexts.gameInfo());
        if (InvitesOnPage(contexts, invitation)) return;
        PluginsContext& plugins = contexts.plugins();
        if (plugins.isFacebookLoggedIn())
            plugins.facebookService()->ShowFriendsInviteDialog(std::to_string(invitation.Sender), invitation.ChannelId);
        else
            plugins.loginService()->InitiateLogin({LoginType::Facebook});
    });
    features.On("RequestSetRecentRecipientsChunkSystem", social, {SocialMatcher::InvitedFriendsToSend()}, [&] {
        MobileRecentRecipientChunkRequest request;
        // Adjacent commas aren't merged: "12,,7" gives three parts with an empty one in the
        // middle, and an empty text gives one empty part.
        boost::split(request.Chunk, social.invitedFriendsToSend().FriendsSocialIds, [](char c) { return c == ','; });
        // Comes after the split, which reads its text from this very component.
        social.RemoveInvitedFriendsToSend();
        Tell(contexts, request);
    });
    AddFeatures(features, contexts, {LocalizedCurrencyFeature, ShareFeature});
}

}  // namespace game
