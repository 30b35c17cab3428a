/*
 * Turns each shortage of coins into an answer and then destroys it. With store items at hand it
 * opens the out of coins popup, filled with the amount needed, the place that asked and one chosen
 * offer; otherwise a bubble names the amount. A separate rule plays the sound when that popup
 * opens.
 */
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "util/Numbers.h"

namespace game {

/// Something of the usual price, if it is enough; else the smallest package that is, or the largest.
static StoreItemComponent ChooseOffer(GameInfoContext& gameInfo, std::int64_t missing) {
    std::vector<StoreItemComponent> items;
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::StoreItem()).entities())
        items.push_back(entity.storeItem());
    // Sorts by the given field and takes the first item that reaches the limit, or else the last,
    // which is the largest. The list must not be empty; Help checks that before it calls.
    const auto first = [&](auto value, auto atLeast) {
        std::ranges::stable_sort(items, {}, value);
        const auto found = std::ranges::find_if(items, [&](const auto& item) { return item.*value >= atLeast; });
        return found == items.end() ? items.back() : *found;
    };
    const StoreComponent& store = gameInfo.store();
    const bool followsAverage = IsOutOfCoinsAvg5PurchasesOn(gameInfo);
    // A copy, since the second call below sorts the list again.
    const StoreItemComponent usual =
        first(&StoreItemComponent::Price, followsAverage ? store.LastAvgPurchases : store.LastPurchase);
    // With prices 2, 5 and 10 for 100, 400 and 1000 coins, a last purchase of 5 and 500 missing,
    // the usual item gives only 400, so the search by amount picks 1000.
    return usual.Amount >= missing ? usual : first(&StoreItemComponent::Amount, missing);
}

static void Help(Contexts& contexts, const GameFlowEntity& shortage) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const std::int64_t needed = shortage.notEnoughCoins().CoinsRequired;
    if (!gameInfo.hasStore() || gameInfo.GetGroup(GameInfoMatcher::StoreItem()).count() == 0) {
        ShowInfoBubble(contexts.popup(), "You need <sprite=0> <b>" + ToBalanceFormat(needed) + "</b> to play here");
        return;
    }
    PopupEntity* popup = OpenPopup(contexts.popup(), EconomyPopup::OutOfCoins);
    if (!popup) return;
    popup->AddNotEnoughCoins(needed);
    popup->Put(shortage.oOCCallPoint());
    // The offer has to cover only what the balance lacks, while the popup is given the full amount
    // needed.
    popup->Put(ChooseOffer(gameInfo, needed - Coins(contexts.playerData())));
}

/// Answers everybody who found the player short of coins: with the coins that help, once there is a store.
void NotEnoughCoinsFeature(ecs::Feature& coins, Contexts& contexts) {
    coins.On("NotEnoughCoinsSystem", contexts.gameFlow(), {GameFlowMatcher::NotEnoughCoins()},
             [&](GameFlowEntity& shortage) {
                 Help(contexts, shortage);
                 // Comes last, because Help still reads the components of this entity.
                 shortage.Destroy();
             });
    OnPopupOpened(coins, "PlayNotEnoughCoinsSoundSystem", contexts, {EconomyPopup::OutOfCoins}, [&] {
        contexts.dI().soundManager()->PlayOnce(SoundsEnum::OutOfCoinsPopup, SoundGroup::SoundEffect);
    });
}

}  // namespace game
