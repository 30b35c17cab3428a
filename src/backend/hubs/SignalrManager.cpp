/*
 * Holds a line for each type of connection with its last told state, so that others ask here and
 * not at the connection. Connect replaces what a line held, Disconnect empties it, and both keep
 * the farewell so that the server still hears of the end. States arrive through OnState, which
 * passes them to the subscribers of ConnectionStatus.
 */
#include "backend/hubs/SignalrManager.h"

#include <utility>

#include "backend/requests/RequestDefaults.h"
#include "engine/net/Http.h"

namespace game {

SignalrManager::SignalrManager(std::string hostUrl) : _hostUrl(std::move(hostUrl)) {}

SignalrManager::~SignalrManager() = default;

void SignalrManager::ApiConnect() {
    Connect(SignalrConnectionType::PlayerApi, _hostUrl, {&trackingHub, &matchingHub, &playerHub, &chatHub});
}

void SignalrManager::GameplayConnect(std::function<void()> complete, const std::string& url) {
    _gameplayConnected = std::move(complete);
    Connect(SignalrConnectionType::Gameplay, url, {&gameplayHub}, 1);
}

bool SignalrManager::isSessionRefused() const {
    const auto& connection = Of(SignalrConnectionType::PlayerApi).connection;
    return connection && connection->isRefused();
}

void SignalrManager::Connect(SignalrConnectionType type, std::string url, std::vector<HubBase*> hubs,
                             double reconnectDelay) {
    Line& line = Of(type);
    // Nobody shall think that the connection is over for good.
    if (const auto before = std::exchange(line.connection, nullptr)) line.farewell = before->Close();
    while (url.ends_with('/')) url.pop_back();
    // With the slashes cut, "host//" and "host/signalr/" both end as "host/signalr".
    if (!url.ends_with("/signalr")) url += "/signalr";
    line.connection =
        std::make_shared<HubConnection>(HubConnection::Settings{url, SessionGuid(), reconnectDelay}, std::move(hubs),
                                        [this, type](ConnectionState state) { OnState(type, state); });
    // The connection starts in Init without telling it, so it is told here, once the line is
    // filled.
    OnState(type, ConnectionState::Init);
}

void SignalrManager::Disconnect(SignalrConnectionType type) {
    Line& line = Of(type);
    if (!line.connection) return;
    line.farewell = line.connection->Close();
    line.connection.reset();
}

void SignalrManager::OnState(SignalrConnectionType type, ConnectionState state) {
    // Connect empties the line before closing the old connection, which silences its Closed;
    // Disconnect empties it afterwards, so there Closed is told.
    if (!Of(type).connection) return;
    Of(type).state = state;
    ConnectionStatus.Next({state, type});
    // The callback is taken out before it runs, so a later reconnect doesn't run it again.
    if (state == ConnectionState::Connected && type == SignalrConnectionType::Gameplay)
        if (const auto complete = std::exchange(_gameplayConnected, nullptr)) complete();
}

}  // namespace game
