/*
 * Gathers the fixed numbers, names and lists that the game's parts share, in one namespace for
 * each part. The values are inline constexpr, so files that include this header share one
 * definition and can use them at compile time. The popup lists are independent of each other:
 * MiniGames stands in both the blurred ones and those to unload, QuestsPopup just in the first.
 * Some lookups are merely declared here and need a definition elsewhere.
 */
#pragma once

#include "backend/NotificationType.h"
#include "backend/Priority.h"
#include "backend/RateUsEvent.h"
#include "popups/PopupAlias.h"
#include "popups/PopupLayer.h"
#include "ui/BubbleAlias.h"
#include "util/TimeSpan.h"

namespace game {

class PopupEntity;

/// Where a popup is drawn, and its rank among those that wait for the same layer.
struct PopupOrderInfo {
    // The types are written with game:: because each member has the name of its type, which it
    // hides inside the struct. Without the qualifier the name would change its meaning within the
    // class.
    game::PopupAlias PopupAlias;
    game::PopupLayer PopupLayer;
    game::Priority Priority;
};

}  // namespace game

/// Fixed values of the game.
namespace game::Consts {

namespace Popups {

// A TimeSpan carries its unit, so these can't be mistaken for milliseconds. The plain float
// durations further down don't have that protection.
inline constexpr TimeSpan UseItemAnimationDuration = TimeSpan::FromSeconds(3);
inline constexpr TimeSpan GenericPopupShowDuration = TimeSpan::FromSeconds(1);

/// Shown over a blurred background.
inline constexpr PopupAlias BackBluredPopups[] = {PopupAlias::QuestsPopup, PopupAlias::VaultPopup,
                                                  PopupAlias::MiniGames, PopupAlias::Preloader};

/// Their assets are released when they are hidden.
// clang-format off
inline constexpr PopupAlias PopupsToUnload[] = {
    PopupAlias::Matching, PopupAlias::Resign, PopupAlias::EndGameYouWon, PopupAlias::YouLost,
    PopupAlias::VirtualItemsStore, PopupAlias::PurchaseResult, PopupAlias::SpecialSale,
    PopupAlias::DynamicSpecialSale, PopupAlias::ExtendedSpecialSale, PopupAlias::DoubleOffer,
    PopupAlias::DoubleOfferTimer, PopupAlias::SpinWheel, PopupAlias::Welcome, PopupAlias::DoubleOrNothingDice,
    PopupAlias::DoubleOrNothingOffer, PopupAlias::DoubleOrNothingResult, PopupAlias::MiniGames,
    PopupAlias::FtueClickToRoll, PopupAlias::FtueFirstMove, PopupAlias::FtueShowXp, PopupAlias::FtueShowCollect,
    PopupAlias::FtueShowSpinWidget, PopupAlias::FtueSpinWheelDaysInARow, PopupAlias::FtueSpinWheelInviteFriends,
    PopupAlias::FtueSpinWheelCollectBonus, PopupAlias::FtueRematch, PopupAlias::FtueShowVirtualItemStore,
    PopupAlias::FtueInviteFriend, PopupAlias::FtueShowBuyButton, PopupAlias::FtueShowVaultButton,
    PopupAlias::FtueShowBuyMoreCoins, PopupAlias::FtueSecondMove, PopupAlias::FtueOpponentsTurn,
    PopupAlias::FtueAgainstTheClock, PopupAlias::MinigamesUnlock, PopupAlias::Coupon,
    PopupAlias::DoublingCubeUnlockPopup, PopupAlias::FtueDoubleButtonPopup, PopupAlias::FtueAcceptDoubleOfferPopup,
    PopupAlias::CheckersPopup, PopupAlias::RateUsSubmitPopup, PopupAlias::RateUsFeedbackPopup,
    PopupAlias::RateUsRatePopup, PopupAlias::RateUsCollectPopup, PopupAlias::JackpotInfo,
    PopupAlias::JackpotWinnerPopup, PopupAlias::YouWonJackpotPopup, PopupAlias::ChallengeCompleted,
    PopupAlias::DoubleOfferAcceptResponse, PopupAlias::DoubleOfferDeclineResponse,
    PopupAlias::BreakTheBoardProgress, PopupAlias::BtbBenchmarkCompleted, PopupAlias::AchievementProgress,
    PopupAlias::HowToPlay, PopupAlias::PlayerStatsWidget, PopupAlias::MessageChat
};
// clang-format on

PopupOrderInfo GetDefaultPopupOrderInfo(PopupAlias alias);
/// With the layer that the popup was requested on.
PopupOrderInfo GetOverridedPopupOrderInfo(const PopupEntity& popup);
bool IsBackBlured(PopupAlias alias);

}  // namespace Popups

namespace Bubbles {
// Lives in its own namespace and is a different function from game::GetBubbleAlias, although both
// take and return the same types. Inside this namespace the unqualified name means this one.
BubbleAlias GetBubbleAlias(NotificationType notification);
}

namespace Gameplay {

inline constexpr int AutoRollTimes = 10;
// FromSeconds takes fractions too: 0.5 is half a second.
inline constexpr TimeSpan ShowDiceSelectDelay = TimeSpan::FromSeconds(0.5);
inline constexpr TimeSpan DoneButtonMinAutoMoveDuration = TimeSpan::FromSeconds(5);
inline constexpr TimeSpan AutoPassAutoCompleteDelay = TimeSpan::FromSeconds(1);
inline constexpr TimeSpan DoneButtonAutoCompleteDelay = TimeSpan::FromSeconds(3);
inline constexpr TimeSpan AutoPassMoveDelay = TimeSpan::FromSeconds(1);
inline constexpr TimeSpan AutoPassStartDelay = TimeSpan::FromSeconds(2);

namespace Menu {
// There are four names, as there are four combinations of the two flags that
// GetToggleAnimatorTriggerName takes. They are plain text, so a mistyped letter still compiles but
// names another trigger.
inline constexpr char MenuToggleForceOnParamName[] = "ForceOn";
inline constexpr char MenuToggleForceOffParamName[] = "ForceOff";
inline constexpr char MenuToggleOnParamName[] = "SwitchToOn";
inline constexpr char MenuToleOffParamName[] = "SwitchToOff";
/// The trigger that brings a toggle's animator to its state, at once if forced.
const char* GetToggleAnimatorTriggerName(bool isEnabled, bool isForce);
}  // namespace Menu

namespace DicesSelect {
// Also matched as text. There are three names here for two flags, so isHiding and isUp don't map
// one to one onto them.
inline constexpr char ShowUpPopupParamName[] = "ShowUp";
inline constexpr char ShowDownPopupParamName[] = "ShowDown";
inline constexpr char HidePopupParamName[] = "Hide";
const char* GetAnimationTriggerName(bool isHiding, bool isUp);
}  // namespace DicesSelect

}  // namespace Gameplay

namespace RateUs {
/// The events that open the popup with the stars.
inline constexpr RateUsEvent SupportedRateUsEvents[] = {RateUsEvent::FirstPurchase, RateUsEvent::WinsGamesInARow};
}  // namespace RateUs

namespace Url {
inline constexpr char GooglePlayLoginUrl[] = "";
}

namespace Lobby {
inline constexpr float CoinsAnimationDuration = 1;
}

namespace TimedQuests {
// A plain number, without a unit in its type; code that uses it must not mix it with a TimeSpan
// unconverted.
inline constexpr float CardsSlideForTopQuestDuration = 0.2f;
inline constexpr float ProgressAnimDuration = 1;
inline constexpr char DailyTabName[] = "daily";
inline constexpr char WeeklyTabName[] = "weekly";
}  // namespace TimedQuests

namespace LuckyHeist {
inline constexpr float WidgetProgressAnimTime = 1;
inline constexpr float FlyDynamiteAnimTime = 0.66f;
}  // namespace LuckyHeist

namespace Bundles {
// The slashes on both sides make it fit a whole folder name: "a/permanent/b" contains it,
// "a/permanent-old/b" doesn't.
inline constexpr char PermanentPath[] = "/permanent/";
}

namespace Challenge {
inline constexpr float FlyVICollectItemTtme = 1;
}

namespace BlackJack {
inline constexpr int MinBetAbs = 100;
// In blackjack a hand above 21 is lost, so this is also the highest total that counts.
inline constexpr int WinValue = 21;
}  // namespace BlackJack

}  // namespace game::Consts
