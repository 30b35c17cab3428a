/*
 * Turns a dollar price into the player's currency, and keeps the dollar amount with "USD" while
 * the Social context has no currency to offer.
 */
#include "economy/purchases/LocalizedPrice.h"

#include "contexts/Social.h"
#include "util/Format.h"

namespace game {

std::string LocalizedPrice(SocialContext& social, float dollars) {
    return Format("{0:N2} {1}", GetLocalizedPrice(social, dollars), GetLocalizedCurrency(social));
}

float GetLocalizedPrice(SocialContext& social, float dollars) {
    // With a UsdExchangeInverse of 0.5, 10 dollars become 5.
    return social.hasLocalizedCurrency() ? dollars * social.localizedCurrency().UsdExchangeInverse : dollars;
}

std::string GetLocalizedCurrency(SocialContext& social) {
    return social.hasLocalizedCurrency() ? social.localizedCurrency().UserCurrency : "USD";
}

}  // namespace game
