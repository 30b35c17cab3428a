#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "backend/ConnectionState.h"
#include "engine/rx/Subscription.h"

namespace boost::json {
class object;
class value;
}  // namespace boost::json

namespace engine {
class HttpCall;
class WebSocket;
}  // namespace engine

namespace game {

class HubBase;

/// A call of a hub's method, and who hears what becomes of it.
struct HubCall {
    std::string method;
    /// As JSON; empty for none.
    std::string argument{};
    std::function<void(const boost::json::value&)> onResult{}, onProgress{};
    /// The server refuses the call. A call that is lost with its connection tells nothing.
    std::function<void(const std::string& error)> onFailed{};
    /// Of a call that is made again on the same connection, so that the server does nothing twice.
    std::uint64_t number = 0;
};

/// A connection to some of the server's hubs, by the classic hub protocol. Once lost it comes back by itself, and then
/// the server tells what was missed. After a while it says that it is closed, and begins anew when the server is back.
class HubConnection : public std::enable_shared_from_this<HubConnection> {
public:
    struct Settings {
        /// "https://play.example.com/signalr"
        std::string url;
        /// The key of the player's login.
        std::string session;
        /// Seconds between two attempts to connect.
        double reconnectDelay = 2;
    };
    using StateChanged = std::function<void(ConnectionState)>;

    HubConnection(Settings settings, std::vector<HubBase*> hubs, StateChanged stateChanged);
    ~HubConnection();

    /// The server doesn't know the session any more.
    bool isRefused() const { return _isRefused; }
    /// The number of the call; 0 unless it is connected.
    std::uint64_t Send(const std::string& hub, HubCall call);
    /// Ends it, also for the server: that is told as long as the result lives.
    std::unique_ptr<engine::HttpCall> Close();

private:
    std::string Address(const std::string& action) const;
    void Ask(const std::string& action, void (HubConnection::*answered)(const boost::json::object&));
    void Connect();
    void OnNegotiated(const boost::json::object& answer);
    void OpenSocket(const std::string& action);
    void OnStarted(const boost::json::object& answer);
    void OnConnected();
    /// Tries again.
    void Lose(const std::string& reason);
    void GiveUp();
    /// The next connection is a new one to the server.
    void Forget();
    void End();
    void ChangeState(ConnectionState state);

    void Receive(const std::string& text);
    bool IsNews(const std::string& cursor);
    void ReceiveCall(const boost::json::object& call);
    void ReceiveAnswer(const boost::json::object& answer);
    void WatchForSilence();

    Settings _settings;
    std::vector<HubBase*> _hubs;
    StateChanged _stateChanged;
    ConnectionState _state = ConnectionState::Init;
    bool _isRefused = false;

    std::unique_ptr<engine::HttpCall> _request;
    std::unique_ptr<engine::WebSocket> _socket;
    /// What happens next unless something else happens before.
    engine::Subscription _next;
    engine::Subscription _giveUp;

    /// What the server knows the connection by, how far it was heard, and the groups it belongs to.
    std::string _token, _cursor, _groups;
    /// The cursors of the latest messages.
    std::deque<std::string> _heard;
    double _secondsOfSilence = 0, _secondsToReturn = 30;

    std::uint64_t _lastCall = 0;
    std::map<std::uint64_t, HubCall> _calls;
};

}  // namespace game
