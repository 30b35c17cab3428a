/*
 * Fills the top bar from five data groups and ties its buttons to their actions. The groups call
 * the Updated methods when their components change, and these write to the widgets. Taps take the
 * other way: the handlers at the end change contexts or open popups, and the bar follows only when
 * a group reports the change, as with the tooltip. The experience bar remembers the last gain it
 * showed, so that it animates a new one and merely redraws an old one.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/OpenCoinsStore.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "popups/Bubbles.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/XpProgressBarWithLevel.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "views/TopBarPanelView.h"

namespace game {
namespace {

/// Seconds in which the experience grows.
constexpr float XpTime = 1.5f;

// A missing component counts as hidden, so the first call shows the tooltip and each later one
// turns Visible round.
void ToggleXpTooltip(GameFlowContext& gameFlow) {
    gameFlow.ReplaceLobbyXPTooltipShowed(!gameFlow.hasLobbyXPTooltipShowed() ||
                                         !gameFlow.lobbyXPTooltipShowed().Visible);
}

/// Often an answer was only lost.
void TellOfInactiveStore(Contexts& contexts) {
    ShowInfoBubble(contexts.popup(), "Store is under construction. Please restart application!");
    Logger("TopBarPanelView").Warning("Store is not working!");
    contexts.gameInfo().isStoreUpdateRequired(true);
}

// With the statistics switched off, a tap on the portrait does the same as one on the experience
// bar. Otherwise new statistics are asked for only if OpenPopup reports success.
void ShowPlayer(Contexts& contexts) {
    if (!IsPlayerStatsInLobbyFeatureOn(contexts.gameInfo())) return ToggleXpTooltip(contexts.gameFlow());
    if (OpenPopup(contexts.popup(), MatchPopup::PlayerProfile))
        contexts.playerData().CreateEntity().AddUpdateStats(PlayerProfile(contexts.playerData()).id().Value);
}

/// The player, and the ways to the store and the settings, above every screen but the match.
class TopBarPanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // The filter lets through only the entity of type Player, so the info of other participants
    // does not overwrite the name and portrait.
    DataGroup<GameInfoEntity, PlayerInfoComponent> Player{
        *this, &TopBarPanelView::UpdatedPlayer, ecs::GroupEvent::Added,
        [](const GameInfoEntity& player) { return player.playerInfo().Type == GameplayPlayerType::Player; }};
    DataGroup<GameFlowEntity, LobbyXPTooltipShowedComponent> TooltipShowed{*this,
                                                                           &TopBarPanelView::UpdatedTooltipShowed};
    DataGroup<GameInfoEntity, StoreComponent> Store{*this, &TopBarPanelView::UpdateButtonVisibility};
    // Removal matters here too: when the component goes, the inactive button has to come back.
    DataGroup<GameResourcesEntity, StoreIsReadyToShowComponent> StoreIsReadyToShowData{
        *this, &TopBarPanelView::UpdateButtonVisibility, AddedOrRemoved};
    DataGroup<GameInfoEntity, PlayerXpDeltaComponent> PlayerXpDeltaData{*this,
                                                                        &TopBarPanelView::UpdatedPlayerXpDeltaData};

private:
    // Just one of the three buttons is active after this. Ready without a sale shows the buy
    // button, ready with a sale the sale button, and not ready the inactive one, even during a
    // sale. Store is tested before IsSale is read, as there may be no store data yet.
    void UpdateButtonVisibility() {
        const bool isReady{StoreIsReadyToShowData}, isSale = Store && Store->IsSale;
        _buyCoinsButton->SetActive(isReady && !isSale);
        _saleButton->SetActive(isReady && isSale);
        _buyCoinsInactiveButton->SetActive(!isReady);
    }

    void UpdatedTooltipShowed() { _tooltipContainer->SetActive(TooltipShowed && TooltipShowed->Visible); }

    void UpdatedPlayerXpDeltaData() {
        const auto& delta = PlayerXpDeltaData.Get<PlayerXpDeltaComponent>();
        ShowTooltip(delta);
        // The bar comes back after every popup, but each gain is shown once.
        const std::pair now(delta.NewLevel, delta.NewXp);
        // The exchange stores the new pair and returns the old one in one step. Level 3 with 120
        // points animates when it first comes; the same pair again is only drawn. The level is
        // compared as well, since the same number of points on another level is a new gain.
        if (std::exchange(_shown, now) == now) return _progressBar->UpdateProgressData(delta);
        _progressBar->InitProgressData(delta, XpTime);
        _progressBar->AnimateProgress();
    }

    void ShowTooltip(const PlayerXpDeltaComponent& delta) {
        // The text gives what is missing, not what has been earned: with 380 of 500 points on
        // level 4 it says 120 points to level 5.
        _toolTipLabel->text(Format("{0} Experience {0:point|points}\nto level {1}", delta.NewNextLevelXp - delta.NewXp,
                                   delta.NewLevel + 1));
    }

    void UpdatedPlayer() {
        // Without an avatar the portrait keeps the picture it has.
        if (Player->Avatar) _playerIcon->sprite(Player->Avatar);
        _playerName->text(Player->Name);
        // Player and experience may arrive in either order. The bar is set here without animation
        // and _shown is left alone, so UpdatedPlayerXpDeltaData can still animate this gain.
        if (!PlayerXpDeltaData) return;
        const auto& delta = PlayerXpDeltaData.Get<PlayerXpDeltaComponent>();
        _progressBar->UpdateProgressData(delta);
        ShowTooltip(delta);
    }

    engine::Ref<engine::Image> _playerIcon;
    engine::Ref<engine::Text> _playerName, _toolTipLabel;
    engine::Ref<XpProgressBarWithLevel> _progressBar;
    engine::Ref<engine::SceneObject> _tooltipContainer, _buyCoinsButton, _saleButton, _buyCoinsInactiveButton;
    // New level and new experience last passed to the bar by UpdatedPlayerXpDeltaData. It starts
    // as (0, 0), so a first gain with just these values is not animated.
    std::pair<int, int> _shown;
};

// The strings on the left are the names by which the object's data refers to the fields; a changed
// name has to change there as well.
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

// Handlers are tied to the view's name and not to an instance, so they work on the contexts alone
// and touch no widget. They refer to the contexts, which must outlive them.
const ViewInput input(ViewsLookup::TopBarPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TopBarPanelView;
    on.OnClick(AvatarButton, [&] { ShowPlayer(contexts); });
    on.OnClick(XPBar, [&] { ToggleXpTooltip(contexts.gameFlow()); });
    on.OnClick(Bankroll, [&] { OpenCoinsStore(contexts, CoinStoreClickSource::Bankroll); });
    on.OnClick(BuyCoins, [&] { OpenCoinsStore(contexts, CoinStoreClickSource::BuyPanel); });
    // The time is kept behind a shared pointer because the handler cannot change its own captures,
    // and copies of it must share one limit. After a message at second 10 the next is due at 11,
    // so a tap at 10.4 does nothing.
    on.OnClick(BuyCoinsInactive, [&, nextMessage = std::make_shared<double>(0)] {
        const engine::Clock& clock = engine::Stage::current().clock();
        if (!clock.isPast(*nextMessage)) return;
        *nextMessage = clock.time() + 1;
        TellOfInactiveStore(contexts);
    });
    on.OnClick(SettingsButton, [&] { OpenPopup(contexts.popup(), PlatformPopup::Settings); });
});

}  // namespace
}  // namespace game
