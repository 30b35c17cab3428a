#pragma once

#include <string>
#include <vector>

namespace game::practice {

/// What shall go wrong with the next requests.
class Troubles {
public:
    struct Trouble {
        /// "/wallet", "PlayerHub.Ping", or "*" for every request.
        std::string path;
        /// How many requests it is for.
        int count = 1;
        /// Seconds before the answer goes out.
        double delay = 0;
        /// 0 leaves the answer as it is; then the request isn't handled either.
        int status = 0;
        std::string body{};
        /// The first value of this name in the answer is another one: JSON.
        std::string key{}, value{};
    };

    /// Seconds that a message to a player's connection takes.
    double lag = 0;

    void Add(Trouble trouble) { _troubles.push_back(std::move(trouble)); }
    /// What the next request to that path meets.
    Trouble Take(const std::string& path);

private:
    std::vector<Trouble> _troubles;
};

}  // namespace game::practice
