#pragma once

#include <functional>
#include <string>

namespace game::practice {

struct Call;

/// Something that is sold for money, and what the buyer gets. Its name is the same in the game and in the application
/// store.
class Product {
public:
    Product(std::string id, float dollars, std::function<void(Call&)> deliver);
};

}  // namespace game::practice
