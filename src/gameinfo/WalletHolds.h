#pragma once

#include <cstdint>

#include "gameinfo/WalletHolder.h"

/// Games and rewards let coins fly before the balance shows them. Each holds the wallet for itself, and releases it on
/// every way out; the wallet moves when nobody holds it any more.
namespace ecs {
class Entity;
}

namespace game {

class Contexts;
class GameInfoContext;

void HoldWallet(GameInfoContext& gameInfo, WalletHolder holder);
void ReleaseWallet(GameInfoContext& gameInfo, WalletHolder holder);
bool IsWalletHeld(GameInfoContext& gameInfo);

/// For news from the server about either side. The player's wait while the wallet is held.
void UpdateWallet(Contexts& contexts, ecs::Entity& profile, std::int64_t coins);

}  // namespace game
