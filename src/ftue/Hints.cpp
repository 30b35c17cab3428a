/*
 * Holds the table of hints and the conditions that decide when each may show. A row joins a
 * tutorial type to its popup, its view, the controls it points at and one of the functions above
 * the table. HintsFeature asks these functions in every frame, both to open a hint and to keep it
 * open, so they have to stay cheap and must answer from the present state alone. Those for the
 * lobby come first, then those for a match and the popups over it.
 */
#include "ftue/Hints.h"

#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/MegaBonus.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "ftue/FtueItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Quests.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/FtuePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "views/DoubleOfferPopupView.h"
#include "views/FtueAcceptDoubleOfferPopupView.h"
#include "views/FtueCollectPopupView.h"
#include "views/FtueDoubleButtonHighlightPopupView.h"
#include "views/FtueInviteFriendPopupView.h"
#include "views/FtueRematchButtonPopupView.h"
#include "views/FtueShowAgainstTheClockPopupView.h"
#include "views/FtueShowBuyButtonPopupView.h"
#include "views/FtueShowSpinWidgetPopupView.h"
#include "views/FtueShowVaultButtonPopupView.h"
#include "views/FtueShowXpPopupView.h"
#include "views/FtueVirtualItemStorePopupView.h"
#include "views/GameplayScreenForegroundView.h"
#include "views/MegaBonusView.h"
#include "views/TopBarPanelView.h"
#include "views/VaultWidgetView.h"
#include "views/YouLostPopupView.h"
#include "views/YouWonPopupView.h"

namespace game {

// Gives the check the signature that the table needs; the call inside picks the overload for the
// game flow context.
static bool IsLobbyQuiet(Contexts& contexts) { return IsLobbyQuiet(contexts.gameFlow()); }

// Waits for the hint on the XP bar, but an item that doesn't exist counts as not needed and holds
// nothing up. A wheel that is ready rules this hint out, while CanSpinWheel demands one, so the
// two can't hold at the same time.
static bool CanCollectBonus(Contexts& contexts) {
    return IsLobbyQuiet(contexts) && !NeedToShow(contexts.ftue(), FtueActionType::XpBar) &&
           contexts.megaBonus().hasCurrentBonus() && contexts.megaBonus().isReadyToCollect() &&
           !IsReadyToSpinTheWheel(contexts.gameInfo());
}

// If the wheel is ready but its feature is off, neither this nor CanCollectBonus holds.
static bool CanSpinWheel(Contexts& contexts) {
    return IsLobbyQuiet(contexts) && !NeedToShow(contexts.ftue(), FtueActionType::XpBar) &&
           IsSpinWheelFeatureOn(contexts.gameInfo()) && IsReadyToSpinTheWheel(contexts.gameInfo());
}

// Unlike the two above, this doesn't wait for the hint on the XP bar.
static bool HasVault(Contexts& contexts) { return IsLobbyQuiet(contexts) && IsVaultFeatureOn(contexts.gameInfo()); }

static bool CanVisitItemStore(Contexts& contexts) {
    return IsLobbyQuiet(contexts) && !contexts.gameInfo().isVirtualItemsStoreUpdating();
}

/// Who can still play doesn't need any.
static bool MustBuyCoins(Contexts& contexts) {
    if (!IsLobbyQuiet(contexts) || contexts.gameInfo().isStoreUpdating()) return false;
    const PlayerDataEntity& player = PlayerProfile(contexts.playerData());
    const GameInfoEntity* cheapest = GetQuestPreferredLevel(contexts.gameInfo(), 0, 0, player.level().Value);
    // The comparison is strict: with a bet of 100, a player with 100 coins can still play and sees
    // no hint, one with 99 does. Without a level to compare with there is no hint either.
    return cheapest && player.wallet().Coins < cheapest->levelInfo().Bet;
}

/// An open menu lies in the hint's place, and a board against the clock explains the clock first.
static bool CanOfferDouble(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    if (IsAgainstTheClockLocation(gameplay) && NeedToShow(contexts.ftue(), FtueActionType::AgainstTheClock))
        return false;
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    const bool isMenuOpen = gameplay.hasGameMenu() && gameplay.gameMenu().IsOpened;
    // The hint fits just the moment before the player's roll, and not while rolls are automatic.
    // As soon as one of these fails an open hint is closed, and an item of type Gameplay then
    // counts as shown, so a condition that flickers would use it up.
    return !isMenuOpen && IsIn(contexts.gameFlow(), GameState::Gameplay) && MatchIs(gameplay, MatchStatus::Started) &&
           CanDouble(gameplay) && gameplay.doubleInfo().Owner != GameplayPlayerType::Opponent &&
           gameplay.autoRollSettings().Count < 1 && dice && dice->diceDrop().State == DiceDropState::ReadyToDrop;
}

// The offer is itself a popup, so the row sets IsOnPopup; otherwise the offer would count as a
// disturbance and keep its own hint away.
static bool IsDoubleOffered(Contexts& contexts) { return IsShowingNow(contexts.popup(), MatchPopup::DoubleOffer); }

// IsOnPopup skips the general check for other popups, so whatever should come before the rematch
// has to be ruled out here: the popup for a higher bet and quests that are ready to collect.
static bool CanRematch(Contexts& contexts) {
    const auto results = contexts.popup().GetGroup(PopupMatcher::MatchResultPopup()).entities();
    const auto quests = contexts.gameInfo().GetGroup(GameInfoMatcher::QuestInfo()).entities();
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    // Has to stay ahead of results[0], which needs at least one entry. A missing board is let
    // through, as only a known challenge forbids the rematch.
    if (results.size() == 0 || (board && board->IsChallenge)) return false;
    const MatchResultPopupComponent& result = results[0].matchResultPopup();
    return result.CanRematch && !result.IsOppoenentLeft && !result.IsSendingRequest &&
           IsShowingNow(contexts.popup(), {MatchPopup::EndGameYouWon, MatchPopup::YouLost}) &&
           !IsShowingNowOrPending(contexts.popup(), MatchPopup::IncreaseBetPopup) &&
           std::ranges::none_of(quests,
                                [](const GameInfoEntity& quest) { return IsReadyToCollect(quest.questInfo()); });
}

// Holds during the player's own move only, so the pages close when the turn passes, read to the
// end or not.
static bool IsTimeRunning(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    return IsIn(contexts.gameFlow(), GameState::Gameplay) && MatchIs(gameplay, MatchStatus::Started) &&
           IsAgainstTheClockLocation(gameplay) && IsMoveBy(gameplay, GameplayPlayerType::Player);
}

std::span<const Hint> Hints() {
    using namespace ViewsLookup;
    using enum FtueActionType;
    namespace Bar = TopBarPanelView;
    // Rows rely on the defaults of Hint for what they leave out: .2 s of patience, one page, no
    // lesson, not on a popup. Each View must be unique, because a tap on a hint is traced back to
    // its row by the view. When two of the popups show at once, the earlier row is taken for the
    // one on screen. A row without Things, as the last one, opens without looking for a control on
    // the screen.
    static const Hint hints[] = {
        {.Type = XpBar,
         .Popup = FtuePopup::FtueShowXp,
         .View = FtueShowXpPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::XPBar}, {TopBarPanelViewName, Bar::AvatarButton}},
         .IsItsTime = IsLobbyQuiet,
         .IsLesson = true},
        {.Type = CollectButton,
         .Popup = FtuePopup::FtueShowCollect,
         .View = FtueCollectPopupViewName,
         .Things = {{MegaBonusViewName, MegaBonusView::CollectBonusButton}},
         .IsItsTime = CanCollectBonus},
        {.Type = StoreButton,
         .Popup = FtuePopup::FtueShowVirtualItemStore,
         .View = FtueVirtualItemStorePopupViewName,
         .Things = {{TopBarPanelViewName, Bar::ItemsStoreButton}},
         .IsItsTime = CanVisitItemStore,
         .IsLesson = true},
        {.Type = InviteButton,
         .Popup = FtuePopup::FtueInviteFriend,
         .View = FtueInviteFriendPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::FreeCoinsButton}},
         .IsItsTime = IsLobbyQuiet,
         .IsLesson = true},
        {.Type = BuyButton,
         .Popup = FtuePopup::FtueShowBuyButton,
         .View = FtueShowBuyButtonPopupViewName,
         .Things = {{TopBarPanelViewName, Bar::BuyCoins}, {TopBarPanelViewName, Bar::Bankroll}},
         .IsItsTime = MustBuyCoins,
         .IsLesson = true},
        {.Type = VaultButton,
         .Popup = FtuePopup::FtueShowVaultButton,
         .View = FtueShowVaultButtonPopupViewName,
         .Things = {{VaultWidgetViewName, VaultWidgetView::VaultButton}},
         .IsItsTime = HasVault,
         .IsLesson = true,
         .Pages = 2},
        {.Type = SpinWheelWidget,
         .Popup = FtuePopup::FtueShowSpinWidget,
         .View = FtueShowSpinWidgetPopupViewName,
         .Things = {{MegaBonusViewName, MegaBonusView::SpinWheelButton}},
         .IsItsTime = CanSpinWheel},
        {.Type = DoubleButton,
         .Popup = FtuePopup::FtueDoubleButtonPopup,
         .View = FtueDoubleButtonHighlightPopupViewName,
         .Things = {{GameplayScreenForegroundViewName, GameplayScreenForegroundView::DoubleButton}},
         .IsItsTime = CanOfferDouble,
         .Patience = .5f},
        {.Type = AcceptDoubleButton,
         .Popup = FtuePopup::FtueAcceptDoubleOfferPopup,
         .View = FtueAcceptDoubleOfferPopupViewName,
         .Things = {{DoubleOfferPopupViewName, DoubleOfferPopupView::YesButton}},
         .IsItsTime = IsDoubleOffered,
         .IsOnPopup = true,
         .Patience = .5f},
        {.Type = RematchButton,
         .Popup = FtuePopup::FtueRematch,
         .View = FtueRematchButtonPopupViewName,
         .Things = {{YouWonPopupViewName, YouWonPopupView::PlayAgainButton},
                    {YouLostPopupViewName, YouLostPopupView::PlayAgainButton}},
         .IsItsTime = CanRematch,
         .IsOnPopup = true,
         .Patience = 2.25f},
        {.Type = AgainstTheClock,
         .Popup = FtuePopup::FtueAgainstTheClock,
         .View = FtueShowAgainstTheClockPopupViewName,
         .IsItsTime = IsTimeRunning,
         .IsLesson = true,
         .Patience = .5f,
         .Pages = 3},
    };
    // The span and pointers to its rows are kept from frame to frame, so the array must stay alive
    // and in place. Being local and static it is built on the first call, which lets the
    // initializers of other static objects use it at startup.
    return hints;
}

}  // namespace game
