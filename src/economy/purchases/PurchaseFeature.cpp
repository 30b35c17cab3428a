#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/scene/Stage.h"
#include "util/Logger.h"

namespace game {

/// Takes a purchase from the tap to the wallet, and tells how it ended.
void PurchaseFeature(ecs::Feature& purchases, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    // Nothing is sold yet: everybody who wants to buy hears so a second later.
    purchases.On("HandlePurchaseRequestSystem", gameInfo, {GameInfoMatcher::SendPurchaseRequest()},
                 [&](GameInfoEntity& purchase) {
                     const std::string id = purchase.sendPurchaseRequest().Request->ProductId;
                     Log().Warning("{0} can't be bought yet", id);
                     purchase.isPurchaseRequestSent(true);
                     engine::Stage::current()
                         .After(1,
                                [&contexts, id] {
                                    contexts.purchases().ReplacePurchasedProduct(id, "", "", false,
                                                                                 StoreFailureReason::Unknown);
                                })
                         .Forget();
                 });
    purchases.AtFrameEnd("CleanupPurchaseRequestSystem", [&] {
        for (GameInfoEntity& purchase : gameInfo.GetGroup(GameInfoMatcher::PurchaseRequestSent()).entities())
            purchase.Destroy();
    });
}

}  // namespace game
