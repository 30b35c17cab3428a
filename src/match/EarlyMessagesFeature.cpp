#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Turns.h"

namespace game {

static const ecs::MatcherOf<BackendEntity>& Messages() {
    static const auto messages = BackendMatcher::AnyOf(
        {BackendMatcher::DiceRolled(), BackendMatcher::OnOpponentMove(), BackendMatcher::OnDoubleOfferReceived()});
    return messages;
}

static void TellAgain(BackendEntity& message) {
    message.isReadyToDestroy(true);
    for (const ecs::ComponentType* type :
         {&DiceRolledComponent::type, &OnOpponentMoveComponent::type, &OnDoubleOfferReceivedComponent::type})
        if (const void* content = message.Find(*type)) message.CopyComponent(*type, content);
}

static bool IsOfPlayer(const BackendEntity& message) {
    return message.hasDiceRolled() && message.diceRolled().Player == GameplayPlayerType::Player;
}

/// Keeps what the server tells of the opponent's turn until the client has got that far.
void EarlyMessagesFeature(ecs::Feature& earlyMessages, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    BackendContext& backend = contexts.backend();

    // The board that a match starts with, or is taken up with, holds what was told before.
    earlyMessages.On("ForgetOlderMessagesSystem", backend, {BackendMatcher::OnMatchStart()},
                     [&](const BackendEntity& start) {
                         for (BackendEntity& message : backend.GetGroup(Messages()).entities())
                             if (message.creationIndex() < start.creationIndex()) message.Destroy();
                     });
    // Everybody hears again what has come early, unless its match is over.
    earlyMessages.On("TellKeptMessagesSystem", gameplay, {GameplayMatcher::TurnStart(), GameplayMatcher::Match()}, [&] {
        for (BackendEntity& message : backend.GetGroup(Messages()).entities()) {
            if (message.isReadyToDestroy()) continue;
            if (!MatchIs(gameplay, MatchStatus::Started))
                message.Destroy();
            else if (IsOpponentsTurn(gameplay))
                TellAgain(message);
        }
    });
    earlyMessages.On("KeepEarlyMessagesSystem", backend, {Messages()}, [&](BackendEntity& message) {
        if (!IsOfPlayer(message) && MatchIs(gameplay, MatchStatus::Started) && !IsOpponentsTurn(gameplay))
            message.isReadyToDestroy(false);
    });
}

}  // namespace game
