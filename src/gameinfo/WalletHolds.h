#pragma once

#include "gameinfo/WalletHolder.h"

/// Games and rewards let coins fly before the balance shows them. Each holds the wallet for itself, and releases it on
/// every way out; the wallet moves when nobody holds it any more.
namespace game {

class GameInfoContext;

void HoldWallet(GameInfoContext& gameInfo, WalletHolder holder);
void ReleaseWallet(GameInfoContext& gameInfo, WalletHolder holder);
bool IsWalletHeld(GameInfoContext& gameInfo);

}  // namespace game
