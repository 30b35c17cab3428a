/*
 * Plays blackjack for a player against the dealer, at two tables with a state of their own: the
 * mini-game and the card room. Deal takes the stake and opens a game; Hit, Stand, Double and Split
 * change it through Act, which checks the game's id; End draws for the dealer, judges the hands
 * and pays. Answers are copies made by Show, which hides the dealer's cards while the game is
 * open. Deal has to come first, as a state without an id counts as closed.
 */
#include "server/answers/Blackjack.h"

#include <algorithm>

#include "backend/records/BlackjackConfigData.h"
#include "backend/records/BlackjackGameStateData.h"
#include "backend/records/WalletData.h"
#include "backend/requests/BlackJackCasinoDoubleRequest.h"
#include "backend/requests/BlackJackCasinoHitRequest.h"
#include "backend/requests/BlackJackCasinoLeaveRequest.h"
#include "backend/requests/BlackJackCasinoSplitRequest.h"
#include "backend/requests/BlackJackDoubleRequest.h"
#include "backend/requests/BlackJackHitRequest.h"
#include "backend/requests/BlackJackPlayRequest.h"
#include "backend/requests/BlackJackSplitRequest.h"
#include "backend/requests/BlackJackStandRequest.h"
#include "backend/requests/BlackjackCasinoPlayRequest.h"
#include "backend/requests/BlackjackCasinoStandRequest.h"
#include "backend/requests/BlackjackConfigRequest.h"
#include "backend/requests/Signatures.h"
#include "economy/store/HeavyLoss.h"
#include "practice/Blackjack.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Challenge.h"
#include "server/answers/Flow.h"
#include "server/answers/Wallet.h"

namespace game::practice {

/// In here with all cards of the dealer; the client sees one of them until the game is over.
using State = BlackjackGameStateData;

constexpr int target = 21, dealerStands = 17;

/// From a shoe so large that every card is as likely as the next.
static CardData Draw(Chance& chance) {
    // Ordered may name the rank in advance; otherwise one of thirteen is drawn. The suit is left
    // to chance either way.
    const std::optional<int> rank = chance.Ordered("cards");
    return {static_cast<CardSuitType>(1 + chance.Below(4)),
            static_cast<CardRankType>(rank ? *rank : 1 + chance.Below(13))};
}

// Ranks 11 to 13 count ten.
static int ValueOf(const CardData& card) { return std::min(static_cast<int>(card.Rank), 10); }

/// With aces as ones.
static int LowPoints(const std::vector<CardData>& cards) {
    int points = 0;
    for (const CardData& card : cards) points += ValueOf(card);
    return points;
}

// One ace at most counts eleven, as two would make 22. Ace and six are soft, 7 + 10 = 17; with a
// nine on top the ace is back to one, for 16 + 10 is too much.
static bool IsSoft(const std::vector<CardData>& cards) {
    return std::ranges::count(cards, CardRankType::Ace, &CardData::Rank) && LowPoints(cards) + 10 <= target;
}

static int Points(const std::vector<CardData>& cards) { return LowPoints(cards) + (IsSoft(cards) ? 10 : 0); }

static bool IsBlackjack(const std::vector<CardData>& cards) { return cards.size() == 2 && Points(cards) == target; }

// Keeps the points in step with the cards. LowerPoints is the other reading of a soft hand and 0
// where there is none: ace and six give 17 and 7, a nine on top gives 16 and 0.
static void Add(HandData& hand, const CardData& card) {
    hand.Cards.push_back(card);
    hand.Points = Points(hand.Cards);
    hand.LowerPoints = IsSoft(hand.Cards) ? LowPoints(hand.Cards) : 0;
}

// Right before left, as they are played. The pointers lead into the state and last no longer than
// it does.
static std::vector<HandData*> HandsOf(State& state) {
    if (state.Player.Splitted) return {&state.Player.RightHand, &state.Player.LeftHand};
    return {&state.Player.RightHand};
}

static HandData& ActiveHand(State& state) {
    return state.Player.ActiveHand == HandSign::Left ? state.Player.LeftHand : state.Player.RightHand;
}

// The order of the checks decides. A bust hand loses even if the dealer is bust too, so that comes
// first. The blackjack lines stand before the comparison, or 21 in three cards would tie with a
// blackjack. Two blackjacks pass both lines and tie on points.
static void Judge(HandData& hand, const std::vector<CardData>& dealer, bool isSplit) {
    const int points = Points(dealer);
    const auto end = [&](game::Result result, Reason reason) {
        hand.Result = result;
        hand.Reason = reason;
    };
    // An ace split from its pair and given a ten is a plain 21.
    const bool hasBlackjack = IsBlackjack(hand.Cards) && !isSplit;
    if (hand.Points > target) return end(game::Result::Bust, Reason::PlayerBust);
    if (hasBlackjack && !IsBlackjack(dealer)) return end(game::Result::Blackjack, Reason::PlayerBlackjack);
    if (IsBlackjack(dealer) && !hasBlackjack) return end(game::Result::Lose, Reason::DealerBlackjack);
    if (points > target) return end(game::Result::Win, Reason::DealerBust);
    if (hand.Points == points) return end(game::Result::Tie, Reason::Tie);
    if (hand.Points > points) return end(game::Result::Win, Reason::BestScore);
    end(game::Result::Lose, Reason::WorstScore);
}

/// Stake included.
static std::int64_t PayOf(const HandData& hand) {
    // The stake left the purse when it was bet, so on 100 a win pays 200, a blackjack 250 and a
    // tie 100. Half coins are dropped: a blackjack on 5 pays 12.
    switch (hand.Result) {
        case game::Result::Win: return 2 * hand.Bet;
        case game::Result::Blackjack: return hand.Bet * 5 / 2;
        case game::Result::Tie: return hand.Bet;
        default: return 0;
    }
}

static void End(Call& call, State& state) {
    const auto hands = HandsOf(state);
    auto& dealer = state.Dealer.Cards;
    // The dealer draws only while some hand is not bust. Points takes an ace as eleven where it
    // fits, so ace and six make 17 and end the drawing.
    if (std::ranges::any_of(hands, [](const HandData* hand) { return hand->Points <= target; }))
        while (Points(dealer) < dealerStands) dealer.push_back(Draw(call.server.chance));
    state.IsEnded = true;
    // The dealer's cards are final by now, and the hands of a split pair are judged and paid
    // apart. As coins move here, a game must come through once; IsEnded makes Act refuse further
    // orders.
    for (HandData* hand : hands) {
        Judge(*hand, dealer, state.Player.Splitted);
        MoveCoins(*call.player, PayOf(*hand));
    }
}

/// The turn passes to the second hand of a split pair, or to the dealer.
void Stand(Call& call, State& state) {
    // After a split the right hand is played first, while the left waits with a single card. It
    // gets its second when its turn comes, and if that makes 21 there is nothing left to decide.
    if (!state.Player.Splitted || state.Player.ActiveHand == HandSign::Left) return End(call, state);
    state.Player.ActiveHand = HandSign::Left;
    Add(state.Player.LeftHand, Draw(call.server.chance));
    if (state.Player.LeftHand.Points == target) End(call, state);
}

void Hit(Call& call, State& state) {
    HandData& hand = ActiveHand(state);
    Add(hand, Draw(call.server.chance));
    // At 21 or bust the player has no more to say, so the turn passes without a further order.
    if (hand.Points >= target) Stand(call, state);
}

static void Double(Call& call, State& state) {
    HandData& hand = ActiveHand(state);
    // Taken before the bet is doubled: a bet of 100 costs another 100 and becomes 200. The other
    // way round, 200 would be taken.
    MoveCoins(*call.player, -hand.Bet);
    hand.Bet *= 2;
    // One card and no more: the turn passes whatever it is.
    Add(hand, Draw(call.server.chance));
    Stand(call, state);
}

/// The casino's left hand gets the first card that was dealt, the mini-game's the second.
static void Split(Call& call, State& state, int leftCard) {
    blackjack::PlayerData& player = state.Player;
    // Deal sets CanSplit and Act clears it after the first order, so a pair made by splitting
    // can't be split again.
    if (!player.CanSplit) throw Refusal(403);
    MoveCoins(*call.player, -player.RightHand.Bet);
    // A copy, as the right hand is emptied before the two cards are shared out.
    const std::vector<CardData> pair = player.RightHand.Cards;
    player.Splitted = true;
    player.LeftHand.Bet = player.RightHand.Bet;
    player.RightHand.Cards.clear();
    Add(player.LeftHand, pair[leftCard]);
    Add(player.RightHand, pair[1 - leftCard]);
    Add(player.RightHand, Draw(call.server.chance));
    if (player.RightHand.Points == target) Stand(call, state);
}

void Deal(Call& call, State& state, std::int64_t bet) {
    if (bet < 1) throw Refusal(400);
    MoveCoins(*call.player, -bet);
    // Without the reset the new cards would join those of the last game.
    state = {};
    // The counter serves both tables, so their games are not mistaken for each other.
    state.Id = std::to_string(++call.player->Get<practice::Blackjack>().LastId);
    HandData& hand = state.Player.RightHand;
    hand.Bet = bet;
    // One card each in turn, the player first. The dealer's first is the one that Show leaves
    // visible.
    for (int i = 0; i < 2; ++i) {
        Add(hand, Draw(call.server.chance));
        state.Dealer.Cards.push_back(Draw(call.server.chance));
    }
    // A blackjack on either side leaves nothing to play. End still draws the dealer up to 17, but
    // 21 in three cards doesn't beat the player's blackjack.
    if (IsBlackjack(hand.Cards) || IsBlackjack(state.Dealer.Cards)) return End(call, state);
    // Compared by value, so a king and a ten can be split. The first stake is gone by now and the
    // purse must hold as much again: of 150 coins a bet of 100 leaves 50, too few.
    state.Player.CanSplit =
        ValueOf(hand.Cards[0]) == ValueOf(hand.Cards[1]) && WalletOf(*call.player).Coins >= hand.Bet;
}

static bool IsOpen(const State& state) { return !state.Id.empty() && !state.IsEnded; }

enum class Order { OldestFirst, NewestFirst };

static State Show(const State& state, Order order) {
    State shown = state;
    // Cut before the points are counted and the cards reversed. Otherwise the total would give the
    // hidden cards away, and the reversal would leave the wrong card in front.
    if (IsOpen(state)) shown.Dealer.Cards.resize(1);
    shown.Dealer.Points = Points(shown.Dealer.Cards);
    if (order == Order::NewestFirst)
        for (auto* cards : {&shown.Dealer.Cards, &shown.Player.RightHand.Cards, &shown.Player.LeftHand.Cards})
            std::ranges::reverse(*cards);
    return shown;
}

/// Does something in the game that is open; it can be split only at its start.
template <class TRequest, class TAct>
static State Act(Call& call, State& state, const TRequest& request, Order order, const TAct& act) {
    // An order for an earlier game carries its old id and can't touch the present one.
    if (!IsOpen(state) || state.Id != request.MatchId) throw Refusal(403);
    act(call, state);
    // Cleared after the act, since Split still asks for it.
    state.Player.CanSplit = false;
    return Show(state, order);
}

// The mini-game

static State& Mini(Call& call) { return call.player->Get<practice::Blackjack>().Mini; }

static const Answer<BlackjackConfigRequest> config([](Call&, const BlackjackConfigRequest&) {
    BlackjackConfigData config;
    config.MinBet = 1;
    config.MaxBet = 10;
    config.DefaultBet = 20;
    config.Step = 5;
    config.Show = true;
    return config;
});

static const Answer<BlackJackPlayRequest> play([](Call& call, const BlackJackPlayRequest& request) {
    // An open game is shown again and the new bet ignored, so a repeated request takes no second
    // stake.
    if (!IsOpen(Mini(call))) Deal(call, Mini(call), request.Bet);
    return Show(Mini(call), Order::OldestFirst);
});

static const Answer<BlackJackHitRequest> hit([](Call& call, const BlackJackHitRequest& request) {
    return Act(call, Mini(call), request, Order::OldestFirst, Hit);
});

static const Answer<BlackJackStandRequest> stand([](Call& call, const BlackJackStandRequest& request) {
    return Act(call, Mini(call), request, Order::OldestFirst, Stand);
});

static const Answer<BlackJackDoubleRequest> doubleBet([](Call& call, const BlackJackDoubleRequest& request) {
    return Act(call, Mini(call), request, Order::OldestFirst, Double);
});

static const Answer<BlackJackSplitRequest> split([](Call& call, const BlackJackSplitRequest& request) {
    return Act(call, Mini(call), request, Order::OldestFirst, [](Call& call, State& state) { Split(call, state, 1); });
});

// The card room

static State& Casino(Call& call) { return call.player->Get<practice::Blackjack>().Casino; }

/// For who gets up before the table has offered them.
static void OfferCoins(Call& call) {
    // Adds up the stakes that pay nothing back. What the other hand of a split pair has won is not
    // set against them.
    std::int64_t lost = 0;
    for (const HandData* hand : HandsOf(Casino(call)))
        if (PayOf(*hand) == 0) lost += hand->Bet;
    if (IsHeavyLoss(lost, call.player->Get<practice::Wallet>().Coins)) Wish(*call.player, "StoreDropPotential");
}

static const Answer<BlackjackCasinoPlayRequest> casinoPlay([](Call& call, const BlackjackCasinoPlayRequest& request) {
    if (request.ActionKey != ActionKey(request)) throw Refusal(403);
    if (!IsOpen(Casino(call))) {
        // A location that is no number makes stoi throw; a number without a board is refused in
        // BoardWithId.
        const Level board = BoardWithId(call.server, std::stoi(request.LocationId));
        // The table's upper limit follows the purse.
        if (board.Type != LocationTypeEnum::BlackJack || request.Bet < board.MinBet) throw Refusal(400);
        Deal(call, Casino(call), request.Bet);
        // A blackjack ends the game at the deal, before ActInRoom could make the offer.
        if (Casino(call).IsEnded) OfferCoins(call);
    }
    // Also set when an open game is merely shown again, so a leave sent before the player came
    // back is older than this and casinoLeave passes over it.
    call.player->Get<practice::Blackjack>().Dealt = request.Time;
    return Show(Casino(call), Order::NewestFirst);
});

template <class TRequest, class TAct>
static State ActInRoom(Call& call, const TRequest& request, Order order, const TAct& act) {
    State& state = Casino(call);
    const State shown = Act(call, state, request, order, act);
    if (!state.IsEnded) return shown;
    // Counts a win with exactly 21 in three cards or more, for the hands of a split pair apart.
    for (const HandData* hand : HandsOf(state))
        if (hand->Result == game::Result::Win && hand->Points == target && hand->Cards.size() > 2)
            WinBy21(*call.player, request.BenchmarkId);
    OfferCoins(call);
    return shown;
}

static const Answer<BlackJackCasinoHitRequest> casinoHit([](Call& call, const BlackJackCasinoHitRequest& request) {
    return ActInRoom(call, request, Order::NewestFirst, Hit);
});

static const Answer<BlackjackCasinoStandRequest> casinoStand([](Call& call,
                                                                const BlackjackCasinoStandRequest& request) {
    return ActInRoom(call, request, Order::NewestFirst, Stand);
});

static const Answer<BlackJackCasinoDoubleRequest> casinoDouble([](Call& call,
                                                                  const BlackJackCasinoDoubleRequest& request) {
    return ActInRoom(call, request, Order::OldestFirst, Double);
});

static const Answer<BlackJackCasinoSplitRequest> casinoSplit([](Call& call,
                                                                const BlackJackCasinoSplitRequest& request) {
    return ActInRoom(call, request, Order::NewestFirst, [](Call& call, State& state) { Split(call, state, 0); });
});

/// Who leaves an open game loses it, if they have seen its cards: any other waits for the next deal. The word of an
/// earlier visit may come late.
static const Answer<BlackJackCasinoLeaveRequest> casinoLeave([](Call& call,
                                                                const BlackJackCasinoLeaveRequest& request) {
    State& state = Casino(call);
    if (IsOpen(state) && request.MatchId == state.Id && request.Time > call.player->Get<practice::Blackjack>().Dealt) {
        // No coins move, as the stake was taken when it was bet.
        for (HandData* hand : HandsOf(state)) hand->Result = game::Result::Lose;
        state.IsEnded = true;
    }
    return Show(state, Order::OldestFirst);
});

}  // namespace game::practice
