#include "ui/TopBarPanelView.h"

#include "app/ViewsLookup.h"
#include "contexts/PlayerData.h"
#include "economy/store/OpenCoinsStore.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/XpProgressBarWithLevel.h"
#include "util/CoinStoreClickSource.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(TopBarPanelView));

const engine::ComponentClass TopBarPanelView::type =
    engine::Describe<TopBarPanelView>("TopBarPanelView",
                                      {{"portrait", &TopBarPanelView::_playerIcon},
                                       {"player-name", &TopBarPanelView::_playerName},
                                       {"tooltip", &TopBarPanelView::_tooltipContainer},
                                       {"tooltip-text", &TopBarPanelView::_toolTipLabel},
                                       {"progress", &TopBarPanelView::_progressBar},
                                       {"buy", &TopBarPanelView::_buyCoinsButton},
                                       {"sale", &TopBarPanelView::_saleButton},
                                       {"no-store", &TopBarPanelView::_buyCoinsInactiveButton}},
                                      {}, &ReactiveViewBase::type);

/// Seconds in which the experience grows.
constexpr float XpTime = 1.5f;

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

void TopBarPanelView::UpdatedPlayer() {
    if (Player->Avatar) _playerIcon->sprite(Player->Avatar);
    _playerName->text(Player->Name);
    if (!PlayerXpDeltaData) return;
    const auto& delta = PlayerXpDeltaData.Get<PlayerXpDeltaComponent>();
    _progressBar->UpdateProgressData(delta);
    ShowTooltip(delta);
}

static void ToggleXpTooltip(GameFlowContext& gameFlow) {
    gameFlow.ReplaceLobbyXPTooltipShowed(!gameFlow.hasLobbyXPTooltipShowed() ||
                                         !gameFlow.lobbyXPTooltipShowed().Visible);
}

static void TellOfInactiveStore(PopupContext& popups) {
    ShowInfoBubble(popups, "Store is under construction. Please restart application!");
    logger.Warning("Store is not working!");
}

static void ShowPlayer(Contexts& contexts) {
    if (!IsPlayerStatsInLobbyFeatureOn(contexts.gameInfo())) return ToggleXpTooltip(contexts.gameFlow());
    if (OpenPopup(contexts.popup(), PopupAlias::PlayerProfile))
        contexts.playerData().CreateEntity().AddUpdateStats(PlayerProfile(contexts.playerData()).id().Value);
}

static const ViewInput input(ViewsLookup::TopBarPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TopBarPanelView;
    on.OnClick(AvatarButton, [&] { ShowPlayer(contexts); });
    on.OnClick(XPBar, [&] { ToggleXpTooltip(contexts.gameFlow()); });
    on.OnClick(Bankroll, [&] { OpenCoinsStore(contexts, CoinStoreClickSource::Bankroll); });
    on.OnClick(BuyCoins, [&] { OpenCoinsStore(contexts, CoinStoreClickSource::BuyPanel); });
    on.OnClick(BuyCoinsInactive, [&, nextMessage = std::make_shared<double>(0)] {
        const engine::Clock& clock = engine::Stage::current().clock();
        if (clock.isPast(*nextMessage)) TellOfInactiveStore(contexts.popup());
        *nextMessage = clock.time() + 1;
    });
    on.OnClick(SettingsButton, [&] { OpenPopup(contexts.popup(), PopupAlias::Settings); });
});

}  // namespace game
