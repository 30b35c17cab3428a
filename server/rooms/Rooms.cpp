/*
 * Brings a player to a table and takes the player away from it again. Search and AwaitGuest start
 * timers; when one fires, Rival picks an opponent and Open adds a Room and tells whoever sits
 * there as a player. An entry in _searches stands for a search that still runs, so Welcome stays
 * silent while there is one and no table. Leave drops search, invitation and seat together, and
 * Search calls it before it starts anew. The commands at the end set what the next matches go by.
 */
#include "server/rooms/Rooms.h"

#include <algorithm>

#include "backend/records/EmptyObject.h"
#include "backend/records/MatchEndInfo.h"
#include "backend/records/MatchingInfo.h"
#include "engine/scene/Stage.h"
#include "practice/Invitation.h"
#include "practice/LastEnd.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Profile.h"

namespace game::practice {

void Rooms::Search(Player& player, Game game) {
    Room* room = Find(player);
    // The same level and benchmark lead back to the running match, which is merely announced
    // again. With any other game the player goes on to Leave and gives up the old seat.
    if (room && room->isUnderWay() && room->game.board.LevelId == game.board.LevelId &&
        room->game.benchmarkId == game.benchmarkId)
        return TellOfTable(*room, *room->SeatOf(player));
    Leave(player);
    // A draw of 250 makes 1.25 seconds; the wait stays below two.
    const double seconds = 1 + _server.chance.Below(1000) / 1000.;
    _searches[&player] = engine::Stage::current().After(seconds, [this, &player, game = std::move(game)] {
        // Coins are counted when the timer fires, since they may have changed during the wait.
        if (CoinsOf(_server, player.id()) < game.board.MinBet) return StopSearch(player);
        Open(game, player.id(), Rival(game.board, player.id()));
        // Were the entry left behind, Welcome would take a player without a table for one who is
        // still searching, and say nothing.
        _searches.erase(&player);
    });
}

// Ids run from 1 to folkOfTheInn. The draw is repeated until somebody has MaxBet coins, while the
// player needs just MinBet. From there the ids are tried in turn for another face: of 5 folk,
// number 5 is followed by 1 + 5 % 5 = 1. After folkOfTheInn steps the walk is back at the one
// first drawn, who can sit.
std::int64_t Rooms::Rival(const Level& board, std::int64_t player) {
    const auto canSit = [&](std::int64_t id) { return CoinsOf(_server, id) >= board.MaxBet; };
    const std::string face = DetailsOf(_server, player).AvatarUrl;
    std::int64_t rival;
    do rival = 1 + _server.chance.Below(folkOfTheInn);
    while (!canSit(rival));
    // If all who can have that face, it is the first one after all.
    for (int i = 0; i < folkOfTheInn && (!canSit(rival) || DetailsOf(_server, rival).AvatarUrl == face); ++i)
        rival = 1 + rival % folkOfTheInn;
    return rival;
}

void Rooms::AwaitGuest(Player& host, Game game) {
    const int code = host.Get<Invitation>().Code;
    constexpr double seconds = 12;
    _guests[&host] = engine::Stage::current().After(seconds, [this, &host, code, game = std::move(game)] {
        // The code is the one from the start of the wait. If it no longer leads to this host, the
        // invitation was taken, withdrawn or replaced, and this timer has nothing left to do.
        if (!hasGuests || WithInvitation(_server, code) != &host) return;
        // Before Open, so that the code is void by the time the host has a table.
        host.Get<Invitation>() = {};
        Open(game, host.id(), Rival(game.board, host.id()));
    });
}

void Rooms::StopSearch(Player& player) {
    _searches.erase(&player);
    player.Get<Invitation>() = {};
    // Whoever already has a table isn't told of a failure: the opponent was found before the stop
    // came.
    if (!Find(player)) _server.hubs.Send(player, "MatchingHub", "MatchingFailed", EmptyObject());
}

void Rooms::Open(Game game, std::int64_t host, std::int64_t guest) {
    // Each Room is held by pointer, so this reference and those from Find stay good when the
    // vector grows.
    Room& room = *_rooms.emplace_back(std::make_unique<Room>(_server, std::move(game), host, guest));
    for (const Seat& seat : room.seats) TellOfTable(room, seat);
}

void Rooms::TellOfTable(Room& room, const Seat& seat) {
    // A seat can be without a Player, and then there is nobody to send to.
    if (!seat.player) return;
    const Level& board = room.game.board;
    _server.hubs.Send(*seat.player, "MatchingHub", "MatchingFound",
                      MatchingInfo{room.id, RivalWithId(_server, room.Other(seat).id), _server.http.url(),
                                   MatchingSettings{board.MinBet, board.MaxBet, board.SecondsPerMove}});
}

Room* Rooms::Find(const Player& player) {
    const auto room = std::ranges::find_if(_rooms, [&](const auto& room) { return room->SeatOf(player); });
    return room == _rooms.end() ? nullptr : room->get();
}

// A running match goes on through Call, if the gameplay hub connects. Silence is kept for a player
// at a table, unless the gameplay hub asks after a match that has ended, and for one whose search
// still runs. The rest hear that it is over: the gameplay hub gets the end, another hub a failed
// search.
void Rooms::Welcome(const HubClient& client) {
    Player& player = client.player;
    const bool isMatch = client.hubs.find("gameplayhub") != std::string::npos;
    Room* room = Find(player);
    if (room && isMatch && room->isUnderWay()) return room->Call(*room->SeatOf(player));
    if (room ? !isMatch || !room->hasEnded() : _searches.contains(&player)) return;
    if (!room) {
        player.Get<Invitation>() = {};
        _server.players.Save();
    }
    if (isMatch)
        TellOfTheEnd(player);
    else
        _server.hubs.Send(player, "MatchingHub", "MatchingFailed", EmptyObject());
}

void Rooms::TellOfTheEnd(Player& player) {
    MatchEndInfo end;
    // Stands only if LastEnd holds nothing; otherwise the whole record is replaced.
    end.EndReason = EndGameReason::GameClosed;
    if (const auto last = player.Get<LastEnd>().Told) end = *last;
    _server.hubs.Send(player, "GameplayHub", "Ended", end);
}

void Rooms::Leave(Player& player) {
    _searches.erase(&player);
    player.Get<Invitation>() = {};
    Room* room = Find(player);
    if (!room) return;
    room->Leave(*room->SeatOf(player));
    // Asked after the seat was given up, as that may have been the last one. The Room is destroyed
    // here, so pointers from Find are void afterwards.
    if (room->isLeft()) std::erase_if(_rooms, [room](const auto& known) { return known.get() == room; });
}

static const Command position(
    "position 18:2 23:1 24:-1",
    "how the next match begins: the player's checkers count positive, all others have been borne off",
    [](PracticeServer& server, const Command::Words& words) {
        Board board;
        // Both sides begin with all checkers borne off, the enemy's counted negative, and each
        // word brings some back. In the example 18:2 and 23:1 leave TotalCheckers - 3 out for the
        // player, and 24:-1 leaves -TotalCheckers + 1 for the enemy.
        board[Board::AllyOutIndex] = Board::TotalCheckers;
        board[Board::EnemyOutIndex] = -Board::TotalCheckers;
        for (const std::string& word : words) {
            const int count = std::stoi(word.substr(word.find(':') + 1));
            // Reads the number up to the colon, where stoi stops.
            board[std::stoi(word)] = count;
            board[count > 0 ? Board::AllyOutIndex : Board::EnemyOutIndex] -= count;
        }
        // Checked before it is stored: a refused position leaves the former one in place.
        if (!IsValid(BoardState(board))) throw std::runtime_error("Nobody can have so many checkers.");
        server.rooms.nextPosition = board;
    });

static const Command turn("turn 600", "players have at least so many seconds for each turn",
                          [](PracticeServer& server, const Command::Words& words) {
                              server.rooms.shortestTurn = std::stoi(words.at(0));
                          });

}  // namespace game::practice
