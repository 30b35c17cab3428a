#include "app/Features.h"
#include "backend/hubs/GameplayHub.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/RollDiceInfo.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"

namespace game {

/// The dice of the turn belong to its first step.
static void SetDice(GameplayContext& gameplay, DiceDropState state) {
    GameplayEntity* dice = GetCurrentDice(gameplay);
    if (!dice) dice = &AddStep(gameplay, {}, 0);
    const DiceDropComponent before = dice->hasDiceDrop() ? dice->diceDrop() : DiceDropComponent();
    dice->ReplaceDiceDrop(state, before.Dice1Num, before.Dice2Num);
}

/// The dice that the player has chosen to play with.
static VirtualItemUseInfo DiceItem(GameInfoContext& gameInfo) {
    static constexpr int DefaultUserId = -1, DefaultItemId = -1;
    const GameInfoEntity* player = PlayerEntity(gameInfo);
    for (const GameInfoEntity& item : gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).entities())
        if (player && item.virtualItem().Category == Categories::Dice && item.virtualItem().IsInUse)
            return GameplayHub::CreateVirtualItemWithHash(player->playerInfo().Id, item.virtualItem().Id);
    return GameplayHub::CreateVirtualItemWithHash(DefaultUserId, DefaultItemId);
}

/// The dice of the turn: ready, asked for, or not the player's.
void DiceRollFeature(ecs::Feature& diceRoll, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    diceRoll.On("MakeDiceReadyToRollSystem", gameplay, {GameplayMatcher::MakeDiceReadyToRoll()}, [&] {
        gameplay.isMakeDiceReadyToRoll(false);
        SetDice(gameplay, DiceDropState::ReadyToDrop);
    });
    diceRoll.On("MakeDiceRollSystem", gameplay, {GameplayMatcher::MakeDiceRoll()}, [&] {
        gameplay.isMakeDiceRoll(false);
        const GameplayEntity* dice = GetCurrentDice(gameplay);
        if (dice && dice->diceDrop().State == DiceDropState::ReadyToDrop)
            SetDice(gameplay, DiceDropState::WaitingForDrop);
    });
    diceRoll.On("DiceRollRequestSystem", gameplay, {GameplayMatcher::DiceDrop()}, [&](const GameplayEntity& dice) {
        if (dice.diceDrop().State != DiceDropState::WaitingForDrop) return;
        const auto item = std::make_shared<VirtualItemUseInfo>(DiceItem(contexts.gameInfo()));
        MakeCall<DiceInfo>(contexts.backend(), gameplayhub::Method::Roll, RollDiceInfo{item});
    });
    diceRoll.On("MakeDiceDisabledSystem", gameplay, {GameplayMatcher::MakeDiceDisabled()}, [&] {
        gameplay.isMakeDiceDisabled(false);
        SetDice(gameplay, DiceDropState::Disabled);
    });
}

}  // namespace game
