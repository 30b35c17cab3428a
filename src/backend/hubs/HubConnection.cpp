/*
 * Keeps one connection up by a chain of steps, each started by the callback of the one before:
 * negotiate, open the socket, wait for the greeting, ask for the start, then Connected. A
 * reconnect negotiates too, but skips the start. A failed step ends in Lose, which drops the
 * socket and the open calls and plans the next Connect, while a refusal or Close stops everything
 * through End. The token, cursor and groups decide whether the next attempt resumes or begins
 * anew. The steps share the timer _next, so a new wait takes the place of the last.
 */
#include "backend/hubs/HubConnection.h"

#include <algorithm>
#include <boost/json.hpp>

#include "backend/hubs/HubBase.h"
#include "ecs/Json.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "engine/scene/Stage.h"
#include "util/JsonValue.h"
#include "util/Logger.h"

namespace game {

namespace json = boost::json;

static const Logger logger(typeid(HubConnection));

// Serves both as the timeout of the questions made by Ask and as the wait for a new socket's first
// sign of life.
static constexpr double SecondsToAnswer = 5;

static engine::Subscription After(double seconds, std::function<void()> action) {
    return engine::Stage::current().After(seconds, std::move(action));
}

HubConnection::HubConnection(Settings settings, std::vector<HubBase*> hubs, StateChanged stateChanged)
    : _settings(std::move(settings)), _hubs(std::move(hubs)), _stateChanged(std::move(stateChanged)) {
    for (HubBase* hub : _hubs) hub->_connection = this;
    Connect();
}

HubConnection::~HubConnection() {
    // A hub may belong to a newer connection by now, since the pointer held in Receive can delay
    // this destructor; such a link has to stay.
    for (HubBase* hub : _hubs)
        if (hub->_connection == this) hub->_connection = nullptr;
}

std::string HubConnection::Address(const std::string& action) const {
    json::array hubs;
    for (const HubBase* hub : _hubs) hubs.push_back(json::object{{"name", hub->name()}});
    engine::HttpFields query{{"transport", "webSockets"},
                             {"clientProtocol", "1.5"},
                             {"guid", _settings.session},
                             {"connectionData", json::serialize(hubs)}};
    if (!_token.empty()) query.emplace_back("connectionToken", _token);
    if (!_cursor.empty()) query.emplace_back("messageId", _cursor);
    if (!_groups.empty()) query.emplace_back("groupsToken", _groups);
    return _settings.url + '/' + action + '?' + engine::FormText(query);
}

void HubConnection::Ask(const std::string& action, void (HubConnection::*answered)(const json::object&)) {
    const auto read = [this, action, answered](const engine::HttpAnswer& answer) {
        if (answer.status == 401 || answer.status == 403) {
            logger.Error("{0} doesn't let this player in.", _settings.url);
            // Must be set before End, whose change to Closed makes listeners ask isRefused().
            _isRefused = true;
            return End();
        }
        json::error_code error;
        const json::value value = json::parse(answer.body, error);
        if (!answer.isSuccess() || !value.is_object()) return Lose("no answer to " + action + ". " + answer.error);
        (this->*answered)(value.get_object());
    };
    _request = std::make_unique<engine::HttpCall>(
        engine::HttpRequest{.url = Address(action), .timeout = SecondsToAnswer}, read);
}

/// Negotiates before a reconnect, too: a browser that meets nobody behind a socket waits ever longer with the next.
void HubConnection::Connect() { Ask("negotiate", &HubConnection::OnNegotiated); }

template <class T>
static T ReadMember(const json::object& object, const char* key) {
    const json::value* member = object.if_contains(key);
    return ConvertToType<T>(member ? *member : json::value());
}

void HubConnection::OnNegotiated(const json::object& answer) {
    // With a token at hand the fresh one in the answer is ignored: cursor and groups belong to the
    // old connection, which is to be resumed.
    if (!_token.empty()) return OpenSocket("reconnect");
    // Back to Init first, so that a failure from here on makes Lose forget a half-read answer.
    ChangeState(ConnectionState::Init);
    try {
        _token = ReadMember<std::string>(answer, "ConnectionToken");
        _secondsOfSilence = ReadMember<double>(answer, "KeepAliveTimeout");
        if (answer.contains("DisconnectTimeout")) _secondsToReturn = ReadMember<double>(answer, "DisconnectTimeout");
    } catch (const std::exception& failure) {
        return Lose(failure.what());
    }
    if (_token.empty()) return Lose("no token");
    OpenSocket("connect");
}

void HubConnection::OpenSocket(const std::string& action) {
    // Receive takes a request that is still there for an unanswered start, so the finished
    // negotiation has to go.
    _request.reset();
    _socket = std::make_unique<engine::WebSocket>("ws" + Address(action).substr(4));
    _socket->onText = [this](const std::string& text) { Receive(text); };
    _socket->onClosed = [this](const std::string& reason) { Lose(reason); };
    _next = After(SecondsToAnswer, [this] { Lose("no greeting"); });
    if (action == "connect") return;
    _socket->onOpened = [this] {
        // A server that doesn't know the connection any more hangs up; one that does may have nothing to say.
        _socket->onClosed = [this](const std::string& reason) {
            Forget();
            Lose(reason);
        };
        // A second without a hang-up counts as acceptance. A message that comes earlier reaches
        // OnConnected through Receive, which replaces this timer.
        _next = After(1, [this] { OnConnected(); });
    };
}

void HubConnection::OnStarted(const json::object&) { OnConnected(); }

void HubConnection::OnConnected() {
    // Takes the place of the reconnect's handler, which would forget the token at the next loss
    // and with it the chance to resume.
    _socket->onClosed = [this](const std::string& reason) { Lose(reason); };
    _giveUp.End();
    WatchForSilence();
    ChangeState(ConnectionState::Connected);
}

void HubConnection::WatchForSilence() {
    // Each message starts the wait anew. Without a keep-alive time the timer still has to end, or
    // the pending "no greeting" would cut a working connection.
    if (_secondsOfSilence > 0)
        _next = After(_secondsOfSilence, [this] { Lose("silence"); });
    else
        _next.End();
}

void HubConnection::Lose(const std::string& reason) {
    logger.Debug("Connection to {0} lost: {1}", _settings.url, reason);
    // Before the first Connected and after Closed there is nothing to resume. In Disconnected the
    // token stays, so the next attempt can pick up what was missed.
    if (_state == ConnectionState::Init || _state == ConnectionState::Closed) Forget();
    _request.reset();
    _socket.reset();
    _calls.clear();
    _next = After(_settings.reconnectDelay, [this] { Connect(); });
    // Started once for the whole outage: with the defaults, attempts that fail and are repeated
    // after 2 seconds don't push back the end at 30.
    if (!_giveUp && _state != ConnectionState::Closed) _giveUp = After(_secondsToReturn, [this] { GiveUp(); });
    if (_state == ConnectionState::Connected) ChangeState(ConnectionState::Disconnected);
}

/// The server has forgotten a connection that was cut for so long. It counts as closed, but is still tried again.
void HubConnection::GiveUp() {
    // The token stays for an attempt that is under way; the next Lose finds the state Closed and
    // drops it.
    _giveUp.Forget();
    ChangeState(ConnectionState::Closed);
}

void HubConnection::Forget() {
    _token.clear();
    _cursor.clear();
    _groups.clear();
    _heard.clear();
}

void HubConnection::End() {
    _next.End();
    _giveUp.End();
    _request.reset();
    _socket.reset();
    _calls.clear();
    ChangeState(ConnectionState::Closed);
}

std::unique_ptr<engine::HttpCall> HubConnection::Close() {
    std::unique_ptr<engine::HttpCall> farewell;
    // Has to come before End, which sets the state to Closed. Without a token, or when closed
    // already, there is nothing to tell and the result is null.
    if (!_token.empty() && _state != ConnectionState::Closed)
        farewell = std::make_unique<engine::HttpCall>(engine::HttpRequest{Address("abort"), "POST"},
                                                      engine::HttpCall::Answered());
    End();
    return farewell;
}

void HubConnection::ChangeState(ConnectionState state) {
    // The state is stored before the listener runs, so a Send from within it already finds
    // Connected. A repeated state tells nothing.
    if (state != _state) _stateChanged(_state = state);
}

std::uint64_t HubConnection::Send(const std::string& hub, HubCall call) {
    if (_state != ConnectionState::Connected) return 0;
    // Counting starts at 1, as 0 means no number, and goes on across reconnects, so a late answer
    // doesn't meet a new call under an old number.
    const std::uint64_t number = call.number ? call.number : ++_lastCall;
    // The argument becomes a JSON list: 5 goes out as [5], an empty text as [].
    _socket->Send(ecs::JsonObject({{"H", ecs::ToJson(hub)},
                                   {"M", ecs::ToJson(call.method)},
                                   {"A", '[' + call.argument + ']'},
                                   {"I", std::to_string(number)}}));
    _calls.insert_or_assign(number, std::move(call));
    return number;
}

void HubConnection::Receive(const std::string& text) {
    // Whoever hears of something may let go of the connection.
    const auto alive = shared_from_this();
    try {
        const json::value value = json::parse(text);
        const json::object& message = value.as_object();
        const json::value *cursor = message.if_contains("C"), *calls = message.if_contains("M");
        // Messages with calls are checked for repeats. A repeated one is dropped whole, before it
        // can move the cursor back.
        if (cursor && calls && !calls->as_array().empty() && !IsNews(std::string(cursor->as_string()))) return;
        if (cursor) _cursor = cursor->as_string();
        if (const json::value* groups = message.if_contains("G")) _groups = groups->as_string();
        // The state is settled before calls are handed out, so a listener can answer at once.
        // While the start is unanswered _request is set, and further messages don't count as
        // connected; after a reconnect the first one does.
        if (message.contains("S"))
            Ask("start", &HubConnection::OnStarted);
        else if (_state == ConnectionState::Connected)
            WatchForSilence();
        else if (!_request)
            OnConnected();
        if (message.contains("I") || message.contains("P")) ReceiveAnswer(message);
        if (calls)
            for (const json::value& call : calls->as_array()) ReceiveCall(call.as_object());
    } catch (const std::exception& failure) {
        logger.Warning("A message of {0} makes no sense: {1}", _settings.url, failure.what());
    }
}

/// A message may come again, and late.
bool HubConnection::IsNews(const std::string& cursor) {
    static constexpr std::size_t remembered = 500;
    if (std::ranges::count(_heard, cursor)) return false;
    _heard.push_back(cursor);
    // With 500 remembered, the 501st pushes out the first, and a repeat of that one would pass as
    // news.
    if (_heard.size() > remembered) _heard.pop_front();
    return true;
}

void HubConnection::ReceiveCall(const json::object& call) {
    // Whoever heard of an earlier call may have closed the connection.
    if (!_socket) return;
    const auto name = ReadMember<std::string>(call, "H");
    const json::value* arguments = call.if_contains("A");
    // The first argument is handed on and the others are ignored; a missing or empty list gives
    // JSON null.
    const bool hasArgument = arguments && arguments->is_array() && !arguments->get_array().empty();
    for (HubBase* hub : _hubs)
        if (hub->name() == name)
            hub->Receive(ReadMember<std::string>(call, "M"), hasArgument ? arguments->get_array()[0] : json::value());
}

void HubConnection::ReceiveAnswer(const json::object& answer) {
    const json::value* progress = answer.if_contains("P");
    // Progress carries the call's number inside "P", a final answer at the top level.
    const auto found = _calls.find(ReadMember<std::uint64_t>(progress ? progress->as_object() : answer, "I"));
    if (found == _calls.end()) return;
    if (progress) {
        // Called through a copy, as the listener may close the connection, which clears _calls and
        // the original with it.
        if (const auto told = found->second.onProgress) told(progress->at("D"));
        return;
    }
    // Taken out before anybody is told, since a listener may send again or close the connection,
    // and both change _calls.
    const HubCall call = std::move(found->second);
    _calls.erase(found);
    if (answer.contains("E")) {
        if (call.onFailed) call.onFailed(ReadMember<std::string>(answer, "E"));
    } else if (call.onResult) {
        const json::value* result = answer.if_contains("R");
        call.onResult(result ? *result : json::value());
    }
}

}  // namespace game
