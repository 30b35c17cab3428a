/*
 * Answers a request in the game-flow context to open a sale. The coin icons are set first, then
 * the background is loaded from its URL under a waiting popup, and the sale is shown once the
 * picture arrives. A failed load drops the event-driven sale and lets the featured queue go on.
 */
#include "app/Features.h"
#include "backend/records/UpdSpecialsale.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "economy/sales/SpecialSales.h"
#include "engine/rx/Observable.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "popups/CommonPopups.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

/// Nobody waits for a sale that can't be shown.
static void GiveUp(Contexts& contexts) {
    Log().Warning("OpenSpecialSaleActionSystem.Execute: error loading background");
    if (contexts.gameInfo().hasEventDrivenSpecialSale()) contexts.gameInfo().RemoveEventDrivenSpecialSale();
    // Checked because a sale may be opened outside the queue, and finishing then would end
    // somebody else's step.
    if (GetCurrentStepAlias(contexts.featured()) == FeaturedQueueStepAlias::EventDrivenSpecialSale)
        FinishFeaturedStep(contexts.featured());
}

/// Opens a special sale from anywhere, with its picture.
void OpenSpecialSaleActionFeature(ecs::Feature& action, Contexts& contexts) {
    // Kept by the feature because a load may go on after the handler has returned.
    auto& loading = action.Keep<engine::Subscription>();

    action.On("OpenSpecialSaleActionSystem", contexts.gameFlow(), {GameFlowMatcher::OpenSpecialSaleAction()}, [&] {
        const auto data = contexts.gameFlow().openSpecialSaleAction().Config;
        if (!data) return;
        contexts.gameInfo().ReplaceCoinIconsMapping(data->CoinsRangeSettings);
        if (data->Background.empty()) return ShowSpecialSale(contexts, ToSpecialSale(*data), {});
        ShowWaiting(contexts.popup(), true);
        // The pointer is captured by value, so the record is still there when the picture comes,
        // even if the action has been replaced.
        const auto show = [&contexts, data](const engine::SpritePtr& background) {
            ShowWaiting(contexts.popup(), false);
            ShowSpecialSale(contexts, ToSpecialSale(*data), background);
        };
        const auto giveUp = [&contexts](std::exception_ptr) {
            ShowWaiting(contexts.popup(), false);
            GiveUp(contexts);
        };
        loading = contexts.dI().spriteLoader()->LoadFromUrl(data->Background, {})(show, giveUp);
    });
}

}  // namespace game
