#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/rx/Subscription.h"
#include "server/answers/Friends.h"
#include "server/rooms/Room.h"

namespace game::practice {

class HubClient;

class Player;
class PracticeServer;

/// Brings players together.
class Rooms {
public:
    explicit Rooms(PracticeServer& server) : _server(server) {}

    /// One of the folk joins the player in a moment. Whoever is still in a match on that board goes on with it.
    void Search(Player& player, Game game);
    /// The same for whoever has invited a friend, if none has come until then.
    void AwaitGuest(Player& host, Game game);
    /// Or an invitation, unless somebody has been found.
    void StopSearch(Player& player);
    /// Both learn of each other.
    void Open(Game game, std::int64_t host, std::int64_t guest);

    /// Where the player sits; null: nowhere.
    Room* Find(const Player& player);
    /// Whoever comes back hears where the match stands. After the server was started anew nobody waits in vain, for an
    /// opponent or at a table that is gone.
    void Welcome(const HubClient& client);
    void TellOfTheEnd(Player& player);
    /// For good, and whoever the player has invited finds nobody.
    void Leave(Player& player);

    /// How the next match begins, as its player sees it; otherwise as its board says.
    std::optional<Board> nextPosition;
    /// Seconds for each turn, where the board gives less.
    int shortestTurn = 0;
    /// Those of the folk who have a board ready for a friend, by the codes that open it.
    std::map<int, std::int64_t> hostsOfTheInn{{codeOfInnkeeper, innkeeper}};
    bool hasGuests = true;

private:
    void TellOfTable(Room& room, const Seat& seat);
    /// One of the folk who can lose so much, with another face than the player.
    std::int64_t Rival(const Level& board, std::int64_t player);

    PracticeServer& _server;
    std::map<const Player*, engine::Subscription> _searches, _guests;
    /// The latest last.
    std::vector<std::unique_ptr<Room>> _rooms;
};

}  // namespace game::practice
