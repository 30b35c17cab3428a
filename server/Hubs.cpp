#include "server/Hubs.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/Log.h"
#include "engine/scene/Stage.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "server/Query.h"
#include "util/Guid.h"

namespace game::practice {

namespace json = boost::json;

constexpr double secondsOfSilence = 10;

static std::map<std::string, const HubAnswerBase*>& All() {
    static std::map<std::string, const HubAnswerBase*> answers;
    return answers;
}

HubAnswerBase::HubAnswerBase(std::string_view hub, std::string_view method) {
    All()[std::string(hub) + '.' + std::string(method)] = this;
}

const HubAnswerBase* HubAnswerBase::Find(const std::string& hub, const std::string& method) {
    const auto found = All().find(hub + '.' + method);
    return found == All().end() ? nullptr : found->second;
}

Hubs::Hubs(PracticeServer& server) : _server(server) { KeepAlive(); }

void Hubs::KeepAlive() {
    for (const auto& client : _clients) client->socket->Send("{}");
    _keepAlive = engine::Stage::current().After(secondsOfSilence, [this] { KeepAlive(); });
}

void Hubs::Handle(const engine::HttpRequest& request, const engine::Server::Answer& answer) {
    const std::string path = request.url.substr(0, request.url.find('?'));
    if (!_server.players.WithSession(QueryValue(request.url, "guid"))) return answer({.status = 401});
    json::object given;
    if (path.ends_with("/negotiate"))
        given = {{"Url", "/signalr"},
                 {"ConnectionToken", ToText(Guid::New())},
                 {"ConnectionId", ToText(Guid::New())},
                 {"KeepAliveTimeout", 2 * secondsOfSilence},
                 {"DisconnectTimeout", 30},
                 {"ConnectionTimeout", 110},
                 {"TryWebSockets", true},
                 {"ProtocolVersion", "1.5"},
                 {"TransportConnectTimeout", 5},
                 {"LongPollDelay", 0}};
    else if (path.ends_with("/start"))
        given = {{"Response", "started"}};
    answer({.headers = {{"Content-Type", "application/json"}}, .body = json::serialize(given)});
}

void Hubs::Accept(const engine::HttpRequest& request, std::unique_ptr<engine::WebSocket> socket) {
    Player* player = _server.players.WithSession(QueryValue(request.url, "guid"));
    if (!player) return;
    std::string hubs = QueryValue(request.url, "connectionData");
    std::ranges::transform(hubs, hubs.begin(), [](unsigned char letter) { return std::tolower(letter); });
    const auto client = _clients.emplace_back(new HubClient(_server, *player, hubs, std::move(socket)));
    const std::weak_ptr<HubClient> reference = client;
    client->socket->onText = [this, reference](const std::string& text) { Receive(reference.lock(), text); };
    client->socket->onClosed = [this, reference](const std::string&) { std::erase(_clients, reference.lock()); };
    client->socket->Send(R"({"C":"s-0","S":1,"M":[]})");
}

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
        if (trouble.status) throw std::runtime_error("refused on demand");
        const HubAnswerBase* handler = HubAnswerBase::Find(hub, method);
        if (!handler) throw std::runtime_error("Nobody answers " + hub + '.' + method + '.');
        answer["R"] = json::parse(handler->Give(*client, argument));
        _server.players.Save();
    } catch (const std::exception& exception) {
        engine::LogWarning(std::string("A hub call failed: ") + exception.what());
        _server.players.Restore();
        answer["E"] = exception.what();
    }
    const auto give = [client, answer = json::serialize(answer)] { client->socket->Send(answer); };
    if (delay > 0)
        _delayed += engine::Stage::current().After(delay, give);
    else
        give();
}

void Hubs::SendText(const Player& player, const std::string& hub, const std::string& method,
                    const std::string& argument) {
    const json::object call{{"H", hub}, {"M", method}, {"A", json::array{json::parse(argument)}}};
    const std::string text = json::serialize(json::object{{"C", "s-0"}, {"M", json::array{call}}});
    std::string name = hub;
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    for (const auto& client : _clients)
        if (&client->player == &player && client->hubs.find(name) != std::string::npos) client->socket->Send(text);
}

}  // namespace game::practice
