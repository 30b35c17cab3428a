#pragma once

#include <array>

#include "backend/SignalrConnectionType.h"
#include "backend/hubs/ChatHub.h"
#include "backend/hubs/GameplayHub.h"
#include "backend/hubs/MatchingHub.h"
#include "backend/hubs/PlayerHub.h"
#include "backend/hubs/TrackingHub.h"

namespace game {

struct ConnectionInfo {
    ConnectionState State;
    SignalrConnectionType Type;
};

/// The server's hubs and the two ways there: one for as long as the player is signed in, and one for each match. The
/// hubs stay, whatever becomes of the connections.
class SignalrManager {
public:
    /// hostUrl: "https://play.example.com"
    explicit SignalrManager(std::string hostUrl);
    ~SignalrManager();

    /// Takes the place of the connection before.
    void ApiConnect();
    /// Likewise. Tells once when the match's server can be called.
    void GameplayConnect(std::function<void()> complete, const std::string& url);
    void ApiDisconnect() { Disconnect(SignalrConnectionType::PlayerApi); }
    void GameplayDisconnect() { Disconnect(SignalrConnectionType::Gameplay); }

    ConnectionState ApiConnectionState() const { return Of(SignalrConnectionType::PlayerApi).state; }
    ConnectionState GameplayConnectionState() const { return Of(SignalrConnectionType::Gameplay).state; }
    /// Also on its way there, or when it is broken.
    bool hasGameplayConnection() const { return Of(SignalrConnectionType::Gameplay).connection != nullptr; }
    /// Why the api connection has closed: the player has signed in elsewhere.
    bool isSessionRefused() const;
    /// Every change of either connection; Init when a new one sets out.
    engine::Subject<ConnectionInfo> ConnectionStatus;

    TrackingHub trackingHub;
    MatchingHub matchingHub;
    PlayerHub playerHub;
    ChatHub chatHub;
    GameplayHub gameplayHub;

private:
    struct Line {
        ConnectionState state = ConnectionState::Init;
        /// Null without one.
        std::shared_ptr<HubConnection> connection;
        std::unique_ptr<engine::HttpCall> farewell;
    };

    void Connect(SignalrConnectionType type, std::string url, std::vector<HubBase*> hubs, double reconnectDelay = 2);
    void Disconnect(SignalrConnectionType type);
    void OnState(SignalrConnectionType type, ConnectionState state);

    Line& Of(SignalrConnectionType type) { return _lines[static_cast<std::size_t>(type)]; }
    const Line& Of(SignalrConnectionType type) const { return _lines[static_cast<std::size_t>(type)]; }

    std::string _hostUrl;
    std::array<Line, 2> _lines;
    std::function<void()> _gameplayConnected;
};

}  // namespace game
