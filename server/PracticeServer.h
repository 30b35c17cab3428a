#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/net/Server.h"
#include "engine/rx/Subscription.h"
#include "server/Chance.h"
#include "server/Hubs.h"
#include "server/Players.h"
#include "server/Troubles.h"
#include "server/rooms/Rooms.h"

namespace game::practice {

/// The other end of every request. It runs on the stage's clock and timers, so that tests share one with the client.
class PracticeServer {
public:
    struct Settings {
        /// 0 takes any free one.
        int port = 0;
        /// Where the players are kept.
        std::string dataFolder{};
        /// The build's folder, with assets and bundles.
        std::string buildFolder = ".";
        /// Other machines reach it too.
        bool isOpenToAll = false;
        /// Files; with them it speaks only encrypted.
        std::string certificate{}, key{};
        /// The page that browsers play; empty without one.
        std::string pageFolder{};
    };

    explicit PracticeServer(const Settings& settings);

    /// What the client connects to; a network in the same process runs it.
    engine::Server http;
    Players players;
    Hubs hubs{*this};
    Rooms rooms{*this};
    Troubles troubles;
    Chance chance;
    /// Of what isn't played: no match depends on it.
    Chance questChance;
    /// Features that were switched on or off since the start; the others are as answers/Switches.cpp has them.
    std::map<std::string, bool> switches;
    /// Keeps a file beside the players.
    std::string PathOf(const std::string& file) const { return _dataFolder + '/' + file; }

    struct Request {
        /// "/api/wallet", "/art/icons/coin.png", or "PlayerHub.Ping" for the call of a hub.
        std::string path;
        std::string body;
    };
    /// What clients have sent lately, oldest first.
    const std::deque<Request>& received() const { return _received; }

    /// Notes what a client has sent, and tells what goes wrong with it.
    Troubles::Trouble Meet(const std::string& path, const std::string& body);
    /// Can't be reached for so long.
    void CutOff(double seconds);

private:
    void Handle(const engine::HttpRequest& request, const engine::Server::Answer& answer);
    engine::HttpAnswer Answer(const std::string& path, const std::string& session, const std::string& body);
    std::string AnswerOnce(const std::string& path, const std::string& session, const std::string& body);

    std::string _dataFolder;
    std::deque<Request> _received;
    engine::Subscription _return;
    engine::Subscriptions _delayed;
};

}  // namespace game::practice
