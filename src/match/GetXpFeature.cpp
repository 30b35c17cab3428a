#include "match/GetXpFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/XpActionRequest.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "gameinfo/ExperienceFeature.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"

namespace game {
namespace {

class XpSystem : public MatchSystem<GameplayEntity> {
protected:
    using MatchSystem::MatchSystem;

    /// Nothing if the server has no such rule.
    void Award(const std::string& ruleName, int count = 1) {
        for (const GameInfoEntity& rule : _contexts.gameInfo().GetGroup(GameInfoMatcher::UserXpRule()).entities()) {
            if (rule.userXpRule().Name != ruleName) continue;
            PopupEntity& message = _contexts.popup().CreateEntity();
            message.AddXpMessageInfo(rule.userXpRule().Amount * count, ruleName);
            const auto failed = [message = ecs::WeakEntity(message)](std::exception_ptr) {
                if (ecs::Entity* entity = message.get()) entity->Destroy();
            };
            XpActionRequest action{.ActionId = rule.userXpRule().Id, .Count = count};
            action.ActionKey = ActionKey(action);
            IRequestManager& requests = *_contexts.dI().requestManager();
            requests.Send(action)([](const Request<XpActionRequest>&) {}, failed).Forget();
            return;
        }
    }
};

class TryGetXpForDiceDropSystem final : public XpSystem {
public:
    explicit TryGetXpForDiceDropSystem(Contexts& contexts) : XpSystem(contexts, {GameplayMatcher::DiceDropped()}) {}

private:
    bool Filter(GameplayEntity&) override {
        const GameplayEntity* dice = GetCurrentDice(_gameplay);
        return IsMoveBy(_gameplay, GameplayPlayerType::Player) && dice &&
               dice->diceDrop().State == DiceDropState::Dropped &&
               dice->diceDrop().Dice1Num == dice->diceDrop().Dice2Num;
    }
    void Execute(const Entities&) override {
        Award(Format("Double_{0}_{0}", GetCurrentDice(_gameplay)->diceDrop().Dice1Num));
    }
};

class TryGetXpForCaptureCheckers final : public XpSystem {
public:
    explicit TryGetXpForCaptureCheckers(Contexts& contexts) : XpSystem(contexts, {GameplayMatcher::TurnComplete()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }

    void Execute(const Entities&) override {
        std::size_t hits = 0;
        for (const GameplayEntity& step : _gameplay.GetGroup(GameplayMatcher::Pass()).entities())
            if (step.action().MoveOrder == _gameplay.moveOrder().Number) hits += step.pass().BlotIndexes.size();
        if (hits > 0) Award("CaptureOpponentPiece", static_cast<int>(hits));
    }
};

class TryGetXpForNoPassesOpponent final : public XpSystem {
public:
    explicit TryGetXpForNoPassesOpponent(Contexts& contexts) : XpSystem(contexts, {GameplayMatcher::NoAnyPasses()}) {}

private:
    void Execute(const Entities&) override { Award("NoMoves"); }
};

class GetXpForDoubleSystem final : public XpSystem {
public:
    GetXpForDoubleSystem(Contexts& contexts, GameplayPlayerType owner, std::string ruleName)
        : XpSystem(contexts, {GameplayMatcher::DoubleInfo()}), _owner(owner), _ruleName(std::move(ruleName)) {}

private:
    bool Filter(GameplayEntity& cube) override { return cube.hasDoubleInfo() && cube.doubleInfo().Owner == _owner; }
    void Execute(const Entities&) override { Award(_ruleName + std::to_string(1 << _gameplay.doubleInfo().Step)); }

    GameplayPlayerType _owner;
    std::string _ruleName;
};

}  // namespace

GetXpFeature::GetXpFeature(Contexts& contexts) {
    Add<TryGetXpForDiceDropSystem>(contexts);
    Add<TryGetXpForCaptureCheckers>(contexts);
    Add<TryGetXpForNoPassesOpponent>(contexts);
    Add<GetXpForDoubleSystem>(contexts, GameplayPlayerType::None, "OfferDouble_x");
    Add<GetXpForDoubleSystem>(contexts, GameplayPlayerType::Player, "AcceptDouble_x");
    Add<XpProgressFeature>(contexts);
}

}  // namespace game
