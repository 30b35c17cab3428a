#include "server/PracticeServer.h"

#include <boost/algorithm/string/replace.hpp>
#include <boost/json.hpp>
#include <filesystem>
#include <sstream>

#include "backend/records/EventsUpdate.h"
#include "engine/Log.h"
#include "engine/platform/Codecs.h"
#include "engine/scene/Stage.h"
#include "practice/Session.h"
#include "server/Answer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Wallet.h"
#include "util/Guid.h"

namespace game::practice {

namespace json = boost::json;

constexpr std::size_t rememberedRequests = 10'000;

PracticeServer::PracticeServer(const Settings& settings)
    : http({.port = settings.port,
            .isOpenToAll = settings.isOpenToAll,
            .certificate = settings.certificate,
            .key = settings.key}),
      players(settings.dataFolder + "/players.json"),
      _dataFolder(settings.dataFolder) {
    secondsAhead = 0;
    // Where strangers come, nobody plays other services' accounts, and so nobody can invite from there.
    if (settings.isOpenToAll)
        for (const char* feature : {"practiceaccounts", "earncoins", "fbconnectionpopup"}) switches[feature] = false;
    ReturnStakes(players);
    players.Save();
    for (const char* platform : {"Android", "iOS", "WebGL"})
        http.AddFolder(std::string("/bundles/") + platform, settings.buildFolder + "/bundles");
    for (const char* folder : {"art", "sounds"})
        http.AddFolder(std::string("/") + folder, settings.buildFolder + "/assets/" + folder);
    http.AddFolder("/pages", settings.buildFolder + "/pages");
    if (!settings.pageFolder.empty()) {
        http.AddFolder("", settings.pageFolder);
        http.AddFolder("/assets", settings.buildFolder + "/assets");
    }
    http.onRequest = [this](const engine::HttpRequest& request, const engine::Server::Answer& answer) {
        Handle(request, answer);
    };
    http.onSocket = [this](const engine::HttpRequest& request, std::unique_ptr<engine::WebSocket> socket) {
        hubs.Accept(request, std::move(socket));
    };
}

Troubles::Trouble PracticeServer::Meet(const std::string& path, const std::string& body) {
    _received.push_back({path, body});
    if (_received.size() > rememberedRequests) _received.pop_front();
    return troubles.Take(path);
}

void PracticeServer::CutOff(double seconds) {
    http.isReachable(false);
    _return = engine::Stage::current().After(seconds, [this] { http.isReachable(true); });
}

/// A form as an object, so that requests are read in one way.
static std::string JsonOf(const engine::HttpRequest& request) {
    if (request.body.empty()) return "{}";
    if (request.body[0] == '{') return request.body;
    json::object form;
    std::istringstream fields(request.body);
    for (std::string field; std::getline(fields, field, '&');) {
        const std::size_t end = std::min(field.find('='), field.size());
        form[engine::UrlDecode(field.substr(0, end))] =
            engine::UrlDecode(field.substr(std::min(end + 1, field.size())));
    }
    return json::serialize(form);
}

/// Sounds are asked for by names from older days.
static engine::HttpRequest WithSoundOfToday(engine::HttpRequest request) {
    if (request.url.starts_with("/client/sounds/"))
        request.url = "/sounds/" + std::filesystem::path(request.url).stem().string() + ".ogg";
    return request;
}

/// The page names its own address to those who show it in a link, and so each gets it written anew.
static std::optional<engine::HttpAnswer> FindPage(const engine::Server& http, engine::HttpRequest request) {
    if (request.url.substr(0, request.url.find('?')) != "/") return std::nullopt;
    std::erase_if(request.headers, [](const auto& header) { return header.first == "accept-encoding"; });
    auto page = http.FindFile(request);
    // What the request calls the server must stay a text in the page.
    const std::string address = http.UrlFor(request);
    const bool isPlain = address.find_first_of("\"<>&") == address.npos;
    if (page) boost::algorithm::replace_all(page->body, "ADDRESS", isPlain ? address : http.url());
    return page;
}

/// Whether there was such a name.
static bool Replace(json::value& where, const std::string& key, const json::value& other) {
    if (auto* object = where.if_object()) {
        if (json::value* member = object->if_contains(key)) {
            *member = other;
            return true;
        }
        for (auto& member : *object)
            if (Replace(member.value(), key, other)) return true;
    }
    if (auto* list = where.if_array())
        for (json::value& element : *list)
            if (Replace(element, key, other)) return true;
    return false;
}

void PracticeServer::Handle(const engine::HttpRequest& request, const engine::Server::Answer& answer) {
    std::string path = request.url.substr(0, request.url.find('?')),
                session = engine::QueryValue(request.url, "api_token").value_or("");
    if (path.starts_with("/signalr/")) return hubs.Handle(request, answer);
    // Some requests have the session right behind their path.
    if (path.size() > 36 && Guid::Parse(std::string_view(path).substr(path.size() - 36))) {
        session = path.substr(path.size() - 36);
        path.resize(path.size() - 36);
    }
    const std::string body = JsonOf(request);
    const Troubles::Trouble trouble = Meet(path, body);
    engine::HttpAnswer given{.status = trouble.status, .body = trouble.body};
    if (!trouble.status) {
        auto file = FindPage(http, request);
        if (!file) file = http.FindFile(WithSoundOfToday(request));
        given = file ? *file : Answer(path, session, body);
        if (!file) boost::algorithm::replace_all(given.body, http.url(), http.UrlFor(request));
    }
    if (!trouble.key.empty()) {
        json::value text = json::parse(given.body);
        if (!Replace(text, trouble.key, json::parse(trouble.value))) engine::LogWarning("No " + trouble.key);
        given.body = json::serialize(text);
    }
    if (trouble.delay <= 0) return answer(std::move(given));
    _delayed += engine::Stage::current().After(trouble.delay, [answer, given = std::move(given)] { answer(given); });
}

static engine::HttpAnswer Refused(int code) {
    return {.body = json::serialize(json::object{{"status", "error"}, {"code", code}})};
}

engine::HttpAnswer PracticeServer::Answer(const std::string& path, const std::string& session,
                                          const std::string& body) {
    if (!AnswerBase::Find(path, "")) {
        engine::LogWarning("Nobody answers " + path + '.');
        return {.status = 404};
    }
    try {
        std::string text = AnswerOnce(path, session, body);
        return {.headers = {{"Content-Type", "application/json"}}, .body = std::move(text)};
    } catch (const Refusal& refusal) {
        players.Restore();
        return Refused(refusal.code);
    } catch (...) {
        engine::LogException(path);
        players.Restore();
        return {.status = 500};
    }
}

/// An answer that is lost and can't be given again must take nothing with it. So it only tells what has to be asked for
/// anew, and so does the next one.
static EventsUpdate TakeEvents(Player& player, bool isRepeatable) {
    auto& events = player.Get<EventsUpdate>();
    if (isRepeatable) return std::exchange(events, {});
    EventsUpdate told;
    told.UpdCoins = events.UpdCoins;
    told.UpdXp = events.UpdXp;
    told.UpdStore = events.UpdStore;
    told.UpdViStore = events.UpdViStore;
    told.UpdL = events.UpdL;
    return told;
}

/// The answer with what any answer carries besides.
static std::string WithEvents(const std::string& answer, const Call& call, bool isRepeatable) {
    json::value value = json::parse(answer);
    if (!value.is_object()) return answer;
    json::object& object = value.as_object();
    if (call.player) {
        // On a device that isn't in use any more, nothing else is told.
        const bool isInUse = call.player->Get<Session>().Guid == call.session;
        const std::string events =
            WriteJson(isInUse ? TakeEvents(*call.player, isRepeatable) : EventsUpdate{.SwitchSession = true});
        if (events != WriteJson(EventsUpdate())) object["events"] = json::parse(events);
    }
    json::value& status = object["status"];
    if (status.is_null() || status == "") status = "ok";
    return json::serialize(object);
}

/// A request that carries its time may come again when its answer was lost: it is answered as before, and nothing is
/// charged or paid twice.
std::string PracticeServer::AnswerOnce(const std::string& path, const std::string& session, const std::string& body) {
    const json::value request = json::parse(body);
    const bool hasTime = request.as_object().contains("time");
    const json::value* method = request.as_object().if_contains("method");
    const AnswerBase* handler = AnswerBase::Find(path, method && method->is_string() ? method->as_string() : "");
    Call call{*this, players.WithSession(session), session};
    if (handler->needsPlayer() && !call.player) throw Refusal(401);
    const std::string key = engine::Md5(path + '\n' + session + '\n' + body);
    if (hasTime)
        if (const auto given = players.GivenAnswer(key)) return *given;

    const std::string text = handler->Give(call, body);
    std::string answer = WithEvents(text, call, hasTime);
    if (hasTime) players.Remember(key, answer);
    players.Save();
    return answer;
}

}  // namespace game::practice
