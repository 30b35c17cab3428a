/*
 * Keeps each hold on the wallet as an entity with BlockCoinsUpdate in the game info context; the
 * wallet is held as long as one of them exists.
 */
#include "gameinfo/WalletHolds.h"

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"

namespace game {

static auto Holds(GameInfoContext& gameInfo) {
    return gameInfo.GetGroup(GameInfoMatcher::BlockCoinsUpdate()).entities();
}

void HoldWallet(GameInfoContext& gameInfo, WalletHolder holder) {
    // Holds aren't counted: a second one by the same holder adds nothing, and a single release
    // ends it.
    for (const GameInfoEntity& hold : Holds(gameInfo))
        if (hold.blockCoinsUpdate().Holder == holder) return;
    gameInfo.CreateEntity().AddBlockCoinsUpdate(holder);
}

void ReleaseWallet(GameInfoContext& gameInfo, WalletHolder holder) {
    for (GameInfoEntity& hold : Holds(gameInfo))
        if (hold.blockCoinsUpdate().Holder == holder) hold.Destroy();
}

bool IsWalletHeld(GameInfoContext& gameInfo) { return Holds(gameInfo).size() > 0; }

void UpdateWallet(Contexts& contexts, ecs::Entity& profile, std::int64_t coins) {
    const bool isPlayer = &profile.context() == &contexts.playerData();
    // The held amount is dropped, not stored. The flag asks for a fresh one instead, which
    // UserCoinsFeature fetches once the holds are gone.
    if (isPlayer && IsWalletHeld(contexts.gameInfo()))
        contexts.gameInfo().isCoinsUpdate(true);
    else
        profile.Put(WalletComponent{coins});
}

}  // namespace game
