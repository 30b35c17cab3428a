#pragma once

#include <algorithm>

#include "backend/records/BlackjackGameStateData.h"
#include "contexts/Blackjack.h"
#include "contexts/BlackjackCasino.h"
#include "minigames/blackjack/CardTable.h"

/// The tab in the games chest and the Card Room keep what the server says in the same components.
namespace game {

class SoundContext;

inline auto HandsOn(BlackjackContext& table) { return table.GetGroup(BlackjackMatcher::Hand()).entities(); }
inline auto HandsOn(BlackjackCasinoContext& table) { return table.GetGroup(BlackjackCasinoMatcher::Hand()).entities(); }

/// Says in the log what is missing.
bool IsWhole(const BlackjackGameStateData& state);

/// A hand that was lost with more than 21 points has a word of its own.
Result ResultToShow(const ShowResultComponent& shown);
/// Its sound, too.
void PlayResultSound(SoundContext& sounds, Result result);

template <class TContext>
const HandComponent* FindHand(TContext& table, HandSign sign) {
    for (const auto& hand : HandsOn(table))
        if (hand.hand().Sign == sign) return &hand.hand();
    return nullptr;
}

template <class TContext>
void PutHand(TContext& table, HandSign sign, const HandData& data) {
    const HandComponent component{.Sign = sign,
                                  .Cards = data.Cards,
                                  .Points = data.Points,
                                  .LowerPoints = data.LowerPoints,
                                  .Bet = data.Bet,
                                  .Result = data.Result,
                                  .Reason = data.Reason};
    for (auto& hand : HandsOn(table))
        if (hand.hand().Sign == sign) return hand.Put(component);
    table.CreateEntity().Put(component);
}

template <class TContext>
void PutGameState(TContext& table, const BlackjackGameStateData& state) {
    const auto& player = state.Player;
    table.ReplaceBlackJackSession(state.Id, state.IsEnded, false);
    table.ReplaceDealer(state.Dealer.Cards, state.Dealer.Points);
    table.ReplacePlayer(player.Splitted, player.CanSplit, player.ActiveHand);
    PutHand(table, HandSign::Right, player.RightHand);
    PutHand(table, HandSign::Left, player.LeftHand);
}

/// A hand that was cut off comes back at the next deal, with the bet that it had.
template <class TContext>
void TakeBetOfHand(TContext& table) {
    BlackJackBetComponent bet = table.blackJackBet();
    if (const HandComponent* hand = FindHand(table, table.player().ActiveHand)) bet.Bet = hand->Bet;
    table.Put(bet);
}

template <class TContext>
void ClearHands(TContext& table) {
    table.ReplaceDealer({}, 0);
    table.ReplacePlayer(false, false, HandSign::Right);
    for (auto& hand : HandsOn(table)) hand.Destroy();
}

template <class TContext>
CardTable::Cards CardsOn(TContext& table) {
    CardTable::Cards cards;
    cards.IsOver = table.blackJackSession().IsEnded;
    cards.IsSplit = table.player().Splitted;
    cards.ActiveHand = table.player().ActiveHand;
    for (const auto& hand : HandsOn(table))
        cards.Hands[hand.hand().Sign == HandSign::Left ? CardTable::Left : CardTable::Right] = {
            hand.hand().Cards, hand.hand().Points, hand.hand().LowerPoints};
    cards.Hands[CardTable::House] = {table.dealer().Cards, table.dealer().Points};
    return cards;
}

}  // namespace game
