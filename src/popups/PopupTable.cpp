/*
 * Keeps what is fixed about each kind of popup in one table: its layer, its priority and a set of
 * yes-or-no traits packed into bits. Every question goes through one row lookup, which makes up a
 * plain row for an alias that isn't listed. The order functions take the layer and priority from
 * that row, and the predicates test a single bit of it. The layer can be overridden on a popup
 * entity, but the traits depend on the alias alone.
 */
#include "popups/PopupTable.h"

#include <algorithm>
#include <stdexcept>

#include "contexts/Popup.h"
#include "popups/ChallengePopup.h"
#include "popups/EconomyPopup.h"
#include "popups/EventsPopup.h"
#include "popups/FtuePopup.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/ProgressionPopup.h"

namespace game {
namespace {

// Each value is a separate bit, so a row can join several with |. A new trait needs the next free
// power of two, which is 256. The enum is unscoped so that such a sum converts to the plain
// unsigned that a row stores.
enum Traits : unsigned {
    // Popups with this bit are passed over when the code asks whether the player is being asked
    // something or whether a popup is covered.
    News = 1,
    /// A hint of the first match, or one that comes later.
    FirstHint = 2,
    Hint = 4,
    Sale = 8,
    /// The card of a board before the match.
    Pregame = 16,
    /// Shows over a blurred background.
    Blurs = 32,
    /// Of no more use when it has closed.
    Unloaded = 64,
    /// A question with a clock.
    Urgent = 128
};

// The alias is the key and should occur once. The field types are written with game:: because the
// fields have the same names as their types.
struct PopupRow {
    game::PopupAlias PopupAlias;
    game::PopupLayer PopupLayer;
    game::Priority Priority;
    // Zero by default, so a row without traits can end after its priority.
    unsigned Traits = 0;
};

using enum PopupLayer;
using enum Priority;

/// The others are on the default layer with medium priority, and nothing else is true of them. What celebrates and goes
/// by itself lies in front: behind another one it wouldn't be seen.
constexpr PopupRow popupTable[] = {
    {MultiplayerPopup::Matching, DefaultPopup, Medium, Unloaded},
    {MatchPopup::Resign, DefaultPopup, Medium, Unloaded},
    {MatchPopup::EndGameYouWon, Back, High, Unloaded},
    {MatchPopup::DiceSelect, Back, Low},
    {MatchPopup::YouLost, Back, High, Unloaded},
    {MatchPopup::LevelUp, Generic, High},
    {LobbyPopup::LevelUnlocked, Back, Low},
    {EconomyPopup::VirtualItemsStore, DefaultPopup, Medium, Unloaded},
    {EconomyPopup::UseVirtualItem, Back, Low},
    {GamePopup::Waiting, Top, High},
    {EconomyPopup::Store, Top, Low},
    {EconomyPopup::PurchaseResult, Top, High, Unloaded},
    {EconomyPopup::SpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {EconomyPopup::DynamicSpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {EconomyPopup::ExtendedSpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {MatchPopup::DoubleOffer, Top, High, Unloaded | Urgent},
    {MatchPopup::DoubleOfferTimer, Top, High, Unloaded},
    {EconomyPopup::SpinWheel, DefaultPopup, Medium, Unloaded},
    {LobbyPopup::Welcome, DefaultPopup, Medium, Unloaded},
    {GamePopup::Generic, Back, High},
    {MatchPopup::DoubleOrNothingDice, DefaultPopup, Medium, Unloaded},
    {MatchPopup::DoubleOrNothingOffer, DefaultPopup, Medium, Unloaded},
    {MatchPopup::DoubleOrNothingResult, DefaultPopup, Medium, Unloaded},
    {MinigamesPopup::MiniGames, DefaultPopup, Medium, Blurs | Unloaded},
    {FtuePopup::FtueClickToRoll, Back, Low, FirstHint | Unloaded},
    {FtuePopup::FtueFirstMove, Back, Low, FirstHint | Unloaded},
    {FtuePopup::FtueShowXp, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueShowCollect, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueShowSpinWidget, DefaultPopup, Medium, Hint | Unloaded},
    {FtuePopup::FtueSpinWheelDaysInARow, Top, Low, Hint | Unloaded},
    {FtuePopup::FtueSpinWheelInviteFriends, Top, Low, Hint | Unloaded},
    {FtuePopup::FtueSpinWheelCollectBonus, Top, Low, Hint | Unloaded},
    {FtuePopup::FtueRematch, Top, Low, Hint | Unloaded},
    {FtuePopup::FtueShowVirtualItemStore, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueInviteFriend, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueShowBuyButton, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueShowVaultButton, DefaultPopup, Medium, Hint | Unloaded},
    {FtuePopup::FtueShowBuyMoreCoins, DefaultPopup, Medium, Hint | Unloaded},
    {FtuePopup::FtueSecondMove, Back, Low, FirstHint | Unloaded},
    {FtuePopup::FtueOpponentsTurn, Back, Low, FirstHint | Unloaded},
    {FtuePopup::FtueAgainstTheClock, DefaultPopup, Medium, Hint | Unloaded},
    {MinigamesPopup::BigWin, Top, High},
    {EconomyPopup::OutOfCoins, Top, High},
    {PlatformPopup::SessionExpired, Top, High},
    {MinigamesPopup::ReuletteWinResult, Top, High},
    {MinigamesPopup::MinigamesUnlock, DefaultPopup, Medium, Unloaded},
    {MinigamesPopup::FreeSpins, Top, High},
    {PlatformPopup::Reconnection, Higher, High},
    {PlatformPopup::ConnectionLost, Higher, High},
    {ProgressionPopup::QuestProgress, Higher, High, News},
    {ProgressionPopup::TimedQuestProgress, Higher, High, News},
    {ProgressionPopup::QuestsPopup, Back, Low, Blurs},
    {ProgressionPopup::QuestsCollectPopup, Top, Low},
    {PlatformPopup::Coupon, DefaultPopup, Medium, Unloaded},
    {PlatformPopup::SwitchSessionPopup, Higher, High},
    {LobbyPopup::BoardDescriptionPopup, Back, Low, Pregame},
    {LobbyPopup::DoublingCubeUnlockPopup, Back, Low, Unloaded},
    {FtuePopup::FtueDoubleButtonPopup, Back, Low, Hint | Unloaded},
    {FtuePopup::FtueAcceptDoubleOfferPopup, Higher, Low, Hint | Unloaded},
    {EventsPopup::CheckersPopup, Back, Low, Unloaded},
    {PlatformPopup::RateUsSubmitPopup, Top, High, Unloaded},
    {PlatformPopup::RateUsFeedbackPopup, Top, High, Unloaded},
    {PlatformPopup::RateUsRatePopup, Top, High, Unloaded},
    {PlatformPopup::RateUsCollectPopup, Top, High, Unloaded},
    {LobbyPopup::JackpotInfo, Back, Low, Unloaded},
    {LobbyPopup::JackpotWinnerPopup, Back, Low, News | Unloaded},
    {LobbyPopup::YouWonJackpotPopup, Generic, Low, Unloaded},
    {EconomyPopup::VaultPopup, DefaultPopup, Medium, Blurs},
    {EconomyPopup::VaultProgress, Higher, High, News},
    {ChallengePopup::ChallengeCompleted, DefaultPopup, Medium, Unloaded},
    {ChallengePopup::ChallengeTooltip, Back, Low},
    {PlatformPopup::FbConnection, Back, Low},
    {MatchPopup::DoubleOfferAcceptResponse, DefaultPopup, High, Unloaded},
    {MatchPopup::DoubleOfferDeclineResponse, DefaultPopup, High, Unloaded},
    {EventsPopup::BreakTheBoardProgress, Higher, High, News | Unloaded},
    {EventsPopup::BtbPromotionEnd, Back, Low},
    {EventsPopup::BtbBenchmarkCompleted, Top, High, Unloaded},
    {EventsPopup::BtbPregamePopup, Back, Low, Pregame},
    {ProgressionPopup::AchievementsPregamePopup, Back, Low, Pregame},
    {ProgressionPopup::AchievementProgress, Higher, High, News | Unloaded},
    {ProgressionPopup::VirtualItemAchieved, Higher, High},
    {PlatformPopup::SelectAccountPopup, Higher, High},
    {LobbyPopup::CollectRewardPopup, Top, High},
    {LobbyPopup::AdsCollectRewardPopup, Top, High},
    {LobbyPopup::HowToPlay, DefaultPopup, Medium, Unloaded},
    {MatchPopup::PlayerStatsWidget, DefaultPopup, Medium, Unloaded},
    {MultiplayerPopup::PvFBoardDescriptionPopup, Back, Low, Pregame},
    {GamePopup::TwoButtonsPopup, Top, High},
    {GamePopup::OneButtonPopup, Top, High},
    {MultiplayerPopup::MessageChat, DefaultPopup, Medium, Unloaded},
    {ProgressionPopup::TimedQuestsCollectPopup, Top, Low},
    {EventsPopup::HeistCollectDynamitePopup, Higher, High, News},
    {EventsPopup::MinigameItemProgressPopup, Higher, High, News},
    {GamePopup::Preloader, DefaultPopup, Medium, Blurs},
};

// Goes through the rows in order and returns a copy of the first match. The made-up row has no
// traits, so every predicate is false for an unlisted alias. A popup that must be unloaded on
// closing therefore needs a row even if its layer and priority are the common ones, as Resign
// shows.
PopupRow Find(PopupAlias alias) {
    const auto row = std::ranges::find(popupTable, alias, &PopupRow::PopupAlias);
    return row != std::end(popupTable) ? *row : PopupRow{alias, DefaultPopup, Medium};
}

// DoubleOffer has Unloaded | Urgent, which is 64 + 128 = 192. Testing Urgent gives 192 & 128 = 128
// and so true, while testing News gives 192 & 1 = 0 and so false.
bool Has(PopupAlias alias, Traits trait) { return Find(alias).Traits & trait; }

}  // namespace

// Passes on the row without its traits. LevelUp gives the layer Generic with High; that layer is
// not to be confused with the alias GamePopup::Generic, which itself lies on Back.
PopupOrderInfo GetDefaultPopupOrderInfo(PopupAlias alias) {
    const PopupRow row = Find(alias);
    return {alias, row.PopupLayer, row.Priority};
}

PopupOrderInfo GetOverridedPopupOrderInfo(const PopupEntity& popup) {
    // Without a request there is no alias to look up, and the entity can't be given an order at
    // all.
    if (!popup.hasPopupRequest()) throw std::runtime_error("Popup entity do not have 'PopupRequest' component");
    PopupOrderInfo order = GetDefaultPopupOrderInfo(popup.popupRequest().Alias);
    // Replaces the layer and keeps the priority. SpinWheel requested on Top is ranked there with
    // Medium, its own priority, whatever its new neighbours have.
    if (popup.hasPopupOverrideLayer()) order.PopupLayer = popup.popupOverrideLayer().Layer;
    return order;
}

// Being on the layer Higher doesn't make a popup news. VirtualItemAchieved has the same layer and
// priority as QuestProgress but lacks the bit, so it counts as something the player is asked.
bool IsNews(PopupAlias alias) { return Has(alias, News); }

// DoubleOffer is the one row with this bit; DoubleOfferTimer doesn't have it.
bool IsUrgent(PopupAlias alias) { return Has(alias, Urgent); }

// Narrower than its name: it holds for FtueClickToRoll, FtueFirstMove, FtueSecondMove and
// FtueOpponentsTurn. KillAllPopups spares just these, so moving a hint to or from this trait
// changes what survives there.
bool IsFtue(PopupAlias alias) { return Has(alias, FirstHint); }

// No row has both kinds of hint, so this is false wherever IsFtue is true. To ask about hints of
// either kind, call both.
bool IsTutorial(PopupAlias alias) { return Has(alias, Hint); }

bool IsSpecialSale(PopupAlias alias) { return Has(alias, Sale); }

// Includes the friends' table, PvFBoardDescriptionPopup. Use IsBoardCard where that one must not
// count.
bool IsPregamePopup(PopupAlias alias) { return Has(alias, Pregame); }

// BoardDescriptionPopup, BtbPregamePopup and AchievementsPregamePopup remain. The exception is by
// name, so a new row with Pregame becomes a board card by itself and then counts in IsBoardChosen.
bool IsBoardCard(PopupAlias alias) {
    return IsPregamePopup(alias) && alias != MultiplayerPopup::PvFBoardDescriptionPopup;
}

bool IsBackBlured(PopupAlias alias) { return Has(alias, Blurs); }

// Depends on the trait and not on the layer: YouLost is unloaded, while DiceSelect on the same
// layer is not.
bool IsUnloadedWhenClosed(PopupAlias alias) { return Has(alias, Unloaded); }

}  // namespace game
