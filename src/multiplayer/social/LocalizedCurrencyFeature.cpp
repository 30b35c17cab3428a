/*
 * Keeps the currency for prices in the social context: a default from the start, then what the
 * server answers. The request needs both an access token and the configuration, and these may come
 * in either order, so both events call the same function, which returns without a word until its
 * conditions hold.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/CurrencyData.h"
#include "backend/records/LocalizedCurrencyData.h"
#include "backend/requests/GetLocalizeCurrencyRequest.h"
#include "contexts/Social.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "start/AppManagerUtils.h"

namespace game {

/// Prices are in dollars until the service that the player has signed in with says what they pay with.
static void AskForCurrency(Contexts& contexts) {
    SocialContext& social = contexts.social();
    if (!social.hasAccessToken() || !IsLocalizedPriceFeatureOn(contexts.gameInfo())) return;
    const auto use = [&](const LocalizedCurrencyData& answer) {
        // An answer without a currency, or with an inverse rate of zero or less, changes nothing:
        // the values stored before stay in force.
        if (!answer.Currency || answer.Currency->UsdExchangeInverse <= 0) return;
        const CurrencyData& currency = *answer.Currency;
        social.ReplaceLocalizedCurrency(currency.CurrencyOffset, currency.UsdExchange, currency.UsdExchangeInverse,
                                        currency.UserCurrency);
    };
    Ask(contexts, GetLocalizeCurrencyRequest(), use, contexts.dI().appUtils()->HostUrl() + '/',
        social.accessToken().Value);
}

void LocalizedCurrencyFeature(ecs::Feature& currency, Contexts& contexts) {
    currency.AtStart("DefaultLocalizedCurrencySystem",
                     [&] { contexts.social().ReplaceLocalizedCurrency(100, 1, 1, "USD"); });
    currency.On("WaitForAccessTokenSystem", contexts.social(), {SocialMatcher::AccessToken()},
                [&] { AskForCurrency(contexts); });
    OnConfig(currency, "WaitForConfigSystem", contexts, [&](const ConfigSignature&) { AskForCurrency(contexts); });
}

}  // namespace game
