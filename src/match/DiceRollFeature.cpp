#include "match/DiceRollFeature.h"

#include <algorithm>

#include "backend/hubs/GameplayHub.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/RollDiceInfo.h"
#include "contexts/GameInfo.h"
#include "contexts/VirtualItems.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"

namespace game {
namespace {

/// What sets the dice of the turn: they belong to its first step.
class DiceStepSystem : public MatchSystem<GameplayEntity> {
protected:
    using MatchSystem::MatchSystem;

    void SetDice(DiceDropState state) {
        GameplayEntity* dice = GetCurrentDice(_gameplay);
        if (!dice) dice = &AddStep(_gameplay, {}, 0);
        const DiceDropComponent before = dice->hasDiceDrop() ? dice->diceDrop() : DiceDropComponent();
        dice->ReplaceDiceDrop(state, before.Dice1Num, before.Dice2Num);
    }
};

class MakeDiceReadyToRollSystem final : public DiceStepSystem {
public:
    explicit MakeDiceReadyToRollSystem(Contexts& contexts)
        : DiceStepSystem(contexts, {GameplayMatcher::MakeDiceReadyToRoll()}) {}

private:
    void Execute(const Entities&) override {
        _gameplay.isMakeDiceReadyToRoll(false);
        SetDice(DiceDropState::ReadyToDrop);
    }
};

class MakeDiceRollSystem final : public DiceStepSystem {
public:
    explicit MakeDiceRollSystem(Contexts& contexts) : DiceStepSystem(contexts, {GameplayMatcher::MakeDiceRoll()}) {}

private:
    void Execute(const Entities&) override {
        _gameplay.isMakeDiceRoll(false);
        const GameplayEntity* dice = GetCurrentDice(_gameplay);
        if (dice && dice->diceDrop().State == DiceDropState::ReadyToDrop) SetDice(DiceDropState::WaitingForDrop);
    }
};

class DiceRollRequestSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit DiceRollRequestSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    bool Filter(GameplayEntity& dice) override {
        return dice.hasDiceDrop() && dice.diceDrop().State == DiceDropState::WaitingForDrop;
    }

    void Execute(const Entities&) override {
        const auto item = std::make_shared<VirtualItemUseInfo>(DiceItem());
        MakeCall<DiceInfo>(_contexts.backend(), gameplayhub::Method::Roll, RollDiceInfo{item});
    }

    VirtualItemUseInfo DiceItem() {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        const GameInfoEntity* player = PlayerEntity(gameInfo);
        for (const GameInfoEntity& item : gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).entities())
            if (player && item.virtualItem().Category == Categories::Dice && item.virtualItem().IsInUse)
                return GameplayHub::CreateVirtualItemWithHash(player->playerInfo().Id, item.virtualItem().Id);
        return GameplayHub::CreateVirtualItemWithHash(DefaultUserId, DefaultItemId);
    }

    static constexpr int DefaultUserId = -1, DefaultItemId = -1;
};

class MakeDiceDisabledSystem final : public DiceStepSystem {
public:
    explicit MakeDiceDisabledSystem(Contexts& contexts)
        : DiceStepSystem(contexts, {GameplayMatcher::MakeDiceDisabled()}) {}

private:
    void Execute(const Entities&) override {
        _gameplay.isMakeDiceDisabled(false);
        SetDice(DiceDropState::Disabled);
    }
};

class DiceDropSystem : public MatchSystem<BackendEntity> {
protected:
    DiceDropSystem(Contexts& contexts, const ecs::MatcherOf<BackendEntity>& message)
        : MatchSystem(contexts, contexts.backend(), {message}) {}

    void Drop(const std::vector<int>& dice) {
        const bool isRoll = dice.size() >= 2 && std::ranges::all_of(dice, [](int die) { return die >= 1 && die <= 6; });
        GameplayEntity* step = GetCurrentDice(_gameplay);
        if (!isRoll) return Log().Error("These are no dice.");
        if (!step) return Log().Error("Current Dice is not present in gameplay context, but should be.");
        if (step->diceDrop().State == DiceDropState::Dropped) return Log().Warning("Dice already dropped!");
        SetRoll(*step, dice[0], dice[1]);
    }
};

class DiceRollHandleSystem final : public DiceDropSystem {
public:
    explicit DiceRollHandleSystem(Contexts& contexts) : DiceDropSystem(contexts, BackendMatcher::ResponseData()) {}

private:
    bool Filter(BackendEntity& call) override { return ResponseOf<DiceInfo>(call); }

    void Execute(const Entities& calls) override {
        for (BackendEntity& call : calls) {
            call.isReadyToDestroy(true);
            const DiceInfo& dice = *ResponseOf<DiceInfo>(call);
            if (!MatchIs(_gameplay, MatchStatus::Started) || !IsMoveBy(_gameplay, GameplayPlayerType::Player)) continue;
            _contexts.virtualItems().ReplaceRollVirtualItemsUsed(dice.ItemIds,
                                                                 GetPlayerType(_contexts.gameInfo(), dice.UserId));
            Drop(dice.Dices);
        }
    }
};

class OpponentDiceRollHandleSystem final : public DiceDropSystem {
public:
    explicit OpponentDiceRollHandleSystem(Contexts& contexts)
        : DiceDropSystem(contexts, BackendMatcher::DiceRolled()) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasDiceRolled() && MatchIs(_gameplay, MatchStatus::Started) && HasTurnStart(_gameplay) &&
               IsMoveBy(_gameplay, event.diceRolled().Player);
    }

    void Execute(const Entities& events) override {
        for (const BackendEntity& event : events) Drop(event.diceRolled().Dices);
    }
};

}  // namespace

DiceRollFeature::DiceRollFeature(Contexts& contexts) {
    Add<MakeDiceReadyToRollSystem>(contexts);
    Add<MakeDiceRollSystem>(contexts);
    Add<DiceRollRequestSystem>(contexts);
    Add<MakeDiceDisabledSystem>(contexts);
}

DiceDropFlowFeature::DiceDropFlowFeature(Contexts& contexts) {
    Add<DiceRollHandleSystem>(contexts);
    Add<OpponentDiceRollHandleSystem>(contexts);
}

}  // namespace game
