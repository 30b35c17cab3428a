#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/DiceInfo.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/VirtualItems.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

static void Drop(GameplayContext& gameplay, const std::vector<int>& dice) {
    if (!IsRoll(dice)) return;
    GameplayEntity* step = GetCurrentDice(gameplay);
    if (!step) return Log().Error("Current Dice is not present in gameplay context, but should be.");
    if (step->diceDrop().State == DiceDropState::Dropped) return Log().Warning("Dice already dropped!");
    SetRoll(*step, dice[0], dice[1]);
}

/// Takes in what the server has rolled, for either side.
void DiceDropFlowFeature(ecs::Feature& diceDrop, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    diceDrop.On("DiceRollHandleSystem", contexts.backend(), {BackendMatcher::ResponseData()}, [&](BackendEntity& call) {
        const DiceInfo* dice = ResponseOf<DiceInfo>(call);
        if (!dice) return;
        call.isReadyToDestroy(true);
        if (!MatchIs(gameplay, MatchStatus::Started) || !IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
        contexts.virtualItems().ReplaceRollVirtualItemsUsed(dice->ItemIds,
                                                            GetPlayerType(contexts.gameInfo(), dice->UserId));
        Drop(gameplay, dice->Dices);
    });
    diceDrop.On("OpponentDiceRollHandleSystem", contexts.backend(), {BackendMatcher::DiceRolled()},
                [&](const BackendEntity& event) {
                    if (MatchIs(gameplay, MatchStatus::Started) && HasTurnStart(gameplay) &&
                        IsMoveBy(gameplay, event.diceRolled().Player))
                        Drop(gameplay, event.diceRolled().Dices);
                });
}

}  // namespace game
