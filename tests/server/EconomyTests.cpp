/*
 * Lets a thousand invented guests live through thirty days on the practice server and judges the
 * economy by their purses, gifts and vaults. SetUp makes the guests and runs the days; each visit
 * takes gifts, looks into the vault and plays matches on boards that the purse allows. Requests
 * reach the server's answers without a network, and the clock is moved forward by the hour. The
 * tests only sort and count what the month has left, and each of them runs a month of its own.
 */
#include <algorithm>
#include <random>
#include <span>

#include "Guest.h"
#include "backend/records/MegaBonusCollectData.h"
#include "backend/records/MobilePaymentReportResponseData.h"
#include "backend/records/SpinWheelConfigSignature.h"
#include "backend/records/SpinWheelSpinResultSignature.h"
#include "backend/records/VaultData.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/GetCurrentVaultRequest.h"
#include "backend/requests/GetSpinWheelConfigRequest.h"
#include "backend/requests/MobilePaymentReportRequest.h"

#include "backend/requests/SetVaultLastChanceCanceled.h"
#include "backend/requests/SpinWheelRequest.h"
#include "platform/store/PracticePaymentAnswer.h"
#include "platform/store/PracticePaymentRequest.h"
#include "practice/Experience.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/answers/Boards.h"
#include "server/answers/Calendar.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

namespace game::practice {
namespace {

constexpr int guestCount = 1000, days = 30;

/// Somebody who comes by on most days. One in four opens full vaults; nothing else is bought.
struct Regular {
    Player* player;
    double chanceToWin;
    double visitsADay;
    int matchesAVisit;
    /// So many bets lie in the purse of whoever chooses a dearer board.
    int caution;
    bool opensVaults;

    // Total gifts so far, and a copy of that total taken at the end of the third day.
    std::int64_t gifts = 0, giftsOfThreeDays = 0;
    int daysWithoutCoins = 0;
    /// By their sizes; those that were given up, too.
    std::vector<int> fullVaults = std::vector<int>(4), lostVaults = std::vector<int>(4);

    std::int64_t Purse() const { return player->Get<practice::Wallet>().Coins; }
    // For example, 2.5 visits with 2 matches each are just enough.
    bool isBusy() const { return visitsADay * matchesAVisit >= 5; }
};

/// A month at the inn with a thousand made-up guests. It deals with them by its own rules and figures.
class EconomyTests : public Guest {
protected:
    void SetUp() override {
        boards = Boards(*server);
        std::erase_if(boards, [](const Level& board) { return board.Invite || board.IsSpecial; });
        // Choose relies on this order, from cheap to dear, and the first test takes the last board
        // for the highest bet.
        std::ranges::sort(boards, {}, &Level::MinBet);
        const auto between = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
        // Matches come out as 1 to 6 and caution as 5 to 24, since the fractions are cut off.
        // Every fourth guest opens vaults, 250 in all.
        for (int i = 0; i < guestCount; ++i)
            guests.push_back({.player = &server->players.Create(),
                              .chanceToWin = std::clamp(std::normal_distribution(.5, .04)(random), .4, .6),
                              .visitsADay = between(.5, 3),
                              .matchesAVisit = static_cast<int>(between(1, 7)),
                              .caution = static_cast<int>(between(5, 25)),
                              .opensVaults = i % 4 == 0});
        for (int day = 1; day <= days; ++day) Live(day);
    }
    // The shift of the clock outlives the fixture, so without this the next test would begin a
    // month ahead.
    void TearDown() override { secondsAhead = 0; }

    template <class TRequest>
    typename TRequest::Answer AskFor(const Regular& guest, const TRequest& request) {
        std::string path = TRequest::target.path, method;
        // Answers are found by the bare path, so the query or placeholder is cut off: "/items?id="
        // becomes "/items", and "/api/items" for the backend. The path must contain one of the two
        // characters, as resize throws otherwise.
        path.resize(path.find_first_of("?{"));
        if constexpr (requires { request.Method; }) method = request.Method;
        if (TRequest::target.type == RequestType::BACKEND) path = "/api" + path;
        Call call{*server, guest.player};
        return ReadJson<typename TRequest::Answer>(
            AnswerBase::Find(path, method)->Give(call, WriteRequestBody(request)));
    }

    void Live(int day) {
        // Guests come between 8 and 24 o'clock. Sixteen hours with a chance of visitsADay / 16
        // each add up to the wanted number of visits on average.
        for (int hour = 0; hour < 24; ++hour) {
            for (Regular& guest : guests)
                if (hour >= 8 && Happens(guest.visitsADay / 16)) Visit(guest);
            secondsAhead += 3600;
        }
        for (Regular& guest : guests) {
            // Counted once a day, at its end, for whoever can't pay for any board.
            guest.daysWithoutCoins += !Choose(guest);
            if (day == 3) guest.giftsOfThreeDays = guest.gifts;
        }
    }

    void Visit(Regular& guest) {
        TakeGifts(guest);
        LookIntoVault(guest);
        // The board is chosen anew before each match, because the last one has changed the purse
        // and perhaps the level.
        for (int i = 0; i < guest.matchesAVisit; ++i)
            if (const Level* board = Choose(guest)) Play(guest, *board);
    }

    void TakeGifts(Regular& guest) {
        // Gifts are measured by the purse, so whatever isn't due counts as nothing. Vaults are
        // bought after this and stay out of the sum.
        const std::int64_t before = guest.Purse();
        AskFor(guest, CollectMegaBonusRequest());
        const auto wheel = AskFor(guest, GetSpinWheelConfigRequest());
        SpinWheelRequest spin;
        spin.Id = wheel.Id;
        if (wheel.IsDailySpin) AskFor(guest, spin);
        guest.gifts += guest.Purse() - before;
    }

    void LookIntoVault(Regular& guest) {
        const auto vault = AskFor(guest, GetCurrentVaultRequest());
        // Tiers are numbered from 1 in text, so "3" leads to index 2.
        const std::size_t size = std::stoi(vault.TierId) - 1;
        const bool isFull = vault.Progress >= vault.Capacity, isOver = vault.ShowTimer && vault.Duration == 0;
        if (isFull && guest.opensVaults) {
            ++guest.fullVaults[size];
            PracticePaymentRequest payment;
            payment.ProductId = vault.ItemProductId;
            MobilePaymentReportRequest report;
            // The coins come in two steps: the payment yields a transaction, and reporting it pays
            // out.
            report.TransactionId = AskFor(guest, payment).Payments.at(0).TransactionId;
            AskFor(guest, report);
        } else if (isOver) {
            // A vault that was full counts as full even if its owner never buys. Giving it up
            // afterwards keeps it from being counted again at the next visit.
            ++(isFull ? guest.fullVaults : guest.lostVaults)[size];
            AskFor(guest, SetVaultLastChanceCanceled());
        }
    }

    /// The dearest board that leaves enough in the purse; null if not even the cheapest can be paid for.
    const Level* Choose(const Regular& guest) {
        const Level* chosen = nullptr;
        const int level = guest.player->Get<practice::Experience>().Level;
        // The first board has to be affordable once, the dearer ones as many times as the guest is
        // cautious. With a caution of 10 and bets of 100 and 500, a purse of 600 stays at 100,
        // since 500 would need 5'000.
        for (const Level& board : boards)
            if (level >= board.MinXpLevel && guest.Purse() >= board.MinBet * (chosen ? guest.caution : 1))
                chosen = &board;
        return chosen;
    }

    void Play(Regular& guest, const Level& board) {
        const bool isWon = Happens(guest.chanceToWin);
        Stake(*guest.player, board.MinBet);
        // The stake is already gone, so a win returns it doubled: with a bet of 500, 1'000 come
        // back and 500 are gained.
        Settle(*guest.player, isWon ? 2 * board.MinBet : 0);
        Finish(*server, *guest.player,
               {.boardId = board.LevelId, .bet = board.MinBet, .coins = board.MinBet, .isWon = isWon});
    }

    bool Happens(double chance) { return std::bernoulli_distribution(chance)(random); }

    // One fixed seed serves all of the guests' chances. Another draw anywhere shifts all that
    // follow it.
    std::mt19937 random{7};
    std::vector<Level> boards;
    std::vector<Regular> guests;
};

}  // namespace

TEST_F(EconomyTests, GuestsNeitherStarveNorDrownInCoins) {
    std::ranges::sort(guests, {}, &Regular::Purse);
    // With the purses in order, these stand at places 50, 500 and 950 of 1'000. They refer to
    // places in the list, so it must not be sorted again while they are in use.
    const Regular &poor = guests[guestCount / 20], &usual = guests[guestCount / 2],
                  &rich = guests[guestCount * 19 / 20];
    const std::int64_t highestBet = boards.back().MinBet;
    const auto hasStarved = [](const Regular& guest) { return guest.daysWithoutCoins > 0; };
    // At most ten guests may have ended even one day without coins for a board.
    EXPECT_LE(std::ranges::count_if(guests, hasStarved), guestCount / 100);
    EXPECT_GT(poor.Purse(), 5'000) << "less than on the first day";
    EXPECT_LT(usual.Purse(), 4 * highestBet) << "after a month nothing is dear any more";
    EXPECT_LT(rich.Purse(), 40 * highestBet);
}

TEST_F(EconomyTests, GiftsHelpNewcomersAndAreNothingToTheRich) {
    std::ranges::sort(guests, {}, &Regular::giftsOfThreeDays);
    EXPECT_GT(guests[guestCount / 2].giftsOfThreeDays, 2'500) << "half of what everybody begins with";
    // Sorted again, since the last fifty must now be the richest. With a purse of 100'000, a day's
    // gifts have to stay below 2'000.
    std::ranges::sort(guests, {}, &Regular::Purse);
    for (const Regular& rich : std::span(guests).last(guestCount / 20))
        EXPECT_LT(rich.gifts / days, rich.Purse() / 50) << "a day's gifts, beside the purse";
}

TEST_F(EconomyTests, WhoPlaysEveryDayFillsEachVaultInItsTime) {
    for (std::size_t size = 0; size < 4; ++size) {
        int full = 0, lost = 0;
        for (const Regular& guest : guests) {
            if (!guest.isBusy()) continue;
            full += guest.fullVaults[size];
            lost += guest.lostVaults[size];
        }
        // More than two in three must have been filled: 21 against 10 will do, 20 won't.
        EXPECT_GT(full, 2 * lost) << "vault " << size + 1;
    }
}

}  // namespace game::practice
