#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "practice/GivenAnswer.h"
#include "server/Player.h"

namespace game::practice {

/// All players and the answers given to them lately, in one file: whatever happens, either both have changed or
/// neither.
class Players {
public:
    /// Lower ones belong to the folk of the inn, whom the server plays for.
    static constexpr std::int64_t firstId = 1000;

    /// What is damaged is set aside: the file, then its copy counts, or one player.
    explicit Players(std::string path);

    Player& Create();
    /// Null when there is none.
    Player* Find(std::int64_t id);
    Player* WithSession(const std::string& guid);
    std::vector<Player*> All() const;

    std::optional<std::string> GivenAnswer(const std::string& request) const;
    void Remember(const std::string& request, const std::string& answer);

    /// Writes the file if a player has changed.
    void Save();
    /// Takes back all changes since then.
    void Restore();

private:
    void Load(const std::string& text);

    std::string _path, _savedPlayers = "[]";
    /// They stay where they are: others may hold on to them.
    std::map<std::int64_t, std::unique_ptr<Player>> _players;
    std::deque<practice::GivenAnswer> _answers;
};

}  // namespace game::practice
