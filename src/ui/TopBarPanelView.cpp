#include "ui/TopBarPanelView.h"

#include <cmath>

#include "app/ViewsLookup.h"
#include "contexts/PlayerData.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"
#include "ui/widgets/XpProgressBarWithLevel.h"
#include "util/CoinStoreClickSource.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "util/Numbers.h"

namespace game {

static const Logger logger(typeid(TopBarPanelView));

const engine::ComponentClass TopBarPanelView::type =
    engine::Describe<TopBarPanelView>("TopBarPanelView",
                                      {{"portrait", &TopBarPanelView::_playerIcon},
                                       {"player-name", &TopBarPanelView::_playerName},
                                       {"coins", &TopBarPanelView::_coinsAmount},
                                       {"tooltip", &TopBarPanelView::_tooltipContainer},
                                       {"tooltip-text", &TopBarPanelView::_toolTipLabel},
                                       {"progress", &TopBarPanelView::_progressBar},
                                       {"buy", &TopBarPanelView::_buyCoinsButton},
                                       {"sale", &TopBarPanelView::_saleButton},
                                       {"no-store", &TopBarPanelView::_buyCoinsInactiveButton}},
                                      {}, &ReactiveViewBase::type);

/// Seconds in which the coins are counted, and the experience grows.
constexpr float CoinsTime = 1, XpTime = 1.5f;

void TopBarPanelView::ViewEnable() {
    SubscribeEntityWithComponents(
        PlayerDataMatcher::Wallet(), [this](PlayerDataEntity& player) { UpdateCoins(player.wallet().Coins); },
        ObserveFlags::DisposeOnDisable);
    SubscribeEntityWithComponents(
        GameInfoMatcher::PlayerInfo(), [this](GameInfoEntity& entity) { UpdatedPlayerInfo(entity.playerInfo()); },
        ObserveFlags::DisposeOnDisable);
    UpdateButtonVisibility();
    UpdatedTooltipShowed();
}

void TopBarPanelView::ViewDisable() {
    engine::CancelTween(_counting);
    if (_prevCoins) UpdateText(*_prevCoins);
}

void TopBarPanelView::UpdateCoins(std::int64_t coins) {
    logger.Info("Wallet update received");
    const std::int64_t from = std::exchange(_prevCoins, coins).value_or(coins);
    engine::CancelTween(_counting);
    if (from == coins || C().gameInfo().isUpdateBalanceImmediately()) return UpdateText(coins);
    const auto count = [this, from, coins](float share) {
        UpdateText(from + std::llround(static_cast<double>(coins - from) * share));
    };
    _counting = engine::StartTween(object(), {{CoinsTime, count}});
}

void TopBarPanelView::UpdateText(std::int64_t coins) { _coinsAmount->text(ToBalanceFormat(coins)); }

void TopBarPanelView::UpdateButtonVisibility() {
    const bool isReady{StoreIsReadyToShowData}, isSale = Store && Store->IsSale;
    _buyCoinsButton->SetActive(isReady && !isSale);
    _saleButton->SetActive(isReady && isSale);
    _buyCoinsInactiveButton->SetActive(!isReady);
}

void TopBarPanelView::UpdatedTooltipShowed() { _tooltipContainer->SetActive(TooltipShowed && TooltipShowed->Visible); }

void TopBarPanelView::UpdatedPlayerXpDeltaData() {
    const auto& delta = PlayerXpDeltaData.Get<PlayerXpDeltaComponent>();
    _progressBar->InitProgressData(delta, XpTime);
    _progressBar->AnimateProgress();
    ShowTooltip(delta);
}

void TopBarPanelView::ShowTooltip(const PlayerXpDeltaComponent& delta) {
    _toolTipLabel->text(
        Format("{0} Experience points\nto level {1}", delta.NewNextLevelXp - delta.NewXp, delta.NewLevel + 1));
}

void TopBarPanelView::UpdatedPlayerInfo(const PlayerInfoComponent& player) {
    if (player.Type != GameplayPlayerType::Player) return;
    if (player.Avatar) _playerIcon->sprite(player.Avatar);
    _playerName->text(player.Name);
    if (!PlayerXpDeltaData) return;
    const auto& delta = PlayerXpDeltaData.Get<PlayerXpDeltaComponent>();
    _progressBar->UpdateProgressData(delta);
    ShowTooltip(delta);
}

static void ToggleXpTooltip(GameFlowContext& gameFlow) {
    gameFlow.ReplaceLobbyXPTooltipShowed(!gameFlow.hasLobbyXPTooltipShowed() ||
                                         !gameFlow.lobbyXPTooltipShowed().Visible);
}

static void OpenCoinsStore(GameInfoContext& gameInfo, const std::string& source) {
    gameInfo.CreateEntity().AddOpenCoinsStore(source);
}

HandleTopBarPanelViewInputSystem::HandleTopBarPanelViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::TopBarPanelViewName) {
    using namespace ViewsLookup::TopBarPanelView;
    OnClick(AvatarButton, [&] { ToggleXpTooltip(contexts.gameFlow()); });
    OnClick(XPBar, [&] { ToggleXpTooltip(contexts.gameFlow()); });
    OnClick(Bankroll, [&] { OpenCoinsStore(contexts.gameInfo(), CoinStoreClickSource::Bankroll); });
    OnClick(BuyCoins, [&] { OpenCoinsStore(contexts.gameInfo(), CoinStoreClickSource::BuyPanel); });
    OnClick(BuyCoinsInactive, [&] { OnBuyCoinsInactive(contexts); });
    OnClick(SettingsButton, [&] { OpenPopup(contexts.popup(), PopupAlias::Settings, *this); });
}

void HandleTopBarPanelViewInputSystem::OnBuyCoinsInactive(Contexts& contexts) {
    if (_inactiveButtonMessage) return;
    _inactiveButtonMessage = engine::Stage::current().After(1, [this] { _inactiveButtonMessage.End(); });
    ShowInfoBubble(contexts.popup(), "Store is under construction. Please restart application!");
    logger.Warning("Store is not working!");
}

}  // namespace game
