/*
 * Keeps the player's risk and bet figures up to date and turns a successful purchase into a new
 * highlight in the lobby. The purchase puts a request entity into the boards context; the
 * recalculation rule consumes it, multiplies the risk by the coins and asks the game info context
 * for a highlight. A change of the wallet marks the requests that are still there.
 */
#include <limits>

#include "backend/hubs/OnMessage.h"
#include "backend/records/RiskData.h"
#include "contexts/Boards.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Profiles.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// A purchase changes what the player should risk, unless a match is being searched.
static void FocusAfterPurchase(Contexts& contexts) {
    if (IsIn(contexts.gameFlow(), GameState::Lobby) &&
        !IsShowingNowOrPending(contexts.popup(), MultiplayerPopup::Matching))
        contexts.boards().CreateEntity().AddRecalculateNewFocus(true, false);
}

/// The server counts these in 32 bits.
static std::int64_t FocusBet(double bet) {
    using Limits = std::numeric_limits<std::int32_t>;
    // The limits apply while the value is still a double, since casting one that doesn't fit would
    // be undefined. A risk of 0.5 on 6,000,000,000 coins gives 3,000,000,000, which is cut to
    // 2,147,483,647.
    return static_cast<std::int64_t>(std::clamp<double>(bet, Limits::min(), Limits::max()));
}

/// Reckons anew, after a purchase, what the player should risk, and has the lobby highlight a board for that.
void RiskFocusFeature(ecs::Feature& focus, Contexts& contexts) {
    BoardsContext& boards = contexts.boards();
    PlayerDataContext& player = contexts.playerData();

    OnMessage<RiskData>(focus, contexts, "UpdateRiskData", [&](const RiskData& risk) {
        // The average bet goes into both components. The next recalculation overwrites the one
        // beside the risk, while the bet info keeps the server's figure.
        player.ReplaceRiskInfo(risk.Risk, risk.AverageBet);
        player.ReplaceBetInfo(risk.AverageBet, risk.LastBet);
    });
    focus.On("RecalculateRiskFactorSystem", boards, {BoardsMatcher::RecalculateNewFocus()}, [&](BoardsEntity& request) {
        // A request that comes before the risk or the profile is known is left in place, not
        // destroyed.
        if (!player.hasRiskInfo() || !IsPlayerProfileExist(player)) return;
        request.Destroy();
        // The risk is copied first because the component that holds it is replaced on the next
        // line.
        const double risk = player.riskInfo().Value;
        player.ReplaceRiskInfo(risk, FocusBet(risk * static_cast<double>(Coins(player))));
        contexts.gameInfo().ReplaceRecalculateHighlight(true, false);
    });
    focus.On("RecalculateNewFocusOnMobilePurchaseSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
             [&](const PurchasesEntity& purchase) {
                 if (purchase.purchasedProduct().IsSuccessful) FocusAfterPurchase(contexts);
             });
    focus.On("CheckForNewFocusWhenWalletUpdatedSystem", player, {PlayerDataMatcher::Wallet()}, [&] {
        for (BoardsEntity& request : boards.GetGroup(BoardsMatcher::RecalculateNewFocus()).entities()) {
            const RecalculateNewFocusComponent& purchase = request.recalculateNewFocus();
            // Marked requests fail the test above, so a further wallet change doesn't replace them
            // again.
            if (purchase.IsPurchaseSuccessful && !purchase.IsWalletUpdated)
                request.ReplaceRecalculateNewFocus(true, true);
        }
    });
}

}  // namespace game
