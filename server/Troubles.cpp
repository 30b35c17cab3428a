#include "server/Troubles.h"

#include <algorithm>

#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

Troubles::Trouble Troubles::Take(const std::string& path) {
    const auto found = std::ranges::find_if(_troubles, [&](const Trouble& trouble) {
        return (trouble.path == "*" && path.starts_with('/')) || trouble.path == path || "/api" + trouble.path == path;
    });
    if (found == _troubles.end()) return {};
    const Trouble trouble = *found;
    if (--found->count == 0) _troubles.erase(found);
    return trouble;
}

static int CountIn(const Command::Words& words, std::size_t place) {
    return words.size() > place ? std::stoi(words[place]) : 1;
}

static const Command fail("fail", [](PracticeServer& server, const Command::Words& words) {  // fail /wallet 2
    server.troubles.Add({.path = words.at(0), .count = CountIn(words, 1), .status = 500});
});

static const Command garble("garble", [](PracticeServer& server, const Command::Words& words) {  // garble /wallet 2
    server.troubles.Add({.path = words.at(0), .count = CountIn(words, 1), .status = 200, .body = "<html>{\"status"});
});

static const Command delay("delay", [](PracticeServer& server, const Command::Words& words) {  // delay /wallet 2.5 3
    server.troubles.Add({.path = words.at(0), .count = CountIn(words, 2), .delay = std::stod(words.at(1))});
});

static const Command lag("lag", [](PracticeServer& server, const Command::Words& words) {  // lag 1
    server.troubles.lag = std::stod(words.at(0));
});

static const Command repeat("repeat", [](PracticeServer& server, const Command::Words& words) {  // repeat 5
    server.hubs.Repeat(std::stoul(words.at(0)));
});

static const Command cut("cut", [](PracticeServer& server, const Command::Words& words) {  // cut 30
    server.CutOff(std::stod(words.at(0)));
});

}  // namespace game::practice
