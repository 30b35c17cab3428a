/*
 * Turns experience into levels and tells the client about both. Actions reported by the client are
 * checked against a rule list, and their worth goes to AddXp, which the console uses too. AddXp
 * raises the level, pays the bonus, triggers unlocks and offers, and queues news in the player's
 * Experience. The client later fetches that queue, which empties it.
 */
#include "server/answers/Experience.h"

#include <algorithm>
#include <utility>

#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/ResponseSignature.h"
#include "backend/records/XPData.h"
#include "backend/records/XpInfo.h"
#include "backend/records/XpRuleTemplate.h"
#include "backend/requests/GetSegmentedXpRules.h"
#include "backend/requests/GetXPMessages.h"
#include "backend/requests/GetXPRequest.h"
#include "backend/requests/GetXpRules.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/XpActionRequest.h"
#include "practice/Experience.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Configuration.h"
#include "server/answers/Economy.h"
#include "server/answers/Flow.h"
#include "server/answers/Sales.h"
#include "server/answers/Unlocks.h"
#include "server/answers/Wallet.h"

namespace game::practice {

// What it takes to leave a level: 150 from level 1, 200 from level 2.
static int XpAfter(int level) { return 100 + 50 * level; }

static std::vector<XpRuleTemplate> MakeRules() {
    std::vector<XpRuleTemplate> rules;
    const auto add = [&](const std::string& name, int xp) {
        // Ids are positions counted from 1: Double_1_1 is "1", OfferDouble_x2 is "9" and
        // AcceptDouble_x64 is "20". A rule inserted in the middle shifts the ids after it.
        rules.push_back({std::to_string(rules.size() + 1), name, xp});
    };
    for (int die = 1; die <= 6; ++die) add("Double_" + std::to_string(die) + '_' + std::to_string(die), 2 + die);
    add("CaptureOpponentPiece", 5);
    add("NoMoves", 3);
    for (int cube = 2; cube <= 64; cube *= 2) {
        add("OfferDouble_x" + std::to_string(cube), 5 * cube);
        add("AcceptDouble_x" + std::to_string(cube), 5 * cube);
    }
    return rules;
}

static const std::vector<XpRuleTemplate>& Rules() {
    static const std::vector<XpRuleTemplate> rules = MakeRules();
    return rules;
}

void AddXp(PracticeServer& server, Player& player, int xp) {
    auto& experience = player.Get<practice::Experience>();
    experience.Xp += xp;
    experience.Total += xp;
    const int before = experience.Level;
    std::int64_t bonus = 0;
    // One gain may cross several levels. From level 1 with nothing, 500 leaves 350 at level 2,
    // then 150 at level 3, where 250 are needed. The cost is that of the level being left, the
    // bonus that of the level reached: 200 + 300 = 500 coins.
    while (experience.Xp >= XpAfter(experience.Level)) {
        experience.Xp -= XpAfter(experience.Level++);
        bonus += economy::coinsOfLevel * experience.Level;
    }
    // Set before the early return, so the client hears of experience that brings no new level.
    player.Get<EventsUpdate>().UpdXp = true;
    if (experience.Level == before) return;

    MoveCoins(player, bonus);
    UnlockAtLevelUp(server, player);
    OfferAtLevelUp(server, player);
    // The match that has brought it may not be counted yet.
    LeaveInPeace(player, 2);
    XPMessage news{"XPMessage", "LevelUp", bonus, experience.Xp, experience.Level, XpAfter(experience.Level), {}, {}};
    experience.News.push_back(news);
    // The queue already holds its own copy of the level-up, so the same record can be reused for
    // each board.
    news.Type = "LevelUnlock";
    // Players are told of the last one: a table on the road, not a side room that opens at the same level.
    std::vector<Level> boards = Boards(server);
    std::ranges::sort(boards, {}, [](const Level& board) { return std::pair(board.MinXpLevel, -board.LevelId); });
    for (const Level& board : boards)
        if (board.MinXpLevel > before && board.MinXpLevel <= experience.Level) {
            // Boards count from just above the old level up to the new one: going from 1 to 3
            // announces those of levels 2 and 3.
            news.LevelId = std::to_string(board.LevelId);
            news.IsFirstLevel = before == 1;
            experience.News.push_back(news);
        }
}

static const ConfigPart experience([](Call& call, ConfigSignature& config) {
    const auto& experience = call.player->Get<practice::Experience>();
    config.XpInfo = std::make_shared<XpInfo>(XpInfo{experience.Xp, experience.Level, XpAfter(experience.Level)});
    config.XpRulesInc = call.server.http.url() + "/xp/rules";
});

static const Answer<GetXPRequest> xp([](Call& call, const GetXPRequest&) {
    const auto& experience = call.player->Get<practice::Experience>();
    return XPData{experience.Total, 0, experience.Xp, XpAfter(experience.Level), experience.Level, false};
});

static const Answer<GetXPMessages> messages([](Call& call, const GetXPMessages&) {
    // Takes the news out as it is sent, so a second request doesn't repeat it.
    return ResponseSignature{std::exchange(call.player->Get<practice::Experience>().News, {})};
});

// The path must match the address that the configuration gives as XpRulesInc.
static const Answer<GetXpRules> rules("/xp/rules", [](Call&, const GetXpRules&) { return Rules(); });
static const Answer<GetSegmentedXpRules> ownRules([](Call&, const GetSegmentedXpRules&) { return Rules(); });

static const Answer<XpActionRequest> action([](Call& call, const XpActionRequest& request) {
    const auto rule = std::ranges::find(Rules(), request.ActionId, &XpRuleTemplate::Id);
    // The id is looked up in the same list that the client was sent. The limit on Count bounds one
    // request to 320 * 100 = 32'000 experience.
    if (rule == Rules().end() || request.Count < 1 || request.Count > 100 || request.ActionKey != ActionKey(request))
        throw Refusal(403);
    AddXp(call.server, *call.player, rule->Amount * request.Count);
});

static const Command addXp("xp 500", "experience, and the levels that come with it",
                           [](PracticeServer& server, Player& player, const Command::Words& words) {
                               AddXp(server, player, std::stoi(words.at(0)));
                           });

}  // namespace game::practice
