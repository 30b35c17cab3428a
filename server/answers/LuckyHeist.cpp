/*
 * Runs a weekly game of five levels: dynamites open a level, then safes are clicked one by one
 * until three cards of a kind have turned up, and that kind decides the coins. Shuffle settles the
 * order of the cards before the first click; a click only chooses the safe in which the next card
 * lies. Most access to the state goes through HeistOf, which renews it each week, while click
 * reads it directly. Level counts from 1, so the table is read at Level - 1.
 */
#include <algorithm>

#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistLevelConfigurationResponse.h"
#include "backend/records/LuckyHeistLocationsData.h"
#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistOpenedCardResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/requests/GetLuckyHeistConfigRequest.h"
#include "backend/requests/LuckyHeistClickBackendRequest.h"
#include "backend/requests/LuckyHeistGetLocationsRequest.h"
#include "backend/requests/LuckyHeistOpenLevelRequest.h"
#include "practice/Heist.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/EventItems.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Level {
    int dynamites;
    /// By LuckyHeistCardType.
    std::int64_t prizes[3];
};

}  // namespace

constexpr Level levels[] = {{5, {100, 250, 600}},
                            {10, {250, 600, 1'500}},
                            {15, {500, 1'200, 3'000}},
                            {25, {1'000, 2'500, 6'000}},
                            {40, {2'500, 6'000, 15'000}}};
constexpr int levelCount = static_cast<int>(std::size(levels));
/// Of the player.
constexpr int levelToUnlock = 4;
// There must be a safe for every card. Three kinds can show at most 2 + 2 + 2 + 1 = 7 cards before
// one has its third, so 13 are enough.
constexpr int safes = 13, cardsToWin = 3;
/// By LuckyHeistCardType.
constexpr const char* prizeNames[] = {"small", "large", "huge"};

/// Every card is as likely to be of one kind as of another; the third of a kind ends the level.
static std::vector<LuckyHeistCardState> Shuffle(PracticeServer& server) {
    // Nobody at a table rolls other dice because somebody opens boxes.
    Chance chance;
    std::vector<LuckyHeistCardState> cards;
    // The loop stops right at the card that completes three, so the last card tells the prize, and
    // click relies on that. Small, huge, small, large, small ends after five cards and pays the
    // small prize.
    for (int found[3] = {}; std::ranges::max(found) < cardsToWin;) {
        const std::optional<int> ordered = server.chance.Ordered("safes");
        const int kind = ordered ? *ordered : chance.Below(3);
        ++found[kind];
        cards.push_back({static_cast<LuckyHeistCardType>(kind), {}});
    }
    return cards;
}

/// This week's heist. A new player has what the first level costs.
static practice::Heist& HeistOf(PracticeServer& server, Player& player) {
    auto& heist = player.Get<practice::Heist>();
    // The reset also drops the cards and the last click of the old week, and the empty Cards then
    // make the step below shuffle anew.
    if (heist.Week != ThisWeek()) {
        heist = {};
        heist.Week = ThisWeek();
        heist.Items = levels[0].dynamites;
    }
    if (heist.Cards.empty()) heist.Cards = Shuffle(server);
    return heist;
}

static std::shared_ptr<LuckyHeistConfigurationResponse> Show(const practice::Heist& heist) {
    const Level& level = levels[heist.Level - 1];
    auto shown = std::make_shared<LuckyHeistConfigurationResponse>();
    shown->ID = static_cast<int>(heist.Week);
    shown->CardsSetId = 1;
    shown->Duration = SecondsLeftThisWeek();
    shown->CollectedItems = heist.Items;
    // An open level is paid for, so the target is already the cost of the next: with level 2 open,
    // index 2 gives 15, and with level 5 open, 5 % 5 = 0 leads back to the 5 of the first. While
    // level 2 is locked, its own 10 is shown.
    shown->TargetItemsAmount = levels[heist.IsOpen ? heist.Level % levelCount : heist.Level - 1].dynamites;
    shown->TotalLevelsAmount = levelCount;
    shown->Round = std::to_string(heist.Round);
    shown->LevelConfiguration = std::make_shared<LuckyHeistLevelConfigurationResponse>();
    *shown->LevelConfiguration = {heist.IsOpen ? LuckyHeistState::Unlocked : LuckyHeistState::Locked,
                                  heist.Level,
                                  level.prizes[0],
                                  level.prizes[1],
                                  level.prizes[2],
                                  heist.Cards};
    return shown;
}

static const Answer<GetLuckyHeistConfigRequest> get([](Call& call, const GetLuckyHeistConfigRequest&) {
    return LuckyHeistResponse{levelToUnlock, Show(HeistOf(call.server, *call.player))};
});

static const Answer<LuckyHeistOpenLevelRequest> open([](Call& call, const LuckyHeistOpenLevelRequest&) {
    practice::Heist& heist = HeistOf(call.server, *call.player);
    const int cost = levels[heist.Level - 1].dynamites;
    // Asking again for an open level costs nothing and is answered with true. With too few
    // dynamites the level stays locked, and none are taken.
    if (!heist.IsOpen && heist.Items >= cost) {
        heist.Items -= cost;
        heist.IsOpen = true;
    }
    return LuckyHeistOpenLevelResponse{heist.IsOpen, Show(heist)};
});

/// Takes the next card from the safe that the client has opened. False when it claims anything else.
static bool Reveal(std::vector<LuckyHeistCardState>& cards, const std::vector<LuckyHeistCardState>& claimed) {
    const auto next = std::ranges::find_if(cards, [](const LuckyHeistCardState& card) { return !card.Position; });
    const std::size_t place = next - cards.begin();
    // The sizes and the end have to be checked first, because place then serves as an index into
    // claimed.
    if (claimed.size() != cards.size() || next == cards.end() || !claimed[place].Position) return false;
    const int safe = *claimed[place].Position;
    if (safe < 0 || safe >= safes || std::ranges::count(cards, std::optional(safe), &LuckyHeistCardState::Position))
        return false;
    next->Position = safe;
    return std::ranges::equal(cards, claimed, {}, &LuckyHeistCardState::Position, &LuckyHeistCardState::Position);
}

/// A repeated click is known by its cards: each click shows one more than the one before, and a new level begins with
/// none. Who is at the safes when the week ends may finish the level.
static const Answer<LuckyHeistClickBackendRequest> click([](Call& call, const LuckyHeistClickBackendRequest& request) {
    auto& heist = call.player->Get<practice::Heist>();
    const std::string clicked = WriteJson(request.CurrentLevelMap);
    // This comes before the check of IsOpen because the click that ends a level also closes it;
    // when repeated, it gets the same prize text and no second payment.
    if (clicked == heist.LastClick) return LuckyHeistOpenedCardResponse{heist.LastPrize, true};
    if (!heist.IsOpen || !Reveal(heist.Cards, request.CurrentLevelMap)) throw Refusal(403);
    heist.LastClick = clicked;
    heist.LastPrize.clear();
    // A position on the last card means that the level is done. On level 1, a large one there pays
    // 250 coins. The prize must be read before Cards and Level move on.
    if (heist.Cards.back().Position) {
        const std::int64_t prize = levels[heist.Level - 1].prizes[static_cast<int>(heist.Cards.back().Card)];
        MoveCoins(*call.player, prize);
        heist.LastPrize = std::to_string(prize);
        heist.IsOpen = false;
        heist.Cards = Shuffle(call.server);
        if (heist.Level == levelCount) ++heist.Round;
        // Levels 1 to 4 lead to the next one, and 5 % 5 + 1 leads from the last back to 1, in a
        // new round.
        heist.Level = heist.Level % levelCount + 1;
    }
    return LuckyHeistOpenedCardResponse{heist.LastPrize, true};
});

static const Answer<LuckyHeistGetLocationsRequest> locations([](Call&, const LuckyHeistGetLocationsRequest&) {
    return LuckyHeistLocationsData{LocationsWithItems<LuckyHeistLocationData>()};
});

static const ItemGame dynamites("luckyheist", "LuckyHeist", levelToUnlock,
                                [](PracticeServer& server, Player& player) -> int& {
                                    // HeistOf makes sure that the counter is this week's;
                                    // dynamites added to an old week's would vanish at the next
                                    // reset.
                                    return HeistOf(server, player).Items;
                                });

static const Command order("safes small small large",
                           "what the safes hold, one after the other, on the level that is opened next",
                           [](PracticeServer& server, Player& player, const Command::Words& words) {
                               practice::Heist& heist = HeistOf(server, player);
                               if (heist.IsOpen) throw std::runtime_error("The level is open already.");
                               std::deque<int>& kinds = server.chance.orders["safes"];
                               for (const std::string& word : words) {
                                   const auto kind = std::ranges::find(prizeNames, word);
                                   if (kind == std::end(prizeNames))
                                       throw std::runtime_error("No safe holds " + word + '.');
                                   kinds.push_back(static_cast<int>(kind - prizeNames));
                               }
                               heist.Cards = Shuffle(server);
                               // Shuffle may stop before it has taken every ordered kind: of small
                               // small small large, the large one is left over. Kept in the queue,
                               // it would turn up the next time that anybody's cards are shuffled.
                               kinds.clear();
                           });

}  // namespace game::practice
