#pragma once

#include <functional>
#include <string>

namespace game::practice {

class Player;
struct Call;

/// Something that is sold for money, and what the buyer gets. Its id is the same in the game and in the shop, which
/// shows the title and the picture to the buyer.
class Product {
public:
    Product(std::string id, std::string title, float dollars, std::function<void(Call&)> deliver,
            std::string picture = "packages/purse");
};

/// Whether something was paid for and hasn't been handed over yet.
bool IsAwaited(Player& player, const std::string& product);

}  // namespace game::practice
