/*
 * Answers yes when a profile exists and its coins reach the price, 100 for 100 included; a refusal
 * leaves a new entity with the price and the situation in the game flow.
 */
#include "gameflow/CanPay.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "gameinfo/Profiles.h"

namespace game {

bool CanPay(Contexts& contexts, std::int64_t price, const std::string& situation) {
    if (IsPlayerProfileExist(contexts.playerData()) && Coins(contexts.playerData()) >= price) return true;
    GameFlowEntity& shortage = contexts.gameFlow().CreateEntity();
    shortage.AddNotEnoughCoins(price);
    shortage.AddOOCCallPoint(situation);
    return false;
}

}  // namespace game
