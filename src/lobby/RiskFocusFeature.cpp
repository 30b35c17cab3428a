#include "lobby/RiskFocusFeature.h"

#include <limits>

#include "contexts/Boards.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Profiles.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

/// A purchase changes what the player should risk, unless a match is being searched.
bool CanFocusAfterPurchase(Contexts& contexts) {
    return IsIn(contexts.gameFlow(), GameState::Lobby) &&
           !IsShowingNowOrPending(contexts.popup(), PopupAlias::Matching);
}

class RecalculateNewFocusOnMobilePurchaseSystem final : public ecs::ReactiveSystem<PurchasesEntity> {
public:
    explicit RecalculateNewFocusOnMobilePurchaseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.purchases(), {PurchasesMatcher::PurchasedProduct()}), _contexts(contexts) {}

private:
    bool Filter(PurchasesEntity& entity) override {
        return entity.hasPurchasedProduct() && entity.purchasedProduct().IsSuccessful &&
               CanFocusAfterPurchase(_contexts);
    }
    void Execute(const Entities&) override { _contexts.boards().CreateEntity().AddRecalculateNewFocus(true, false); }

    Contexts& _contexts;
};

class RecalculateNewFocusOnJSPurchaseSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit RecalculateNewFocusOnJSPurchaseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::JsPurchaseSuccess()}), _contexts(contexts) {}

private:
    bool Filter(InputEntity&) override { return CanFocusAfterPurchase(_contexts); }
    void Execute(const Entities&) override { _contexts.boards().CreateEntity().AddRecalculateNewFocus(true, false); }

    Contexts& _contexts;
};

class CheckForNewFocusWhenWalletUpdatedSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit CheckForNewFocusWhenWalletUpdatedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(), {PlayerDataMatcher::Wallet()}),
          _requests(contexts.boards().GetGroup(BoardsMatcher::RecalculateNewFocus())) {}

private:
    bool Filter(PlayerDataEntity&) override { return true; }

    void Execute(const Entities&) override {
        for (BoardsEntity& request : _requests.entities()) {
            const RecalculateNewFocusComponent& focus = request.recalculateNewFocus();
            if (focus.IsPurchaseSuccessful && !focus.IsWalletUpdated) request.ReplaceRecalculateNewFocus(true, true);
        }
    }

    ecs::GroupOf<BoardsEntity> _requests;
};

class RecalculateRiskFactorSystem final : public ecs::ReactiveSystem<BoardsEntity> {
public:
    explicit RecalculateRiskFactorSystem(Contexts& contexts)
        : ReactiveSystem(contexts.boards(), {BoardsMatcher::RecalculateNewFocus()}), _contexts(contexts) {}

private:
    bool Filter(BoardsEntity&) override {
        return _contexts.playerData().hasRiskInfo() && IsPlayerProfileExist(_contexts.playerData());
    }

    void Execute(const Entities& requests) override {
        for (BoardsEntity& request : requests) request.Destroy();
        PlayerDataContext& player = _contexts.playerData();
        const double risk = player.riskInfo().Value;
        player.ReplaceRiskInfo(risk, FocusBet(risk * static_cast<double>(Coins(player))));
        _contexts.gameInfo().ReplaceRecalculateHighlight(true, false);
    }

    /// The server counts these in 32 bits.
    static std::int64_t FocusBet(double bet) {
        using Limits = std::numeric_limits<std::int32_t>;
        return static_cast<std::int64_t>(std::clamp<double>(bet, Limits::min(), Limits::max()));
    }

    Contexts& _contexts;
};

}  // namespace

RiskFocusFeature::RiskFocusFeature(Contexts& contexts) {
    Add<RecalculateRiskFactorSystem>(contexts);
    Add<RecalculateNewFocusOnMobilePurchaseSystem>(contexts);
    Add<RecalculateNewFocusOnJSPurchaseSystem>(contexts);
    Add<CheckForNewFocusWhenWalletUpdatedSystem>(contexts);
}

}  // namespace game
