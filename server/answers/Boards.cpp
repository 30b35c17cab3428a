/*
 * Builds the boards from one fixed table and answers what the client asks about them. MakeLevel
 * turns a row into the record that is sent, Boards does so for the list, and BoardsOf adds podiums
 * and jackpots. The result part notes where a match was played, and the focus answer reads that
 * back to choose a board for the player. Requests, results and table are tied together by the id,
 * which does not follow the order of the rows.
 */
#include "server/answers/Boards.h"

#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/CustomSetting.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/FocusData.h"
#include "backend/requests/GetLevelInfosRequest.h"
#include "backend/requests/GetLocationFocusRequest.h"
#include "backend/requests/GetRoomRequest.h"
#include "practice/Experience.h"
#include "practice/Record.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Achievements.h"
#include "server/answers/Configuration.h"
#include "server/answers/Jackpots.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"

namespace game::practice {

namespace {

// Bits, so that a row can join several with |. The focus answer picks plain boards by rules <=
// Jacoby, so these two must keep the lowest values and a new rule needs a free bit above them.
enum Rule { Plain = 0, Jacoby = 1, Clock = 2, Special = 4, Invitation = 8, Cards = 16 };

struct Place {
    // Kept as a player's last board and sent in requests, so a row must keep its id when it moves:
    // Quickbell stands third with id 9.
    int id;
    const char* name;
    /// Whose pictures and music it has.
    const char* scene;
    const char* description;
    int minLevel;
    std::int64_t bet;
    int secondsPerMove;
    int rules = Plain;
};

/// In the order of the lobby: the next board to play stands beside the last.
constexpr Place places[] = {
    {1, "Mossford", "mossford", "The mill wheel turns, and nobody is in a hurry.", 1, 100, 45},
    {2, "Heatherdown", "heatherdown", "Bees in the heather, honey in the tea.", 2, 250, 40},
    {9, "Quickbell", "quickbell", "Five minutes for all your moves, then the bell rings.", 3, 300, 30, Clock},
    {3, "Ambergate", "ambergate", "The old town gate, where merchants play for their tolls.", 4, 500, 35},
    {4, "Saltmere", "saltmere", "Gammons count only once the cube has moved.", 6, 1'000, 35, Jacoby},
    {5, "Highfell", "highfell", "Thin air and quick decisions above the quarry.", 8, 2'500, 30},
    {6, "Rosehallow", "rosehallow", "The abbey garden. The monks play better than they pray.", 10, 5'000, 30},
    {7, "Starholm", "starholm", "Played by starlight, with the cube near at hand.", 13, 10'000, 25, Jacoby},
    {8, "Kingsfall", "kingsfall", "The high table. Bring a full purse and a cool head.", 16, 25'000, 25},
    {10, "Lanternhollow", "lanternhollow", "Two more checkers far from home: a longer road tonight.", 5, 750, 40,
     Special},
    {11, "The Snug", "ambergate", "The corner table by the fire, kept for friends.", 1, 100, 45, Invitation},
    {12, "The Card Room", "cardroom", "Blackjack by the fire. The dealer stands on seventeen.", 2, 200, 30, Cards},
};

}  // namespace

/// A stake grows with the cube, but never beyond this many times the bet.
constexpr int highestCube = 16;
/// The first bet at a table of cards is halfway to its highest.
constexpr int highestHand = 4;

static Level MakeLevel(const Place& place, const std::string& url) {
    const std::string scene = place.scene, picture = url + "/art/places/" + scene;
    Level level;
    level.Type = place.rules & Cards ? LocationTypeEnum::BlackJack : LocationTypeEnum::Backgammon;
    level.LevelId = place.id;
    level.LevelName = place.name;
    level.Description = place.description;
    level.MinXpLevel = place.minLevel;
    level.DecksAmount = place.rules & Cards ? 6 : 0;
    level.BoardAssetUrl = url + "/bundles/Android/locations/" + scene;
    level.Icon = picture + "-card.png";
    level.SharePic = picture + "-icon.png";
    // Cards are played to the lobby's music.
    level.SoundTrack = url + "/sounds/music_" + (place.rules & Cards ? "lobby" : scene) + ".ogg";
    level.SecondsPerMove = place.secondsPerMove;
    level.MinBet = place.bet;
    // Mossford goes from 100 to 1,600, sixteen times its bet; the card room from 200 to 800, four
    // times.
    level.MaxBet = place.bet * (place.rules & Cards ? highestHand : highestCube);
    level.JacobyRule = place.rules & Jacoby;
    level.Invite = place.rules & Invitation;
    // The 300 seconds are the five minutes of the description. The row's seconds per move are sent
    // beside them.
    if (place.rules & Clock) {
        level.AgainstTheClock = true;
        level.SecondsPerMatch = 300;
        level.Badge = url + "/art/badges/clock.png";
    }
    // There is one badge to a level: a row with both Clock and Special would end up with the star,
    // which is set last.
    if (place.rules & Special) {
        level.IsSpecial = true;
        level.Badge = url + "/art/badges/star.png";
        level.ExtraVaultPercentage = 5;
        // The sign tells the sides apart, and each has fifteen checkers. The list mirrors itself
        // with the sign turned, first entry against last, 2 against -2, so both sides start alike.
        // A change has to keep both the sum and the mirror.
        const std::vector<int> points{2, 2, 0, 0, 0, -4, 0, -3, 0, 0, 0, 4, -4, 0, 0, 0, 3, 0, 4, 0, 0, 0, -2, -2};
        level.CustomSettingsData = std::make_shared<CustomSetting>(CustomSetting{{}, {}, points});
    }
    return level;
}

std::vector<Level> Boards(const PracticeServer& server) {
    std::vector<Level> boards;
    // The card room drops out while its switch is off. Boards above the player's level stay in the
    // list.
    for (const Place& place : places)
        if (!(place.rules & Cards) || IsOn(server, "cardroom")) boards.push_back(MakeLevel(place, server.http.url()));
    return boards;
}

// Looks in the table alone and doesn't ask the switches. Podium and jackpot are not filled in
// here; BoardsOf does that.
Level BoardWithId(const PracticeServer& server, int id) {
    const auto place = std::ranges::find(places, id, &Place::id);
    if (place == std::end(places)) throw Refusal(404);
    return MakeLevel(*place, server.http.url());
}

// Podiums differ from player to player, so the list is made anew for each call and not kept.
static std::vector<Level> BoardsOf(Call& call) {
    std::vector<Level> boards = Boards(call.server);
    if (IsOn(call.server, "achievements"))
        for (Level& board : boards) board.PodiumIndication = PodiumOf(*call.player, board.LevelId);
    if (IsOn(call.server, "locationjackpot"))
        for (Level& board : boards) board.Jackpot = JackpotOf(call.server, board.LevelId);
    return boards;
}

static const ConfigPart boards([](Call& call, ConfigSignature& config) { config.Levels = BoardsOf(call); });

static const Answer<GetLevelInfosRequest> levels([](Call& call, const GetLevelInfosRequest&) {
    // Whoever hears that the boards have changed asks for them here.
    call.player->Get<EventsUpdate>().UpdL = false;
    return levelinfos::Response{BoardsOf(call)};
});

// A matter of level alone; the focus answer checks the purse itself.
static bool IsOpen(Player& player, const Place& place) {
    return place.minLevel <= player.Get<practice::Experience>().Level;
}

/// Whoever can't pay there is offered coins by the game.
static const Answer<GetRoomRequest> room([](Call& call, const GetRoomRequest& request) {
    // An unknown id is answered with a no and not refused, unlike in BoardWithId.
    const auto place = std::ranges::find(places, request.LocationId, &Place::id);
    return room::Response{place != std::end(places) && IsOpen(*call.player, *place)};
});

static const ResultPart lastBoard("", [](PracticeServer&, Player& player, const MatchResult& result) {
    // Matches with a benchmarkId, boards missing from the table and the invitation board leave the
    // old value, so the lobby doesn't lead back to a table kept for friends.
    const auto place = std::ranges::find(places, result.boardId, &Place::id);
    if (!result.benchmarkId && place != std::end(places) && !(place->rules & Invitation))
        player.Get<practice::Record>().LastBoard = result.boardId;
});

/// Where the player has played last, or else the dearest board that leaves most of the purse alone.
static const Answer<GetLocationFocusRequest> focus([](Call& call, const GetLocationFocusRequest&) {
    // A suggested board may cost a tenth of the purse at most. With 6,000 coins at level 10 and no
    // last board to return to, that is Ambergate: ten times 500 fits, ten times Saltmere's 1,000
    // does not.
    constexpr int matchesInPurse = 10;
    // The fallback, given even to a purse that can't pay its bet.
    const Place* best = &places[0];
    const std::int64_t coins = call.player->Get<practice::Wallet>().Coins;
    for (const Place& place : places) {
        // Stands before the look at LastBoard, so a last board that has become too dear is passed
        // over.
        if (!IsOpen(*call.player, place) || place.bet > coins) continue;
        if (place.id == call.player->Get<practice::Record>().LastBoard) return FocusData{std::to_string(place.id)};
        // Clock, special, invitation and card boards have values above Jacoby and are not
        // suggested here, though Quickbell can still come back as the last board.
        if (place.rules <= Jacoby && place.bet > best->bet && place.bet * matchesInPurse <= coins) best = &place;
    }
    return FocusData{std::to_string(best->id)};
});

}  // namespace game::practice
