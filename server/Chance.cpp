/*
 * Supplies the server's random numbers and lets commands decide them in advance. Each name has a
 * queue of ordered numbers, filled by the commands below. Ordered takes from its front, and once
 * the dice queue is empty, Die rolls at random again.
 */
#include "server/Chance.h"

#include <algorithm>
#include <iterator>

#include "engine/scene/Stage.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

Chance::Chance() : _generator(engine::Stage::current().clock().isStepped() ? 1 : std::random_device()()) {}

// The count must be at least 1, or the range would end before it begins.
int Chance::Below(int count) { return std::uniform_int_distribution(0, count - 1)(_generator); }

int Chance::Die() {
    const std::optional<int> ordered = Ordered("dice");
    return ordered ? *ordered : 1 + Below(6);
}

std::optional<int> Chance::Ordered(const std::string& what) {
    // A name that nobody has ordered gets an empty queue here.
    std::deque<int>& next = orders[what];
    if (next.empty()) return {};
    const int number = next.front();
    next.pop_front();
    return number;
}

static Command Order(const std::string& example, const std::string& help, int lowest, int highest) {
    const std::string name = example.substr(0, example.find(' '));
    return {example, help, [=](PracticeServer& server, const Command::Words& words) {
                // The numbers are gathered first and copied only when all are in range, so a
                // refused order leaves the queue as it was. New orders line up behind those still
                // waiting.
                std::deque<int> numbers;
                for (const std::string& word : words) {
                    numbers.push_back(std::stoi(word));
                    if (numbers.back() < lowest || numbers.back() > highest)
                        throw std::runtime_error("There is no " + word + " among the " + name + '.');
                }
                std::ranges::copy(numbers, std::back_inserter(server.chance.orders[name]));
            }};
}

static const Command orders[] = {
    Order("dice 3 1", "what is rolled next, whoever rolls", 1, 6),
    Order("cards 10 9 6 7", "ranks that are drawn next: player, innkeeper, player, innkeeper, then as needed", 1, 13),
    Order("reels 8 8 8 1 2 3 4 5 6", "where the slots stop next, row by row; 8 is the scatter", 1, 8),
    Order("number 7", "where the roulette's ball comes to rest next", 0, 12),
    Order("gambles 1 0", "how double or nothing ends next: 1 is the player's win", 0, 1),
};

}  // namespace game::practice
