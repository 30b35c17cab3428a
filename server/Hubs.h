#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "backend/records/Json.h"
#include "engine/net/Server.h"
#include "engine/rx/Subscription.h"

namespace game::practice {

class Player;
class PracticeServer;

/// A player's connection to some of the hubs. When it is cut it waits for the player to come back, and then tells what
/// was missed.
class HubClient {
public:
    HubClient(PracticeServer& server, Player& player, std::string session, std::string token, std::string hubs)
        : server(server), player(player), session(std::move(session)), token(std::move(token)), hubs(std::move(hubs)) {}

    /// The call reaches the client now or when it is back, also from a time when the player was at another device.
    void Call(std::string call);
    /// Lost while it is cut.
    void Answer(const std::string& text) {
        if (socket) Send(text);
    }
    /// Its latest calls come once more, the way they came.
    void Repeat(std::size_t count);
    /// Of the client's call of that number; empty unless that has come before.
    std::string& ResultOf(const std::string& number);
    /// Without a message that the client has heard last, it is a new one.
    void Greet(const std::string& lastMessage);

    PracticeServer& server;
    Player& player;
    const std::string session, token;
    /// Their names as the client has listed them.
    const std::string hubs;
    /// Null while it is cut.
    std::unique_ptr<engine::WebSocket> socket;
    /// The server's address as the client knows it.
    std::string serverUrl;
    /// Messages on their way there.
    engine::Subscriptions late;
    /// It has taken its leave, and isn't waited for.
    bool hasLeft = false;
    engine::Subscription end;

private:
    std::string MessageId() const { return "s-" + std::to_string(_callCount); }
    void Send(std::string text);

    /// The latest calls, as many as a player may miss.
    std::deque<std::string> _calls;
    std::size_t _callCount = 0;
    /// When the last message arrives: none overtakes another.
    double _arrival = 0;
    std::deque<std::pair<std::string, std::string>> _results;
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
        SendText(&player, hub, method, WriteJson(argument));
    }
    /// To everybody without a player.
    void SendText(const Player* player, const std::string& hub, const std::string& method, const std::string& argument);
    /// Connected, or expected back.
    bool IsHere(const Player& player) const;
    /// As if the player had been without a network for a moment.
    void Cut(const Player& player);
    /// Tells everybody their latest calls once more.
    void Repeat(std::size_t count);

private:
    void Receive(const std::shared_ptr<HubClient>& client, const std::string& text);
    /// The one that goes on with this request; null if it is new.
    std::shared_ptr<HubClient> Find(const engine::HttpRequest& request);
    void Leave(HubClient* client);
    void Forget(const HubClient* client);
    void KeepAlive();

    PracticeServer& _server;
    std::vector<std::shared_ptr<HubClient>> _clients;
    engine::Subscription _keepAlive;
    engine::Subscriptions _delayed;
};

}  // namespace game::practice
