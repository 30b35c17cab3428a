#pragma once

#include <cstdint>
#include <string>

namespace game {

class Contexts;

/// Whether the player has so many coins. If not, the game offers more; the situation is one of OutOfCoinsCaseEnum.
bool CanPay(Contexts& contexts, std::int64_t price, const std::string& situation);

}  // namespace game
