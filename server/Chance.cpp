#include "server/Chance.h"

#include "engine/scene/Stage.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

Chance::Chance() : _generator(engine::Stage::current().clock().isStepped() ? 1 : std::random_device()()) {}

int Chance::Below(int count) { return std::uniform_int_distribution(0, count - 1)(_generator); }

int Chance::Die() {
    if (nextDice.empty()) return 1 + Below(6);
    const int die = nextDice.front();
    nextDice.pop_front();
    return die;
}

static const Command dice("dice", [](PracticeServer& server, const Command::Words& words) {  // dice 3 1
    for (const std::string& word : words) {
        const int die = std::stoi(word);
        if (die < 1 || die > 6) throw std::runtime_error("A die has no " + word + '.');
        server.chance.nextDice.push_back(die);
    }
});

}  // namespace game::practice
