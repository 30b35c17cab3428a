/*
 * Tells who somebody is, be it a player or one of the inn's folk. Ids from 1 to folkOfTheInn
 * belong to the fixed table below, others are looked up among the server's players, and an id
 * found in neither is refused with 404. DetailsOf gathers name, pictures, level and record; the
 * opponent's data and the player's own configuration are copied from it, so both show the same
 * numbers. New players get their first name here, and the configuration also shows the welcome
 * gift.
 */
#include "server/answers/Profile.h"

#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/RiskData.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserStats.h"
#include "backend/records/UserTemplate.h"
#include "backend/records/Wb.h"
#include "backend/requests/GetOpponentRequest.h"
#include "backend/requests/GetUserDetailsRequest.h"
#include "backend/requests/GetUserStatsRequest.h"
#include "practice/Experience.h"
#include "practice/Profile.h"
#include "practice/Record.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Items.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "util/DateTime.h"
#include "util/Format.h"

namespace game::practice {

namespace {

struct Folk {
    const char* name;
    // Names the picture's file and, in Introduce, the animal in a new player's name.
    const char* portrait;
    const char* country;
    int level;
    int wins;
    // Wins and losses together must not be 0, since the statistics below divide by their sum.
    int losses;
};

}  // namespace

/// In the order of their ids.
constexpr Folk folk[] = {
    {"Old Brock", "badger", "gb", 12, 812, 790}, {"Bramble", "hedgehog", "ie", 4, 61, 74},
    {"Fern", "hare", "de", 6, 120, 131},         {"Tansy", "squirrel", "fr", 5, 97, 88},
    {"Odo", "owl", "gr", 18, 1204, 903},         {"Marlow", "fox", "it", 14, 640, 512},
    {"Sedge", "duck", "nl", 3, 33, 51},          {"Rook", "raven", "pl", 16, 930, 701},
    {"Barley", "mouse", "dk", 2, 12, 27},        {"Bruin", "bear", "fi", 9, 301, 288},
    {"Willow", "beaver", "ca", 7, 150, 149},     {"Thorn", "boar", "es", 11, 402, 377},
    {"Mab", "cat", "tr", 13, 555, 489},          {"Puddle", "frog", "br", 4, 58, 80},
    {"Gruff", "ram", "ch", 8, 222, 230},         {"Hart", "stag", "no", 15, 701, 560},
};
// An id is the place in the table plus one, and the range checks use folkOfTheInn. Whoever adds a
// row must raise that number too, or an id could point past the end.
static_assert(std::size(folk) == folkOfTheInn);

constexpr char unknownCountry[] = "gb";

/// "June 2021"
static std::string MonthText(std::int64_t milliseconds) {
    constexpr const char* months[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    const DateTime date{milliseconds};
    // For June, "MM" gives "06", which is read as 6 and leads to place 5 in the table; the year
    // follows with its space.
    return months[std::stoi(ToText(date, "MM")) - 1] + ToText(date, " yyyy");
}

// Makes a name from a mood and an animal by the player's number, counted from 0. Number 9 gives
// mood 9 % 8 = 1 and animal 9 % 16 = 9, so "Quiet Bear". The pairs repeat after 16 players, so
// names aren't unique. The whole profile is replaced, a name chosen before included.
void Introduce(Player& player) {
    constexpr const char* moods[] = {"Merry", "Quiet", "Brisk", "Lucky", "Sly", "Sunny", "Bold", "Gentle"};
    const std::size_t number = player.id() - Players::firstId;
    std::string portrait = folk[number % std::size(folk)].portrait, animal = portrait;
    // Changes the copy; the portrait keeps its small letter because it is part of a file name.
    animal[0] = static_cast<char>(std::toupper(animal[0]));
    player.Get<practice::Profile>() = {std::string(moods[number % std::size(moods)]) + ' ' + animal,
                                       std::move(portrait), unknownCountry, UtcNow().milliseconds};
}

// Fills in what doesn't depend on play. Portrait and country are used as file names in the
// addresses of the pictures.
static UserDetails MakeDetails(const PracticeServer& server, std::int64_t id, const std::string& name,
                               const std::string& portrait, const std::string& country) {
    UserDetails details;
    details.Id = id;
    details.Name = name;
    details.AvatarUrl = server.http.url() + "/art/portraits/" + portrait + ".png";
    details.Country = country;
    details.CountryFlag = server.http.url() + "/art/flags/" + country + ".png";
    details.Status = "ok";
    return details;
}

// Works out the numbers that depend on play. For Old Brock the rank is 1000 + 10 * 12 + 812 - 790
// = 1142 and the percentage 81200 / 1602, cut to 50. Without games the divisor becomes 1, and the
// percentage 0.
static void Add(UserDetails& details, int level, std::int64_t coins, int wins, int losses) {
    details.Xp_level = level;
    details.Tokens = Format(":{0}:", coins);
    details.RankInGame = 1000 + 10 * level + wins - losses;
    details.Stats = Format("{0},{1}", wins, losses);
    details.Win_percent = std::to_string(wins * 100 / std::max(wins + losses, 1));
}

std::int64_t CoinsOf(PracticeServer& server, std::int64_t id) {
    // The inn's folk have no wallet; their coins grow with the square of the level: 16'000 at
    // level 2, 576'000 at level 12.
    if (id >= 1 && id <= folkOfTheInn) return 4'000 * folk[id - 1].level * folk[id - 1].level;
    Player* player = server.players.Find(id);
    if (!player) throw Refusal(404);
    return player->Get<practice::Wallet>().Coins;
}

UserDetails DetailsOf(PracticeServer& server, std::int64_t id) {
    if (id >= 1 && id <= folkOfTheInn) {
        const Folk& one = folk[id - 1];
        UserDetails details = MakeDetails(server, id, one.name, one.portrait, one.country);
        details.PlayingSince = "October 2019";
        Add(details, one.level, CoinsOf(server, id), one.wins, one.losses);
        return details;
    }
    Player* player = server.players.Find(id);
    if (!player) throw Refusal(404);
    const auto& profile = player->Get<practice::Profile>();
    const auto& record = player->Get<practice::Record>();
    UserDetails details = MakeDetails(server, id, profile.Name, profile.Portrait, profile.Country);
    details.PlayingSince = MonthText(profile.Since);
    // New means without a finished game in the record, whether won or lost. The welcome gift below
    // depends on it.
    details.Is_new = !record.Wins && !record.Losses;
    Add(details, player->Get<practice::Experience>().Level, CoinsOf(server, id), record.Wins, record.Losses);
    return details;
}

PlayerData RivalWithId(PracticeServer& server, std::int64_t id) {
    const UserDetails details = DetailsOf(server, id);
    PlayerData rival;
    rival.Id = id;
    rival.Template.Name = details.Name;
    rival.Template.AvatarUrl = details.AvatarUrl;
    rival.Template.Level = details.Xp_level;
    rival.Template.Country = details.Country;
    rival.Template.CountryFlag = details.CountryFlag;
    rival.Template.PlaySince = details.PlayingSince;
    rival.Template.WinLosses = details.Stats;
    rival.Template.Tokens = details.Tokens;
    return rival;
}

static const Answer<GetOpponentRequest> opponent([](Call& call, const GetOpponentRequest&) {
    // The request isn't looked at: the opponent is the first in the table, Old Brock.
    return RivalWithId(call.server, 1);
});

static const Command rename("name Old Brock", "how the player is called",
                            [](PracticeServer&, Player& player, const Command::Words& words) {
                                player.Get<practice::Profile>().Name = Command::Join(words);
                            });

static RiskData UsualBets(Player& player) {
    const auto& record = player.Get<practice::Record>();
    // The middle value is the average bet: 900 over 4 games gives 225. Before the first game the
    // divisor is 1 instead of 0.
    return {0, record.AllBets / std::max(record.Wins + record.Losses, 1), record.LastBet};
}

static const ConfigPart profile([](Call& call, ConfigSignature& config) {
    const UserDetails details = DetailsOf(call.server, call.player->id());
    auto& shown = *(config.UserInfo->Template = std::make_shared<UserTemplate>());
    shown.Name = details.Name;
    shown.AvatarUrl = details.AvatarUrl;
    shown.Tokens = details.Tokens;
    shown.GameRating = details.RankInGame;
    shown.PlayingSince = details.PlayingSince;
    shown.Stats = details.Stats;
    // The details carry the percentage as text, the template as a number.
    shown.WinPercent = std::stoi(details.Win_percent);
    shown.XpLevel = details.Xp_level;
    shown.IsNew = details.Is_new;
    shown.Country = details.Country;
    shown.CountryFlag = details.CountryFlag;

    // What a new player has in the wallet is shown as a gift.
    auto& wallet = call.player->Get<practice::Wallet>();
    // Shown again with each configuration until the player has staked something, has a game in the
    // record, or the switch is off.
    if (!wallet.HasStaked && details.Is_new && IsOn(call.server, "welcome")) {
        config.UserInfo->Wb = std::make_shared<Wb>(Wb{wallet.Coins, 0, "Welcome to Pipvale", "Play"});
        // The gift is what the wallet holds already, so no coins are added here. The same sum is
        // noted as promised while the tutorial is on; otherwise an earlier promise is set back to
        // 0.
        wallet.Promised = IsOn(call.server, "backgammontutorial") ? wallet.Coins : 0;
    }

    config.RiskData = std::make_shared<RiskData>(UsualBets(*call.player));
});

// The configuration carries these values too, but a match changes them, so they are sent again
// after it.
static const ResultPart usualBets("", [](PracticeServer& server, Player& player, const MatchResult&) {
    server.hubs.Send(player, "PlayerHub", "UpdateRiskData", UsualBets(player));
});

static const Answer<GetUserDetailsRequest> details([](Call& call, const GetUserDetailsRequest& request) {
    return DetailsOf(call.server, request.UserId);
});

static UserStats StatsOf(Player& player) {
    const auto& record = player.Get<practice::Record>();
    const int games = record.Wins + record.Losses;
    UserStats stats;
    stats.Level = player.Get<practice::Experience>().Level;
    stats.GamesPlayed = games;
    stats.LastGames = record.LastGames;
    // Whole percent, rounded down: 2 wins in 3 games give 66.
    stats.WinRatio = record.Wins * 100 / std::max(games, 1);
    stats.HighestWinStreak = record.BestStreak;
    stats.BiggestWin = record.BiggestWin;
    stats.FavouriteItems = FavouriteItems(player);
    stats.LastAchievedItems = LastWonItems(player);
    return stats;
}

// The table has no streaks, prizes or items, so they are derived from level, wins and losses and
// stay the same at every request. The remainders keep item numbers within fixed ranges: Old
// Brock's favourites are 1 + 12 % 5 = 3, 11 + 12 % 4 = 11 and 21 + 812 % 4 = 21.
static UserStats StatsOf(const Folk& one) {
    UserStats stats;
    stats.Level = one.level;
    stats.GamesPlayed = one.wins + one.losses;
    stats.WinRatio = one.wins * 100 / (one.wins + one.losses);
    stats.HighestWinStreak = one.level;
    stats.BiggestWin = 1'000 * one.level;
    stats.FavouriteItems = {1 + one.level % 5, 11 + one.level % 4, 21 + one.wins % 4};
    stats.LastAchievedItems = {31 + one.losses % 4, 1 + one.wins % 5};
    return stats;
}

static const Answer<GetUserStatsRequest> statistics([](Call& call, const GetUserStatsRequest& request) {
    // The range is tested before the table is read, so an id of 0 or below never becomes an index;
    // it is looked up among the players instead.
    if (request.UserId >= 1 && request.UserId <= folkOfTheInn) return StatsOf(folk[request.UserId - 1]);
    Player* player = call.server.players.Find(request.UserId);
    if (!player) throw Refusal(404);
    return StatsOf(*player);
});

}  // namespace game::practice
