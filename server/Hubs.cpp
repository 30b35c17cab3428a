/*
 * Plays the server's side of the SignalR protocol. Handle answers the HTTP requests around a
 * connection, Accept ties a socket to a new or returning HubClient, and Receive passes the
 * client's calls to the registered answers. In the other direction SendText reaches clients
 * through HubClient::Call, which numbers and remembers each call, so that Greet can send what was
 * missed while the socket was gone. A client whose socket closes stays known for 60 seconds,
 * unless it has left.
 */
#include "server/Hubs.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <boost/json.hpp>

#include "engine/Log.h"
#include "engine/platform/Codecs.h"
#include "engine/scene/Stage.h"
#include "practice/Session.h"
#include "server/Command.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "util/Guid.h"

namespace game::practice {

namespace json = boost::json;

constexpr double secondsOfSilence = 10, secondsToReturn = 60;
// Limits both the calls and the results that a client remembers; the oldest go first.
constexpr std::size_t rememberedCalls = 500;

static std::map<std::string, const HubAnswerBase*>& All() {
    static std::map<std::string, const HubAnswerBase*> answers;
    return answers;
}

HubAnswerBase::HubAnswerBase(std::string_view hub, std::string_view method) {
    // The key is like "GameplayHub.Ping". A second answer with the same key replaces the first.
    All()[std::string(hub) + '.' + std::string(method)] = this;
}

const HubAnswerBase* HubAnswerBase::Find(const std::string& hub, const std::string& method) {
    const auto found = All().find(hub + '.' + method);
    return found == All().end() ? nullptr : found->second;
}

static std::string InSmallLetters(std::string text) {
    // The letter is taken as unsigned, because std::tolower is undefined for negative values other
    // than EOF.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

void HubClient::Send(std::string text) {
    boost::algorithm::replace_all(text, server.http.url(), serverUrl);
    engine::Stage& stage = engine::Stage::current();
    const double now = stage.clock().time();
    // The arrival never moves back, so a text is due no earlier than the one before, even when the
    // lag shrinks. With a lag of 3 at time 10 it is 13, and a text sent at 11 without lag still
    // waits for 13.
    _arrival = std::max(_arrival, now + server.troubles.lag);
    if (_arrival <= now) return socket->Send(text);
    late += stage.After(_arrival - now, [this, text] { socket->Send(text); });
}

// Sends the last calls again, oldest first, under their former numbers. After 7 calls an age of 3
// gives "s-5", since 7 - 3 + 1 = 5. A count above what is remembered is cut down.
void HubClient::Repeat(std::size_t count) {
    for (std::size_t age = std::min(count, _calls.size()); socket && age > 0; --age)
        Send(R"({"C":"s-)" + std::to_string(_callCount - age + 1) + R"(","M":[)" + _calls[_calls.size() - age] + "]}");
}

void HubClient::Call(std::string call) {
    ++_callCount;
    // Once the player's session has another guid than this client's, calls are no longer sent
    // here.
    const bool isInUse = player.Get<Session>().Guid == session;
    if (socket && isInUse) Send(R"({"C":")" + MessageId() + R"(","M":[)" + call + "]}");
    // Remembered even if it wasn't sent, so that Greet can deliver it later.
    _calls.push_back(std::move(call));
    if (_calls.size() > rememberedCalls) _calls.pop_front();
}

// Gives the remembered result for this call number, or a new empty one that the caller has to
// fill.
std::string& HubClient::ResultOf(const std::string& number) {
    const auto known = std::ranges::find(_results, number, &std::pair<std::string, std::string>::first);
    if (known != _results.end()) return known->second;
    if (_results.size() == rememberedCalls) _results.pop_front();
    return _results.emplace_back(number, "").second;
}

void HubClient::Greet(const std::string& lastMessage) {
    if (lastMessage.empty()) return Send(R"({"C":"s-0","S":1,"M":[]})");
    // Skips the "s-" in front of the number. After "s-5" and 7 calls, 2 were missed; a number
    // above the count gives 0. Calls that are no longer remembered can't be sent again.
    const std::size_t heard = std::strtoul(lastMessage.c_str() + 2, nullptr, 10);
    const std::size_t missed = std::min(_callCount - std::min(heard, _callCount), _calls.size());
    if (!missed) return Send(R"({"C":")" + MessageId() + R"(","M":[]})");
    Repeat(missed);
}

Hubs::Hubs(PracticeServer& server) : _server(server) { KeepAlive(); }

void Hubs::KeepAlive() {
    // An empty object is SignalR's sign that the connection is still alive.
    for (const auto& client : _clients) client->Answer("{}");
    _keepAlive = engine::Stage::current().After(secondsOfSilence, [this] { KeepAlive(); });
}

void Hubs::Handle(const engine::HttpRequest& request, const engine::Server::Answer& answer) {
    const std::string path = request.url.substr(0, request.url.find('?'));
    if (!_server.players.WithSession(engine::QueryValue(request.url, "guid").value_or("")))
        return answer({.status = 401});
    json::object given;
    if (path.ends_with("/negotiate"))
        given = {{"Url", "/signalr"},
                 {"ConnectionToken", ToText(Guid::New())},
                 {"ConnectionId", ToText(Guid::New())},
                 {"KeepAliveTimeout", 2 * secondsOfSilence},
                 {"DisconnectTimeout", secondsToReturn},
                 {"ConnectionTimeout", 110},
                 {"TryWebSockets", true},
                 {"ProtocolVersion", "1.5"},
                 {"TransportConnectTimeout", 5},
                 {"LongPollDelay", 0}};
    else if (path.ends_with("/start"))
        given = {{"Response", "started"}};
    else if (path.ends_with("/abort"))
        Leave(Find(request).get());
    // Abort and paths not listed above get an empty object.
    answer({.headers = {{"Content-Type", "application/json"}}, .body = json::serialize(given)});
}

std::shared_ptr<HubClient> Hubs::Find(const engine::HttpRequest& request) {
    const Player* player = _server.players.WithSession(engine::QueryValue(request.url, "guid").value_or(""));
    const std::string token = engine::QueryValue(request.url, "connectionToken").value_or("");
    const auto found = std::ranges::find_if(
        _clients, [&](const auto& client) { return &client->player == player && client->token == token; });
    return found == _clients.end() ? nullptr : *found;
}

// Without a known session, or when a returning client isn't found, this returns early and the
// socket ends with its unique_ptr.
void Hubs::Accept(const engine::HttpRequest& request, std::unique_ptr<engine::WebSocket> socket) {
    const std::string session = engine::QueryValue(request.url, "guid").value_or("");
    Player* player = _server.players.WithSession(session);
    if (!player) return;
    const std::string lastMessage = engine::QueryValue(request.url, "messageId").value_or("");
    // Who wants to go on but isn't known, because the server was started anew, has to begin anew too.
    const std::shared_ptr<HubClient> client =
        lastMessage.empty()
            ? _clients.emplace_back(new HubClient(
                  _server, *player, session, engine::QueryValue(request.url, "connectionToken").value_or(""),
                  InSmallLetters(engine::QueryValue(request.url, "connectionData").value_or(""))))
            : Find(request);
    if (!client) return;
    // The client owns the socket and the socket its callbacks, so a shared pointer in them would
    // keep the client alive for ever. Locking it for Receive holds the client while a call is
    // handled.
    const std::weak_ptr<HubClient> reference = client;
    socket->onText = [this, reference](const std::string& text) { Receive(reference.lock(), text); };
    socket->onClosed = [this, client = client.get()](const std::string&) {
        client->late.End();
        client->socket.reset();
        if (client->hasLeft) return Forget(client);
        client->end = engine::Stage::current().After(secondsToReturn, [this, client] { Forget(client); });
    };
    // The client is back, so it must not be forgotten. Both timers end before Greet, whose own
    // texts may be delayed and must not be dropped; serverUrl is set before it too, because Send
    // needs it.
    client->end.End();
    client->late.End();
    client->socket = std::move(socket);
    client->serverUrl = _server.http.UrlFor(request);
    client->Greet(lastMessage);
    // Only a new client is welcomed; a returning one has got what it missed from Greet.
    if (lastMessage.empty()) _server.rooms.Welcome(*client);
}

/// What it has sent before is still heard.
void Hubs::Leave(HubClient* client) {
    // While the socket is open the client is only marked, and onClosed forgets it at once. A null
    // client goes to Forget, which then finds nothing.
    if (client && client->socket)
        client->hasLeft = true;
    else
        Forget(client);
}

void Hubs::Forget(const HubClient* client) {
    std::erase_if(_clients, [client](const auto& known) { return known.get() == client; });
}

// A client without a socket still counts as here during the 60 seconds it has to return.
bool Hubs::IsHere(const Player& player) const {
    return std::ranges::any_of(_clients,
                               [&](const auto& client) { return &client->player == &player && !client->hasLeft; });
}

// The clients aren't marked as having left, so they can come back and go on.
void Hubs::Cut(const Player& player) {
    for (const auto& client : _clients)
        if (&client->player == &player && client->socket) client->socket->Close();
}

void Hubs::Repeat(std::size_t count) {
    for (const auto& client : _clients) client->Repeat(count);
}

// Answers a call with its own number "I" and either a result "R" or an error "E". Only the first
// argument is passed on, and a missing one becomes an empty object.
void Hubs::Receive(const std::shared_ptr<HubClient>& client, const std::string& text) {
    json::object answer;
    double delay = 0;
    try {
        const json::value call = json::parse(text);
        answer["I"] = call.at("I");
        const std::string hub(call.at("H").as_string()), method(call.at("M").as_string());
        const json::array& arguments = call.at("A").as_array();
        const std::string argument = arguments.empty() ? "{}" : json::serialize(arguments[0]);
        const Troubles::Trouble trouble = _server.Meet(hub + '.' + method, argument);
        delay = trouble.delay;
        // A trouble's body goes out at once in place of the answer, and the handler doesn't run.
        if (!trouble.body.empty()) return client->Answer(trouble.body);
        if (trouble.status) throw std::runtime_error("refused on demand");
        const HubAnswerBase* handler = HubAnswerBase::Find(hub, method);
        if (!handler) throw std::runtime_error("Nobody answers " + hub + '.' + method + '.');
        // A call repeated with the same number gets the remembered result, so its handler doesn't
        // act twice. If the handler throws, the result stays empty and a repetition runs it again.
        std::string& result = client->ResultOf(json::serialize(call.at("I")));
        if (result.empty()) {
            result = handler->Give(*client, argument);
            _server.players.Save();
        }
        answer["R"] = json::parse(result);
    } catch (const std::exception& exception) {
        engine::LogWarning(std::string("A hub call failed: ") + exception.what());
        // Save is reached only after a handler has succeeded, so a failed call restores the
        // players instead.
        _server.players.Restore();
        answer["E"] = exception.what();
    }
    // Holds the client and the finished text, so that a delayed answer doesn't need the client to
    // be still in the list.
    const auto give = [client, answer = json::serialize(answer)] { client->Answer(answer); };
    if (delay > 0)
        _delayed += engine::Stage::current().After(delay, give);
    else
        give();
}

// Without a player the call goes to all clients that use the hub.
void Hubs::SendText(const Player* player, const std::string& hub, const std::string& method,
                    const std::string& argument) {
    const Troubles::Trouble trouble = _server.troubles.Take(hub + '.' + method);
    // A trouble's body is sent as a JSON string in place of the argument, whatever it contains.
    const json::value sent = trouble.body.empty() ? json::parse(argument) : json::value(trouble.body);
    const std::string call = json::serialize(json::object{{"H", hub}, {"M", method}, {"A", json::array{sent}}});
    // Accept puts the connection data in small letters, and the search below tells large from
    // small.
    const std::string name = InSmallLetters(hub);
    for (const auto& client : _clients)
        if ((!player || player == &client->player) && client->hubs.find(name) != std::string::npos) client->Call(call);
}

static const Command push("push GameplayHub.OpponentLeft {}", "calls a method of every client",
                          [](PracticeServer& server, const Command::Words& words) {
                              // Splits "GameplayHub.OpponentLeft" at its first dot. The argument
                              // is a single word, so its JSON can't contain spaces; when it is
                              // missing, at throws and Command::Run shows the example.
                              const std::size_t dot = words.at(0).find('.');
                              server.hubs.SendText(nullptr, words[0].substr(0, dot), words[0].substr(dot + 1),
                                                   words.at(1));
                          });

}  // namespace game::practice
