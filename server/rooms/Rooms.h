#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/rx/Subscription.h"
#include "server/rooms/Room.h"

namespace game::practice {

class HubClient;

class Player;
class PracticeServer;

/// Brings players together.
class Rooms {
public:
    explicit Rooms(PracticeServer& server) : _server(server) {}

    /// One of the folk joins the player in a moment.
    void Search(Player& player, Game game);
    /// Or an invitation, unless somebody has been found.
    void StopSearch(Player& player);
    /// Both learn of each other.
    void Open(Game game, std::int64_t host, std::int64_t guest);

    /// Where the player sits; null: nowhere.
    Room* Find(const Player& player);
    /// Whoever comes back after the server was started anew waits in vain, for an opponent or at a table that is gone.
    void Welcome(const HubClient& client);
    void TellOfTheEnd(Player& player);
    /// For good, and whoever the player has invited finds nobody.
    void Leave(Player& player);

    /// How the next match begins, as its player sees it; otherwise as its board says.
    std::optional<Board> nextPosition;

private:
    PracticeServer& _server;
    std::map<const Player*, engine::Subscription> _searches;
    /// The latest last.
    std::vector<std::unique_ptr<Room>> _rooms;
};

}  // namespace game::practice
