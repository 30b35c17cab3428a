#pragma once

#include <functional>
#include <string>

namespace game::practice {

struct Call;

/// Something that is sold for money, and what the buyer gets. Its id is the same in the game and in the shop, which shows
/// the title to the buyer.
class Product {
public:
    Product(std::string id, std::string title, float dollars, std::function<void(Call&)> deliver);
};

}  // namespace game::practice
