/*
 * Gives out free coins in stages, with a wait after each. The player's MegaBonus holds the present
 * stage and the time from which it can be collected; economy::freeCoins says how many coins a
 * stage brings and how long the next wait is. Collecting pays, sets the new time and moves on a
 * stage, while the other functions show the state or, for trying things out, change the wait.
 */
#include "practice/MegaBonus.h"

#include "backend/records/MegaBonusCollectData.h"
#include "backend/records/MegaBonusData.h"
#include "backend/records/MegaBonusUpdate.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/GetMegaBonusStage.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Economy.h"
#include "server/answers/MegaBonus.h"
#include "server/answers/Wallet.h"

namespace game::practice {

// Ready may lie in the past, and the client then gets 0: with Ready at 100 and the time at 130 it
// is 0, not -30.
static std::int64_t SecondsLeft(const MegaBonus& bonus) { return std::max<std::int64_t>(bonus.Ready - Now(), 0); }

static const Answer<GetMegaBonusStage> stage([](Call& call, const GetMegaBonusStage&) {
    const auto& bonus = call.player->Get<MegaBonus>();
    return MegaBonusData{bonus.Stage, static_cast<float>(SecondsLeft(bonus))};
});

static const Answer<CollectMegaBonusRequest> collect([](Call& call, const CollectMegaBonusRequest&) {
    auto& bonus = call.player->Get<MegaBonus>();
    // Too early a request changes neither coins nor stage.
    if (Now() < bonus.Ready) return MegaBonusCollectData{false};
    // Stages count from 1, the table from 0. Both values belong to the stage being collected, so
    // they are read before the stage moves on.
    const auto& [coins, seconds] = economy::freeCoins[bonus.Stage - 1];
    MoveCoins(*call.player, coins);
    bonus.Ready = Now() + seconds;
    // Starts over after the last stage. With five stages, 2 becomes 2 % 5 + 1 = 3, and 5 becomes 0
    // + 1 = 1.
    bonus.Stage = bonus.Stage % static_cast<int>(std::size(economy::freeCoins)) + 1;
    return MegaBonusCollectData{true};
});

void ShowMegaBonus(PracticeServer& server, Player& player) {
    const auto& bonus = player.Get<MegaBonus>();
    server.hubs.Send(player, "PlayerHub", "UpdateMegaBonus",
                     MegaBonusUpdate{bonus.Stage, static_cast<int>(SecondsLeft(bonus))});
}

static const Command wait("bonus 30", "the next free coins take so many seconds",
                          [](PracticeServer& server, Player& player, const Command::Words& words) {
                              player.Get<MegaBonus>().Ready = Now() + std::stoi(words.at(0));
                              ShowMegaBonus(server, player);
                          });

}  // namespace game::practice
