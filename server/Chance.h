#pragma once

#include <deque>
#include <map>
#include <optional>
#include <random>
#include <string>

namespace game::practice {

/// The luck of the house: fair, but always the same on a stepped clock, so that tests can be repeated.
class Chance {
public:
    Chance();

    /// From 0 to count - 1.
    int Below(int count);
    /// From 1 to 6.
    int Die();

    /// What a test wants to come next: "dice 3 1", "cards 10 9".
    std::optional<int> Ordered(const std::string& what);
    std::map<std::string, std::deque<int>> orders;

private:
    std::mt19937 _generator;
};

}  // namespace game::practice
