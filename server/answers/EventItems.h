#pragma once

#include <functional>
#include <string>
#include <vector>

#include "backend/LocationType.h"

namespace game::practice {

class Player;
class PracticeServer;

/// What one finds on some boards, for the games of the week.
struct ItemsOfBoard {
    int board;
    int items;
};

/// Each match on these brings so many.
constexpr ItemsOfBoard boardsWithItems[] = {{1, 2}, {2, 3}, {4, 4}, {6, 6}, {8, 10}, {10, 5}};

/// A game that takes them, open from a level on. The client calls it by its name.
class ItemGame {
public:
    ItemGame(const std::string& feature, const std::string& name, int level,
             const std::function<int&(PracticeServer&, Player&)>& itemsOf);
};

/// For either game: their records differ only in name.
template <class TLocation>
std::vector<TLocation> LocationsWithItems() {
    std::vector<TLocation> locations;
    for (const ItemsOfBoard& each : boardsWithItems)
        locations.push_back(
            {std::to_string(each.board), "x" + std::to_string(each.items), each.items, LocationType::Lobby, {}});
    return locations;
}

}  // namespace game::practice
