#include "ftue/Hints.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/MegaBonus.h"
#include "ftue/FtueItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"

namespace game {

static bool IsLobbyQuiet(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    return IsIn(gameFlow, GameState::Lobby) && !gameFlow.isAppLaunchInProgress() && !gameFlow.isBackToLobbyInProgress();
}

static bool CanCollectBonus(Contexts& contexts) {
    return IsLobbyQuiet(contexts) && !NeedToShow(contexts.ftue(), FtueActionType::XpBar) &&
           contexts.megaBonus().hasCurrentBonus() && contexts.megaBonus().isReadyToCollect() &&
           !IsReadyToSpinTheWheel(contexts.gameInfo());
}

static bool CanVisitItemStore(Contexts& contexts) {
    return IsLobbyQuiet(contexts) && !contexts.gameInfo().isVirtualItemsStoreUpdating();
}

static bool CanBuyCoins(Contexts& contexts) { return IsLobbyQuiet(contexts) && !contexts.gameInfo().isStoreUpdating(); }

std::span<const Hint> Hints() {
    using namespace ViewsLookup;
    using enum FtueActionType;
    namespace Bar = TopBarPanelView;
    static const Hint hints[] = {
        {.Type = XpBar,
         .Popup = PopupAlias::FtueShowXp,
         .View = FtueShowXpPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::XPBar}, {TopBarPanelViewName, Bar::AvatarButton}},
         .IsItsTime = IsLobbyQuiet,
         .IsLesson = true},
        {.Type = CollectButton,
         .Popup = PopupAlias::FtueShowCollect,
         .View = FtueCollectPopupViewName,
         .Things = {{MegaBonusViewName, MegaBonusView::CollectBonusButton}},
         .IsItsTime = CanCollectBonus},
        {.Type = StoreButton,
         .Popup = PopupAlias::FtueShowVirtualItemStore,
         .View = FtueVirtualItemStorePopupViewName,
         .Things = {{TopBarPanelViewName, Bar::ItemsStoreButton}},
         .IsItsTime = CanVisitItemStore,
         .IsLesson = true},
        {.Type = InviteButton,
         .Popup = PopupAlias::FtueInviteFriend,
         .View = FtueInviteFriendPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::FreeCoinsButton}},
         .IsItsTime = IsLobbyQuiet,
         .IsLesson = true},
        {.Type = BuyButton,
         .Popup = PopupAlias::FtueShowBuyButton,
         .View = FtueShowBuyButtonPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::BuyCoins}, {TopBarPanelViewName, Bar::Bankroll}},
         .IsItsTime = CanBuyCoins,
         .IsLesson = true},
    };
    return hints;
}

}  // namespace game
