#include "match/EarlyMessagesFeature.h"

#include "contexts/Backend.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"

namespace game {
namespace {

const ecs::MatcherOf<BackendEntity>& Messages() {
    static const auto messages = BackendMatcher::AnyOf(
        {BackendMatcher::DiceRolled(), BackendMatcher::OnOpponentMove(), BackendMatcher::OnDoubleOfferReceived()});
    return messages;
}

/// The board that a match starts with, or is taken up with, holds what was told before.
class ForgetOlderMessagesSystem final : public MatchSystem<BackendEntity> {
public:
    explicit ForgetOlderMessagesSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnMatchStart()}),
          _messages(contexts.backend().GetGroup(Messages())) {}

private:
    void Execute(const Entities& starts) override {
        for (BackendEntity& message : _messages.entities())
            if (message.creationIndex() < starts[0].creationIndex()) message.Destroy();
    }

    ecs::GroupOf<BackendEntity> _messages;
};

/// Tells everybody again what has come early, or forgets it when its match is over.
class TellKeptMessagesSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit TellKeptMessagesSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::TurnStart(), GameplayMatcher::Match()}),
          _messages(contexts.backend().GetGroup(Messages())) {}

private:
    void Execute(const Entities&) override {
        for (BackendEntity& message : _messages.entities()) {
            if (message.isReadyToDestroy()) continue;
            if (!MatchIs(_gameplay, MatchStatus::Started))
                message.Destroy();
            else if (IsOpponentsTurn(_gameplay))
                Tell(message);
        }
    }

    static void Tell(BackendEntity& message) {
        message.isReadyToDestroy(true);
        for (const ecs::ComponentType* type :
             {&DiceRolledComponent::type, &OnOpponentMoveComponent::type, &OnDoubleOfferReceivedComponent::type})
            if (const void* content = message.Find(*type)) message.CopyComponent(*type, content);
    }

    ecs::GroupOf<BackendEntity> _messages;
};

class KeepEarlyMessagesSystem final : public MatchSystem<BackendEntity> {
public:
    explicit KeepEarlyMessagesSystem(Contexts& contexts) : MatchSystem(contexts, contexts.backend(), {Messages()}) {}

private:
    bool Filter(BackendEntity& message) override {
        const bool isOfPlayer = message.hasDiceRolled() && message.diceRolled().Player == GameplayPlayerType::Player;
        return message.isAlive() && !isOfPlayer && MatchIs(_gameplay, MatchStatus::Started) &&
               !IsOpponentsTurn(_gameplay);
    }

    void Execute(const Entities& messages) override {
        for (BackendEntity& message : messages) message.isReadyToDestroy(false);
    }
};

}  // namespace

EarlyMessagesFeature::EarlyMessagesFeature(Contexts& contexts) {
    Add<ForgetOlderMessagesSystem>(contexts);
    Add<TellKeptMessagesSystem>(contexts);
    Add<KeepEarlyMessagesSystem>(contexts);
}

}  // namespace game
