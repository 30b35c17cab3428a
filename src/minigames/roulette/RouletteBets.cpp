/*
 * Keeps the chips on the roulette cloth as Bet entities, one for each mask, and changes them as
 * the player lays, edits, sets or removes them. TouchSpot opens a bet, ChangeBet moves its draft,
 * and SetBet, CancelBet or RemoveBet ends the editing. A play response in the context marks the
 * chips as those of a finished spin, which no longer count against the purse. Spin only raises a
 * request; the server is asked elsewhere.
 */
#include "minigames/roulette/RouletteBets.h"

#include <algorithm>

#include "contexts/Contexts.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "gameflow/CanPay.h"
#include "gameinfo/Profiles.h"
#include "util/Logger.h"

namespace game {

BetPropsComponent CalculateBetProps(const RouletteConfigComponent& config, std::int64_t coins, std::int64_t reserved) {
    const auto share = [](double percent, std::int64_t of) {
        return static_cast<std::int64_t>(percent * static_cast<double>(of) / 100);
    };
    const std::int64_t available = std::max<std::int64_t>(coins - reserved, 0);
    BetPropsComponent props;
    // With 1000 coins, 200 reserved, a minimum of 1 percent or 10 coins and a maximum of 50
    // percent, 800 are available: MinBet is 10 (8 is too low) and MaxBet 400. A default of 10
    // percent is taken from the range between them: 10 + 39 = 49.
    props.MinBet = std::max(share(config.MinBet, available), config.MinBetAbs);
    props.MaxBet = std::max(share(config.MaxBet, available), props.MinBet);
    props.DefaultBet = props.MinBet + share(config.DefaultBet, props.MaxBet - props.MinBet);
    props.Step = props.MinBet + share(config.Step, props.MaxBet - props.MinBet);
    return props;
}

static auto Bets(RouletteContext& roulette) { return roulette.GetGroup(RouletteMatcher::Bet()).entities(); }

static RouletteEntity* FindBet(RouletteContext& roulette, int mask) {
    for (RouletteEntity& entity : Bets(roulette))
        if (entity.bet().Mask == mask) return &entity;
    return nullptr;
}

RouletteEntity* OpenBet(RouletteContext& roulette) {
    for (RouletteEntity& entity : Bets(roulette))
        if (entity.bet().IsEditing) return &entity;
    return nullptr;
}

std::int64_t TotalBet(RouletteContext& roulette) {
    std::int64_t total = 0;
    // A new bet counts only once it is set. A set bet that is being edited counts with its old
    // amount, not its draft.
    for (const RouletteEntity& entity : Bets(roulette))
        if (!entity.bet().IsNew) total += entity.bet().Bet;
    return total;
}

// Bet and draft get the same amount, so whoever calls decides which of the two survives: SetBet
// passes the draft, CancelBet the old bet.
static void Put(RouletteEntity& entity, int mask, std::int64_t bet, bool isOpen, bool isNew = false) {
    entity.Put(BetComponent{.IsNew = isNew, .Mask = mask, .Bet = bet, .DraftBet = bet, .IsEditing = isOpen});
}

void TouchSpot(Contexts& contexts, int mask) {
    RouletteContext& roulette = contexts.roulette();
    if (!roulette.hasBetProps()) return Log().Error("BetProps Entity is missing. Can't calculate Bet and Step sizes");
    const RouletteEntity* open = OpenBet(roulette);
    if (open && open->bet().Mask == mask) return;
    // Closing the open bet first keeps at most one open, and lets TotalBet below count it.
    if (open) SetBet(roulette);
    if (RouletteEntity* known = FindBet(roulette, mask)) {
        // No more than the player still has.
        const std::int64_t bet = std::min(known->bet().Bet, Coins(contexts.playerData()));
        return bet > 0 ? Put(*known, mask, bet, true) : known->Destroy();
    }
    // Chips of the last spin don't count.
    const std::int64_t total = roulette.hasRoulettePlayResponse() ? 0 : TotalBet(roulette);
    const std::int64_t bet = roulette.betProps().DefaultBet;
    if (CanPay(contexts, total + bet, OutOfCoinsCaseEnum::MiniGamesRoulette))
        Put(roulette.CreateEntity(), mask, bet, true, true);
}

void ChangeBet(RouletteContext& roulette, int direction) {
    RouletteEntity* open = OpenBet(roulette);
    if (!open || !roulette.hasBetProps()) return;
    const BetPropsComponent& props = roulette.betProps();
    BetComponent bet = open->bet();
    // The last step is cut at the limit: with a step of 29 and a maximum of 400, 390 goes to 400,
    // and from there down to 371.
    bet.DraftBet = direction > 0 ? std::min(bet.DraftBet + props.Step, props.MaxBet)
                                 : std::max(bet.DraftBet - props.Step, props.MinBet);
    open->Put(bet);
}

static void ClearLastSpin(RouletteContext& roulette) {
    if (!roulette.hasRoulettePlayResponse()) return;
    // Once the response is gone, the next SetBet finds nothing to clear, so chips set since the
    // spin stay. The open bet is spared too.
    roulette.RemoveRoulettePlayResponse();
    for (RouletteEntity& entity : Bets(roulette))
        if (!entity.bet().IsEditing) entity.Destroy();
}

void SetBet(RouletteContext& roulette) {
    ClearLastSpin(roulette);
    if (RouletteEntity* open = OpenBet(roulette)) Put(*open, open->bet().Mask, open->bet().DraftBet, false);
}

void CancelBet(RouletteContext& roulette) {
    RouletteEntity* open = OpenBet(roulette);
    if (!open) return;
    if (open->bet().IsNew)
        open->Destroy();
    else
        Put(*open, open->bet().Mask, open->bet().Bet, false);
}

void RemoveBet(RouletteContext& roulette) {
    RouletteEntity* open = OpenBet(roulette);
    if (!open) return;
    if (!open->bet().IsNew) ClearLastSpin(roulette);
    open->Destroy();
}

void ClearTable(RouletteContext& roulette) {
    for (RouletteEntity& entity : Bets(roulette)) entity.Destroy();
    if (roulette.hasRoulettePlayResponse()) roulette.RemoveRoulettePlayResponse();
}

void Spin(Contexts& contexts) {
    RouletteContext& roulette = contexts.roulette();
    if (roulette.isBlockUi() || !CanPay(contexts, TotalBet(roulette), OutOfCoinsCaseEnum::MiniGamesRoulette)) return;
    // The chips stay on the cloth, so the same call also plays them again. Without the response
    // they count as a fresh stake.
    if (roulette.hasRoulettePlayResponse()) roulette.RemoveRoulettePlayResponse();
    roulette.isRoulettePlayRequest(true);
}

}  // namespace game
