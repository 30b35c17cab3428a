/*
 * Watches the match for events that earn the player experience, and reports them to the server.
 * The systems decide whether an event counts and build the name of its rule; Award looks that name
 * up in the game info, puts up a message and sends the request. Amounts and ids therefore come
 * from the rules in the game info, and a name built here must match one there exactly.
 */
#include <utility>

#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/XpActionRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "match/Turns.h"

namespace game {

/// Nothing if the server has no such rule.
static void Award(Contexts& contexts, const std::string& ruleName, int count = 1) {
    for (const GameInfoEntity& rule : contexts.gameInfo().GetGroup(GameInfoMatcher::UserXpRule()).entities()) {
        if (rule.userXpRule().Name != ruleName) continue;
        // The message doesn't wait for the answer; it is taken back if the request fails.
        PopupEntity& message = contexts.popup().CreateEntity();
        message.AddXpMessageInfo(rule.userXpRule().Amount * count, ruleName);
        // The message may be gone before the request fails, so it is held weakly and looked up
        // again.
        const auto failed = [message = ecs::WeakEntity(message)](std::exception_ptr) {
            if (ecs::Entity* entity = message.get()) entity->Destroy();
        };
        // The request carries the count, not the total: with an Amount of 5 and three hits the
        // message says 15, while Count is 3.
        XpActionRequest action{.ActionId = rule.userXpRule().Id, .Count = count};
        // Computed from the action itself, so Id and Count must be filled in first.
        action.ActionKey = ActionKey(action);
        contexts.dI().requestManager()->Send(action)([](const Request<XpActionRequest>&) {}, failed).Forget();
        return;
    }
}

/// The opponent's checkers that the player has hit in this turn.
static int CountHits(GameplayContext& gameplay) {
    std::size_t hits = 0;
    // One pass can hit several blots, so the lists are added up: passes with 1, 0 and 2 blots give
    // 3. Passes with another move number are skipped.
    for (const GameplayEntity& step : gameplay.GetGroup(GameplayMatcher::Pass()).entities())
        if (step.action().MoveOrder == gameplay.moveOrder().Number) hits += step.pass().BlotIndexes.size();
    return static_cast<int>(hits);
}

FeatureRules XpProgressFeature;

/// Gives experience for doubles, hits, blocked opponents and the doubling cube.
void GetXpFeature(ecs::Feature& getXp, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const auto awardDouble = [&](GameplayPlayerType owner, const std::string& ruleName) {
        // The rule outlives this call, so the owner and the name are copied into it.
        return [&contexts, owner, ruleName](const GameplayEntity& cube) {
            const DoubleInfoComponent& info = cube.doubleInfo();
            // Whoever is asked has neither offered nor accepted anything yet.
            if (info.Owner == owner && info.Status != DoubleStatus::Recieved)
                Award(contexts, ruleName + std::to_string(1 << info.Step));
        };
    };

    getXp.On("TryGetXpForDiceDropSystem", gameplay, {GameplayMatcher::DiceDropped()}, [&] {
        const GameplayEntity* dice = GetCurrentDice(gameplay);
        if (!dice || !IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
        const auto [state, first, second] = dice->diceDrop();
        // A throw of two fours asks for the rule Double_4_4.
        if (state == DiceDropState::Dropped && first == second) Award(contexts, Format("Double_{0}_{0}", first));
    });
    getXp.On("TryGetXpForCaptureCheckers", gameplay, {GameplayMatcher::TurnComplete()}, [&] {
        if (!IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
        if (const int hits = CountHits(gameplay)) Award(contexts, "CaptureOpponentPiece", hits);
    });
    getXp.On("TryGetXpForNoPassesOpponent", gameplay, {GameplayMatcher::NoAnyPasses()},
             [&] { Award(contexts, "NoMoves"); });
    getXp.On("GetXpForDoubleRequestSystem", gameplay, {GameplayMatcher::DoubleInfo()},
             awardDouble(GameplayPlayerType::None, "OfferDouble_x"));
    // Whoever comes back to a match hears of the cube again.
    auto& wasAsked = getXp.Keep<bool>();
    getXp.On("GetXpForDoubleAcceptSystem", gameplay, {GameplayMatcher::DoubleInfo()},
             [&, award = awardDouble(GameplayPlayerType::Player, "AcceptDouble_x")](const GameplayEntity& cube) {
                 // Pays only if the last news of the cube was Recieved. The exchange stores the
                 // present status and returns the former: Recieved stores true and pays nothing,
                 // and the change after it may pay. A cube that is first seen as already accepted
                 // finds false, and pays nothing.
                 if (std::exchange(wasAsked, cube.doubleInfo().Status == DoubleStatus::Recieved)) award(cube);
             });
    getXp.Add(XpProgressFeature, contexts);
}

}  // namespace game
