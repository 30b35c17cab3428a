#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/records/Json.h"
#include "engine/net/Server.h"
#include "engine/rx/Subscription.h"

namespace game::practice {

class Player;
class PracticeServer;

/// A player's connection to some of the hubs.
class HubClient {
public:
    HubClient(PracticeServer& server, Player& player, std::string hubs, std::unique_ptr<engine::WebSocket> socket)
        : server(server), player(player), hubs(std::move(hubs)), socket(std::move(socket)) {}

    PracticeServer& server;
    Player& player;
    /// Their names as the client has listed them.
    const std::string hubs;
    const std::unique_ptr<engine::WebSocket> socket;
};

/// Calls between players and the server on connections that stay open, by the classic hub protocol.
class Hubs {
public:
    explicit Hubs(PracticeServer& server);

    /// Negotiates a connection, starts and ends it.
    void Handle(const engine::HttpRequest& request, const engine::Server::Answer& answer);
    void Accept(const engine::HttpRequest& request, std::unique_ptr<engine::WebSocket> socket);

    /// Calls a method of the player's client, on every connection that has the hub.
    template <class T>
    void Send(const Player& player, const std::string& hub, const std::string& method, const T& argument) {
        SendText(player, hub, method, WriteJson(argument));
    }
    void SendText(const Player& player, const std::string& hub, const std::string& method, const std::string& argument);

private:
    void Receive(const std::shared_ptr<HubClient>& client, const std::string& text);
    void KeepAlive();

    PracticeServer& _server;
    std::vector<std::shared_ptr<HubClient>> _clients;
    engine::Subscription _keepAlive;
    engine::Subscriptions _delayed;
};

}  // namespace game::practice
