/*
 * Runs a dice game in which the player bets that two dice will fall below or above a rival sum.
 * Payouts come from counting the 36 possible rolls, and the configuration and the round use the
 * same formula, so the percentages shown are those paid.
 */
#include "server/answers/HighOrLow.h"

#include <algorithm>

#include "backend/records/HolConfig.h"
#include "backend/records/HolPrize.h"
#include "backend/requests/HolPlayRequest.h"
#include "backend/requests/LoadHolMiniGameConfigRequest.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Wallet.h"

namespace game::practice {

// At 2 or 12 one side would have no rolls, and PayOf would divide by zero.
constexpr int lowestSum = 3, highestSum = 11;

/// Of the 36 rolls.
static int RollsOf(int sum) { return 6 - std::abs(7 - sum); }

static int RollsBeyond(int sum, bool isLower) {
    int rolls = 0;
    for (int other = 2; other <= 12; ++other)
        if (isLower ? other < sum : other > sum) rolls += RollsOf(other);
    return rolls;
}

/// Percent of the bet, stake included. A tie gives the stake back, and of the rest the house keeps three percent.
static int PayOf(int sum, bool isLower) { return std::max(101, 97 * (36 - RollsOf(sum)) / RollsBeyond(sum, isLower)); }

static const Answer<LoadHolMiniGameConfigRequest> config([](Call&, const LoadHolMiniGameConfigRequest&) {
    HolConfig config;
    config.MinBetPercent = 1;
    config.MaxBetPercent = 10;
    config.DefaultBetPercent = 1;
    config.StepPercent = 50;
    config.MinBetAbsolute = 100;
    for (int sum = lowestSum; sum <= highestSum; ++sum)
        config.Prizes.push_back({sum, static_cast<float>(PayOf(sum, false)), static_cast<float>(PayOf(sum, true))});
    return config;
});

HolRound PlayHighOrLow(Chance& chance, std::int64_t bet, int rival, bool isLow) {
    HolRound round{{bet, {chance.Die(), chance.Die()}, "Lose"}, 0};
    const int sum = round.played.Dices[0] + round.played.Dices[1];
    // Ties go first: otherwise an equal sum would count as "not lower" and win for whoever bet
    // high.
    if (sum == rival) {
        round.played.Result = "Tie";
        round.paid = bet;
    } else if ((sum < rival) == isLow) {
        round.played.Result = "Win";
        // Against 7, either side has 15 rolls: 97 * 30 / 15 = 194 percent, so a bet of 200 pays
        // 388.
        round.paid = bet * PayOf(rival, isLow) / 100;
    }
    return round;
}

static const Answer<HolPlayRequest> play([](Call& call, const HolPlayRequest& request) {
    const int rival = request.OpponentDicesSum;
    if (request.Bet < 1 || rival < lowestSum || rival > highestSum) throw Refusal(400);
    // The stake leaves the purse here and is part of round.paid, so that win nets 188.
    MoveCoins(*call.player, -request.Bet);
    const HolRound round = PlayHighOrLow(call.server.chance, request.Bet, rival, request.IsLow);
    MoveCoins(*call.player, round.paid);
    return round.played;
});

}  // namespace game::practice
