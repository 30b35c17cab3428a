#include <boost/algorithm/string/split.hpp>

#include "app/Features.h"
#include "backend/requests/MobileRecentRecipientChunkRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "contexts/Social.h"
#include "gameinfo/Ask.h"
#include "platform/login/LoginService.h"
#include "platform/plugins/IdentityServices.h"

namespace game {

FeatureRules LocalizedCurrencyFeature, ShareFeature;

/// Invitations and results that the player shares with friends, and prices in the money of their country.
void SocialFeatures(ecs::Feature& features, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    SocialContext& social = contexts.social();

    features.On("OpenInviteFriendMobileSystem", gameFlow, {GameFlowMatcher::OpenInviteFriendsPopup()}, [&] {
        gameFlow.isOpenInviteFriendsPopup(false);
        PluginsContext& plugins = contexts.plugins();
        if (plugins.isFacebookLoggedIn())
            plugins.facebookService()->ShowFriendsInviteDialog();
        else
            plugins.loginService()->InitiateLogin({LoginType::Facebook});
    });
    features.On("RequestSetRecentRecipientsChunkSystem", social, {SocialMatcher::InvitedFriendsToSend()}, [&] {
        MobileRecentRecipientChunkRequest request;
        boost::split(request.Chunk, social.invitedFriendsToSend().FriendsSocialIds, [](char c) { return c == ','; });
        social.RemoveInvitedFriendsToSend();
        Tell(contexts, request);
    });
    AddFeatures(features, contexts, {LocalizedCurrencyFeature, ShareFeature});
}

}  // namespace game
