/*
 * Plays the casino games and the two events through the server's own requests and holds each
 * answer against the coins in the wallet. For the casino rounds the fixture keeps a purse: Check
 * books stake and pay into it and compares it with what the server reports. Play gives each
 * request a new time, while the event tests send the very same click twice to show that a
 * repetition pays nothing more. Run orders coins, cards, safes and time beforehand, so that the
 * outcome can be written down as a number.
 */
#include <algorithm>
#include <numeric>

#include "Guest.h"
#include "backend/records/BetData.h"
#include "backend/records/BlackjackGameStateData.h"
#include "backend/records/HolConfig.h"
#include "backend/records/HolPlayResponse.h"
#include "backend/records/HolPrize.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistLevelConfigurationResponse.h"
#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistOpenedCardResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/records/RouletteGameStateData.h"
#include "backend/records/SlotsConfig.h"
#include "backend/records/SlotsLine.h"
#include "backend/records/SlotsResult.h"
#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "backend/requests/BlackJackCasinoDoubleRequest.h"
#include "backend/requests/BlackJackHitRequest.h"
#include "backend/requests/BlackJackPlayRequest.h"
#include "backend/requests/BlackJackSplitRequest.h"
#include "backend/requests/BlackJackStandRequest.h"
#include "backend/requests/BlackjackCasinoPlayRequest.h"
#include "backend/requests/GetLuckyHeistConfigRequest.h"
#include "backend/requests/GetTreasurePortalConfigRequest.h"
#include "backend/requests/HolPlayRequest.h"
#include "backend/requests/LoadHolMiniGameConfigRequest.h"
#include "backend/requests/LoadSlotsMiniGameConfigRequest.h"
#include "backend/requests/LuckyHeistClickBackendRequest.h"
#include "backend/requests/LuckyHeistOpenLevelRequest.h"
#include "backend/requests/RoulettePlayRequest.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/SpinSlotsRequest.h"
#include "backend/requests/TreasurePortalClickBackedRequest.h"
#include "practice/Portal.h"
#include "server/answers/Slots.h"

namespace game::practice {
namespace {

/// Plays with a purse of its own beside the wallet: what an answer tells and what is in the wallet must agree.
class GameTests : public Guest {
protected:
    /// Asks at a moment of its own, so that it isn't taken for a repetition.
    template <class TRequest>
    typename TRequest::Answer Play(TRequest request) {
        // The request came by value, so the caller's own keeps its old time and can be played
        // again.
        request.Time = std::to_string(++_moment);
        return Ask(request);
    }

    // Books one finished round: with a purse of 5000, a stake of 50 and a pay of 100 the wallet
    // must hold 5050. A refused round changes nothing and is accepted only if the stake was beyond
    // the purse.
    void Check(std::int64_t stake, std::int64_t pay, const char* game) {
        // Has to be read before Coins(), which is a request too and overwrites it.
        if (refusal) {
            EXPECT_GT(stake, purse) << game;
        } else {
            purse += pay - stake;
        }
        ASSERT_EQ(Coins(), purse) << game;
        ASSERT_GE(purse, 0) << game;
    }

    // Plays one match to its end and returns what both hands pay, stakes included, or 0 if the
    // deal is refused.
    std::int64_t PlayBlackjack(std::int64_t bet) {
        BlackJackPlayRequest deal;
        deal.Bet = bet;
        BlackjackGameStateData state = Play(deal);
        if (refusal) return 0;
        if (state.Player.CanSplit) {
            BlackJackSplitRequest split;
            split.MatchId = state.Id;
            state = Play(split);
            // Check knows of one stake only, so the second is taken here. With a bet of 100 and
            // two won hands the pay is 400, and the purse ends 400 - 100 - 100 = 200 higher.
            purse -= bet;
        }
        while (!state.IsEnded) {
            // As long as the match is open, an answer may show only one of the dealer's cards.
            EXPECT_EQ(state.Dealer.Cards.size(), 1);
            // Refers into state, so it must not be used after a branch below has replaced state.
            const HandData& hand =
                state.Player.ActiveHand == HandSign::Left ? state.Player.LeftHand : state.Player.RightHand;
            if (hand.Points < 17) {
                BlackJackHitRequest hit;
                hit.MatchId = state.Id;
                state = Play(hit);
            } else {
                BlackJackStandRequest stand;
                stand.MatchId = state.Id;
                state = Play(stand);
            }
        }
        std::int64_t pay = 0;
        // A hand with none of these three results adds nothing, be it lost or not played.
        for (const HandData& hand : {state.Player.RightHand, state.Player.LeftHand}) {
            if (hand.Result == game::Result::Win) pay += 2 * bet;
            // Rounded down to whole coins: a bet of 87 gives 435 / 2 = 217.
            if (hand.Result == game::Result::Blackjack) pay += 5 * bet / 2;
            if (hand.Result == game::Result::Tie) pay += bet;
        }
        return pay;
    }

    // Equals the coins a new guest starts with; Check compares the two from the first round on.
    std::int64_t purse = 5'000;

private:
    int _moment = 0;
};

HolPlayRequest HighOrLow(std::int64_t bet, int sum) {
    HolPlayRequest request;
    request.Bet = bet;
    request.OpponentDicesSum = sum;
    return request;
}

// The bet counts for each line, so 10 on 9 lines costs 90.
SpinSlotsRequest Spin(std::int64_t bet, int lines) {
    SpinSlotsRequest request;
    request.Bet = bet;
    request.Lines = lines;
    return request;
}

RoulettePlayRequest Roulette(std::int64_t bet, const std::string& type, std::vector<int> numbers) {
    RoulettePlayRequest request;
    request.Bets = {{bet, type, std::move(numbers)}};
    return request;
}

}  // namespace

TEST_F(GameTests, TheWalletHoldsWhatTheGamesPay) {
    std::map<int, HolPrize> prizes;
    for (const HolPrize& prize : Ask(LoadHolMiniGameConfigRequest()).Prizes) prizes[prize.Dices] = prize;
    for (int round = 0; round < 60; ++round) {
        // Bets run from 50 to 346 and sums from 3 to 11. Both repeat after nine rounds, so a sum
        // always meets the same bet.
        const std::int64_t bet = 50 + 37 * (round % 9);
        const int sum = 3 + round % 9;
        const HolPlayResponse dice = Play(HighOrLow(bet, sum));
        // The prize is a percentage with the stake in it: 150 would turn a bet of 50 into 75.
        Check(bet,
              dice.Result == "Win"   ? bet * static_cast<int>(prizes[sum].Higher) / 100
              : dice.Result == "Tie" ? bet
                                     : 0,
              "high or low");

        // Asked before the spin, because it decides what this spin costs and the spin itself can
        // change it.
        const bool isFree = Ask(LoadSlotsMiniGameConfigRequest()).FreeSpins;
        const SlotsResult reels = Play(Spin(10, 9));
        Check(isFree ? 0 : 90, reels.WinAmount, "slots");

        const RouletteGameStateData wheel = Play(Roulette(bet, "Red", {1, 3, 5, 8, 10, 12}));
        Check(bet, wheel.WinAmount + wheel.RefundAmount, "roulette");
        Check(bet, PlayBlackjack(bet), "blackjack");
        // Sets purse and wallet together. Bets go up to 346, so a purse between 100 and that can
        // still meet a refusal.
        if (purse < 100) Run("coins " + std::to_string(purse = 5'000));
        // A failed ASSERT in Check leaves only Check; this one ends the test, so that later rounds
        // don't repeat the same failure.
        ASSERT_FALSE(HasFailure());
    }
}

/// With the free spins that the machine gives.
TEST_F(GameTests, OfAMillionSpinsNineCoinsInTenComeBack) {
    std::int64_t paid = 0, won = 0;
    for (int spin = 0, free = 0; spin < 1'000'000; ++spin) {
        // A free spin uses up one of those won and adds nothing to what was paid; any other costs
        // one coin on each of nine lines.
        free ? --free : paid += 9;
        // Goes straight to the reels, since a million requests would take far too long.
        const SlotsResult result = SpinReels(server->chance, 1, 9);
        won += result.WinAmount;
        // Free spins can win further ones, which add to those left.
        if (result.ScattersWin) free += 10;
    }
    EXPECT_NEAR(static_cast<double>(won) / static_cast<double>(paid), .9, .01);
}

TEST_F(GameTests, NonsenseIsRefusedAndCostsNothing) {
    const auto expectRefusal = [&](const auto& request) {
        Play(request);
        EXPECT_NE(refusal, 0) << WriteRequestBody(request);
    };
    // 5001 is one coin more than the guest has. The two extremes would overflow if they were
    // multiplied by the lines or negated before being checked.
    for (const std::int64_t bet : {std::int64_t(0), std::int64_t(-100), std::int64_t(5'001), INT64_MAX, INT64_MIN}) {
        expectRefusal(HighOrLow(bet, 7));
        expectRefusal(Spin(bet, 9));
        expectRefusal(Roulette(bet, "Odd", {1, 3, 5, 7, 9, 11}));
        BlackJackPlayRequest deal;
        deal.Bet = bet;
        expectRefusal(deal);
    }
    // Just outside the sums from 3 to 11 that can be bet on.
    for (const int sum : {2, 12, -1}) expectRefusal(HighOrLow(100, sum));
    // A spin over ten lines would cost 100, which the guest could pay, so it's the number of lines
    // that is refused.
    for (const int lines : {0, 10, -1}) expectRefusal(Spin(10, lines));
    // Numbers must fit the type of the bet: here "Odd" names even ones too, then a split names one
    // number twice, and last comes a number above 12.
    expectRefusal(Roulette(100, "Odd", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}));
    expectRefusal(Roulette(100, "Split", {1, 1}));
    expectRefusal(Roulette(100, "Straight", {13}));
    expectRefusal(RoulettePlayRequest());
    expectRefusal(BlackJackHitRequest());
    EXPECT_EQ(Coins(), 5'000);
}

TEST_F(GameTests, TheCardRoomDealsWhatWasOrderedForAnyBetThatIsPaid) {
    Run("coins 60000");
    // The first four cards give the hand its 16 points, and the 5 is left for the double.
    Run("cards 10 9 6 7 5");
    BlackjackCasinoPlayRequest deal;
    deal.LocationId = "12";
    deal.Bet = 6'300;
    // The second deal has a time and key of its own, yet finds the first hand still open: same
    // points, and 60000 - 6300 coins both times.
    for (int i = 0; i < 2; ++i) {
        deal.Time = std::to_string(i);
        // Made anew after the time has changed. Play would not do here, as it changes the time
        // once the key is made.
        deal.ActionKey = ActionKey(deal);
        const BlackjackGameStateData state = Ask(deal);
        EXPECT_EQ(state.Player.RightHand.Points, 16) << "the open hand goes on";
        EXPECT_EQ(Coins(), 53'700);
    }
    deal.Bet = 199;
    BlackJackCasinoDoubleRequest doubled;
    doubled.MatchId = "1";
    // 16 and the ordered 5.
    EXPECT_EQ(Ask(doubled).Player.RightHand.Points, 21);
    deal.Time = "3";
    deal.ActionKey = ActionKey(deal);
    Ask(deal);
    EXPECT_NE(refusal, 0) << "below the table's limit";
}

TEST_F(GameTests, AHeistPaysOnceForThreeOfAKind) {
    // Large is the first kind to come up three times, with the seventh safe.
    Run("safes small small large large huge huge large");
    EXPECT_TRUE(Ask(LuckyHeistOpenLevelRequest()).Success);
    const auto heist = Ask(LuckyHeistOpenLevelRequest()).Configuration;
    EXPECT_EQ(heist->CollectedItems, 0) << "entered once";

    LuckyHeistClickBackendRequest click;
    click.CurrentLevelMap = heist->LevelConfiguration->CurrentLevelMapCards;
    std::string prize;
    for (std::size_t i = 0; i < click.CurrentLevelMap.size(); ++i) {
        // Cards placed in earlier rounds keep their positions, so each click sends all those
        // opened so far and one new: 12 first, then 11.
        click.CurrentLevelMap[i].Position = static_cast<int>(12 - i);
        prize = Ask(click).CollectedPrizeAmount;
        EXPECT_EQ(refusal, 0);
        // The same map again must neither open another safe nor pay again.
        EXPECT_EQ(Ask(click).CollectedPrizeAmount, prize) << "asked again";
    }
    EXPECT_EQ(prize, "250");
    EXPECT_EQ(Coins(), 5'250);
    const auto next = Ask(GetLuckyHeistConfigRequest()).Configuration->LevelConfiguration;
    EXPECT_EQ(next->Level, 2);
    EXPECT_EQ(next->State, LuckyHeistState::Locked);
    // Kept in click for the end of the test, where the same request is sent once more after the
    // level was opened.
    click.CurrentLevelMap = next->CurrentLevelMapCards;
    click.CurrentLevelMap[0].Position = 3;
    Ask(click);
    EXPECT_EQ(refusal, 403) << "it wasn't paid for";

    Run("items luckyheist 10");
    EXPECT_TRUE(Ask(LuckyHeistOpenLevelRequest()).Success);
    Run("later 7d");
    Ask(click);
    EXPECT_EQ(refusal, 0) << "it was paid for before the event ended";
}

TEST_F(GameTests, ThePortalCanBeDugToItsEnd) {
    std::int64_t coins = 0;
    auto portal = Ask(GetTreasurePortalConfigRequest()).Configuration;
    // Acknowledges the tutorial and tells whether it's gone. It stays during the first level
    // however often it is acknowledged, and is gone from the second on.
    const auto isExplained = [&] {
        GetTreasurePortalConfigRequest again;
        again.Ack = true;
        return !Ask(again).Configuration->ShowTutorial;
    };
    EXPECT_FALSE(isExplained());
    while (portal) {
        EXPECT_EQ(isExplained(), portal->LevelConfiguration->Level > 1);
        // Filled up anew for each level, straight in the player's data, so that digging never
        // stops for want of items.
        server->players.Find(userId)->Get<Portal>().Items = 100;
        // Levels count from 1, the list from 0.
        for (const auto& reward : portal->Rewards[portal->LevelConfiguration->Level - 1].Rewards)
            if (reward.Type == treasureportal::RewardType::Coins) coins += reward.Amount;
        for (const auto& element : portal->LevelConfiguration->Elements)
            for (const treasureportal::Point& point : element.Points) {
                TreasurePortalClickBackedRequest click;
                click.OpenedPosition = point;
                EXPECT_TRUE(Ask(click).Success);
                // Paying for the repetition would show in the sum at the end.
                EXPECT_TRUE(Ask(click).Success) << "asked again";
            }
        // Brings the next level, or nothing after the last, which ends the loop.
        portal = Ask(GetTreasurePortalConfigRequest()).Configuration;
    }
    EXPECT_EQ(Coins(), 5'000 + coins);
}

}  // namespace game::practice
