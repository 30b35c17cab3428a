#pragma once

#include <string>

namespace game {

class Contexts;

/// Opens the coin store, or closes it when it is open. The source is one of CoinStoreClickSource.
void OpenCoinsStore(const Contexts& contexts, std::string source);

}  // namespace game
