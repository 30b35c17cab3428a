/*
 * Keeps the players in memory and the state of the last save beside them as JSON text. Load fills
 * both, Save compares the players with that text and writes only if they differ, and Restore
 * builds them again from it. A request therefore changes players freely, and then either Save or
 * Restore settles it. The answers go into the same file, so that a repeated request finds the
 * answer that belongs to the saved players.
 */
#include "server/Players.h"

#include <algorithm>
#include <boost/json.hpp>

#include "backend/records/Json.h"
#include "engine/Log.h"
#include "engine/platform/Files.h"
#include "practice/Session.h"
#include "practice/StoredServer.h"

namespace game::practice {

/// A client whose line is gone repeats its request for ten minutes, while others play on.
constexpr std::size_t rememberedAnswers = 1000;

Players::Players(std::string path) : _path(std::move(path)) {
    engine::ReadKept(_path, [this](const std::string& text) { Load(text); });
}

void Players::Load(const std::string& text) {
    boost::json::monotonic_resource memory;
    const boost::json::value json = ParseJson(text, &memory);
    auto stored = ReadJson<StoredServer>(json);
    // Reading leaves out players that it can't read, and the difference tells how many: 5 in the
    // file and 4 read make 1 lost.
    if (const std::size_t lost = json.at("players").as_array().size() - stored.Players.size()) {
        engine::LogError(std::to_string(lost) + " players can't be read. They stay in " + _path + ".damaged");
        engine::WriteFile(_path + ".damaged", text);
    }
    // Must come before the loop, which moves the players away.
    _savedPlayers = WriteJson(stored.Players);
    for (StoredPlayer& player : stored.Players) {
        // If an id is there already, the later player replaces the content, and the address stays
        // the same.
        auto& place = _players[player.Id];
        if (place)
            *place = Player(std::move(player));
        else
            place = std::make_unique<Player>(std::move(player));
    }
    _answers.assign(stored.Answers.begin(), stored.Answers.end());
}

Player& Players::Create() {
    // The map is sorted by id, so its last key is the highest: after 1000 and 1007 comes 1008.
    const std::int64_t id = _players.empty() ? firstId : _players.rbegin()->first + 1;
    return *(_players[id] = std::make_unique<Player>(StoredPlayer{id, {}}));
}

Player* Players::Find(std::int64_t id) {
    const auto found = _players.find(id);
    return found == _players.end() ? nullptr : found->second.get();
}

Player* Players::WithSession(const std::string& guid) {
    if (guid.empty()) return nullptr;
    // The former session finds its player too, so that a device no longer in use can be told of
    // the switch.
    for (const auto& [id, player] : _players)
        if (const auto& session = player->Get<Session>(); session.Guid == guid || session.Former == guid)
            return player.get();
    return nullptr;
}

std::vector<Player*> Players::All() const {
    std::vector<Player*> all;
    for (const auto& [id, player] : _players) all.push_back(player.get());
    return all;
}

std::optional<std::string> Players::GivenAnswer(const std::string& request) const {
    const auto found = std::ranges::find(_answers, request, &practice::GivenAnswer::Request);
    return found == _answers.end() ? std::nullopt : std::optional(found->Answer);
}

void Players::Remember(const std::string& request, const std::string& answer) {
    _answers.push_back({request, answer});
    if (_answers.size() > rememberedAnswers) _answers.pop_front();
}

static std::vector<StoredPlayer> Stored(const std::map<std::int64_t, std::unique_ptr<Player>>& players) {
    std::vector<StoredPlayer> stored;
    for (const auto& [id, player] : players) stored.push_back(player->Store());
    return stored;
}

void Players::Save() {
    const StoredServer stored{Stored(_players), {_answers.begin(), _answers.end()}};
    std::string players = WriteJson(stored.Players);
    // Remembered answers alone cause no write; they go along with the next change of a player.
    if (players == _savedPlayers) return;
    engine::WriteKept(_path, WriteJson(stored));
    // Only after the write: if that throws, Restore still goes back to the state before.
    _savedPlayers = std::move(players);
}

void Players::Restore() {
    const auto saved = ReadJson<std::vector<StoredPlayer>>(_savedPlayers);
    // Players created since the last save go. The others are assigned in place: pointers to a
    // Player stay valid, but references that its Get gave out before don't.
    std::erase_if(_players,
                  [&](const auto& player) { return !std::ranges::count(saved, player.first, &StoredPlayer::Id); });
    for (const StoredPlayer& player : saved) *_players.at(player.Id) = Player(player);
}

}  // namespace game::practice
