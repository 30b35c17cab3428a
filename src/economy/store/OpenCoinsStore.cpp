/*
 * Turns the call into a request entity in the game info, which StoreFeature's systems answer.
 */
#include "economy/store/OpenCoinsStore.h"

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"

namespace game {

void OpenCoinsStore(const Contexts& contexts, std::string source) {
    contexts.gameInfo().CreateEntity().AddOpenCoinsStore(std::move(source));
}

}  // namespace game
