#pragma once

#include <string>

namespace game::practice {

class Player;
class PracticeServer;

struct Item {
    enum Kind { Usual, Permanent, ForDollars };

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
    Kind kind = Usual;
};

/// Refused when there is none.
const Item& ItemWithId(int id);
/// "Gold dice": for where its kind isn't to be seen.
std::string FullNameOf(const Item& item);
std::string PictureOf(const PracticeServer& server, const Item& item);

void GiveItem(Player& player, int id, int uses);
/// What a player has equipped, or one of the inn's folk.
std::vector<int> ItemsInUse(PracticeServer& server, std::int64_t id);
/// Those that were used most often, and those that were won last.
std::vector<int> FavouriteItems(Player& player);
std::vector<int> LastWonItems(Player& player);
void TakeOff(Player& player, int id);

}  // namespace game::practice
