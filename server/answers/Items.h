#pragma once

#include <string>

namespace game::practice {

class Player;
class PracticeServer;

struct Item {
    int id;
    /// A member of Categories.
    const char* category;
    const char* name;
    /// Coins for so many uses; 0 isn't for sale, but a prize.
    int price;
    int uses;
    int minLevel;
    const char* picture;
    const char* sound = nullptr;
};

/// Refused when there is none.
const Item& ItemWithId(int id);
std::string PictureOf(const PracticeServer& server, const Item& item);

void GiveItem(Player& player, int id, int uses);
/// Takes one use. False when there is none left, or the player hasn't equipped the item.
bool UseItem(Player& player, int id);

}  // namespace game::practice
