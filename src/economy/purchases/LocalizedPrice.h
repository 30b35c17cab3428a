#pragma once

#include <string>

namespace game {

class SocialContext;

/// "4.99 USD": what the player pays, in the player's own currency.
std::string LocalizedPrice(SocialContext& social, float dollars);

/// For who shows amount and currency apart.
float GetLocalizedPrice(SocialContext& social, float dollars);
std::string GetLocalizedCurrency(SocialContext& social);

}  // namespace game
