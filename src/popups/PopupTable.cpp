#include "popups/PopupTable.h"

#include <algorithm>
#include <stdexcept>

#include "contexts/Popup.h"
#include "popups/PopupAlias.h"

namespace game {
namespace {

enum Traits : unsigned {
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
    Unloaded = 64
};

struct PopupRow {
    game::PopupAlias PopupAlias;
    game::PopupLayer PopupLayer;
    game::Priority Priority;
    unsigned Traits = 0;
};

using enum PopupLayer;
using enum Priority;

/// The others are on the default layer with medium priority, and nothing else is true of them.
constexpr PopupRow popupTable[] = {
    {PopupAlias::Matching, DefaultPopup, Medium, Unloaded},
    {PopupAlias::Resign, DefaultPopup, Medium, Unloaded},
    {PopupAlias::EndGameYouWon, Back, High, Unloaded},
    {PopupAlias::DiceSelect, Back, Low},
    {PopupAlias::YouLost, Back, High, Unloaded},
    {PopupAlias::LevelUp, Back, High},
    {PopupAlias::LevelUnlocked, Back, Low},
    {PopupAlias::VirtualItemsStore, DefaultPopup, Medium, Unloaded},
    {PopupAlias::UseVirtualItem, Back, Low},
    {PopupAlias::Waiting, Top, High},
    {PopupAlias::Store, Top, Low},
    {PopupAlias::PurchaseResult, Top, High, Unloaded},
    {PopupAlias::SpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {PopupAlias::DynamicSpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {PopupAlias::ExtendedSpecialSale, DefaultPopup, Medium, Sale | Unloaded},
    {PopupAlias::DoubleOffer, Top, High, Unloaded},
    {PopupAlias::DoubleOfferTimer, Top, High, Unloaded},
    {PopupAlias::SpinWheel, DefaultPopup, Medium, Unloaded},
    {PopupAlias::Welcome, DefaultPopup, Medium, Unloaded},
    {PopupAlias::Generic, Back, High},
    {PopupAlias::DoubleOrNothingDice, DefaultPopup, Medium, Unloaded},
    {PopupAlias::DoubleOrNothingOffer, DefaultPopup, Medium, Unloaded},
    {PopupAlias::DoubleOrNothingResult, DefaultPopup, Medium, Unloaded},
    {PopupAlias::MiniGames, DefaultPopup, Medium, Blurs | Unloaded},
    {PopupAlias::FtueClickToRoll, Back, Low, FirstHint | Unloaded},
    {PopupAlias::FtueFirstMove, Back, Low, FirstHint | Unloaded},
    {PopupAlias::FtueShowXp, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueShowCollect, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueShowSpinWidget, DefaultPopup, Medium, Hint | Unloaded},
    {PopupAlias::FtueSpinWheelDaysInARow, Top, Low, Hint | Unloaded},
    {PopupAlias::FtueSpinWheelInviteFriends, Top, Low, Hint | Unloaded},
    {PopupAlias::FtueSpinWheelCollectBonus, Top, Low, Hint | Unloaded},
    {PopupAlias::FtueRematch, Top, Low, Hint | Unloaded},
    {PopupAlias::FtueShowVirtualItemStore, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueInviteFriend, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueShowBuyButton, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueShowVaultButton, DefaultPopup, Medium, Hint | Unloaded},
    {PopupAlias::FtueShowBuyMoreCoins, DefaultPopup, Medium, Hint | Unloaded},
    {PopupAlias::FtueSecondMove, Back, Low, FirstHint | Unloaded},
    {PopupAlias::FtueOpponentsTurn, Back, Low, FirstHint | Unloaded},
    {PopupAlias::FtueAgainstTheClock, DefaultPopup, Medium, Hint | Unloaded},
    {PopupAlias::BigWin, Top, High},
    {PopupAlias::OutOfCoins, Top, High},
    {PopupAlias::SessionExpired, Top, High},
    {PopupAlias::ReuletteWinResult, Top, High},
    {PopupAlias::MinigamesUnlock, DefaultPopup, Medium, Unloaded},
    {PopupAlias::FreeSpins, Top, High},
    {PopupAlias::Reconnection, Higher, High},
    {PopupAlias::ConnectionLost, Higher, High},
    {PopupAlias::QuestProgress, Higher, High, News},
    {PopupAlias::TimedQuestProgress, Higher, High, News},
    {PopupAlias::QuestsPopup, Back, Low, Blurs},
    {PopupAlias::QuestsCollectPopup, Top, Low},
    {PopupAlias::Coupon, DefaultPopup, Medium, Unloaded},
    {PopupAlias::SwitchSessionPopup, Higher, High},
    {PopupAlias::BoardDescriptionPopup, Back, Low, Pregame},
    {PopupAlias::DoublingCubeUnlockPopup, Back, Low, Unloaded},
    {PopupAlias::FtueDoubleButtonPopup, Back, Low, Hint | Unloaded},
    {PopupAlias::FtueAcceptDoubleOfferPopup, Higher, Low, Hint | Unloaded},
    {PopupAlias::CheckersPopup, Back, Low, Unloaded},
    {PopupAlias::RateUsSubmitPopup, Top, High, Unloaded},
    {PopupAlias::RateUsFeedbackPopup, Top, High, Unloaded},
    {PopupAlias::RateUsRatePopup, Top, High, Unloaded},
    {PopupAlias::RateUsCollectPopup, Top, High, Unloaded},
    {PopupAlias::JackpotInfo, Back, Low, Unloaded},
    {PopupAlias::JackpotWinnerPopup, Back, Low, News | Unloaded},
    {PopupAlias::YouWonJackpotPopup, Back, Low, Unloaded},
    {PopupAlias::VaultPopup, DefaultPopup, Medium, Blurs},
    {PopupAlias::VaultProgress, Higher, High, News},
    {PopupAlias::ChallengeCompleted, DefaultPopup, Medium, Unloaded},
    {PopupAlias::ChallengeTooltip, Back, Low},
    {PopupAlias::FbConnection, Back, Low},
    {PopupAlias::DoubleOfferAcceptResponse, DefaultPopup, High, Unloaded},
    {PopupAlias::DoubleOfferDeclineResponse, DefaultPopup, High, Unloaded},
    {PopupAlias::BreakTheBoardProgress, Higher, High, News | Unloaded},
    {PopupAlias::BtbPromotionEnd, Back, Low},
    {PopupAlias::BtbBenchmarkCompleted, Top, High, Unloaded},
    {PopupAlias::BtbPregamePopup, Back, Low, Pregame},
    {PopupAlias::AchievementsPregamePopup, Back, Low, Pregame},
    {PopupAlias::AchievementProgress, Higher, High, News | Unloaded},
    {PopupAlias::VirtualItemAchieved, Higher, High},
    {PopupAlias::SelectAccountPopup, Higher, High},
    {PopupAlias::CollectRewardPopup, Top, High},
    {PopupAlias::AdsCollectRewardPopup, Top, High},
    {PopupAlias::HowToPlay, DefaultPopup, Medium, Unloaded},
    {PopupAlias::PlayerStatsWidget, DefaultPopup, Medium, Unloaded},
    {PopupAlias::PvFBoardDescriptionPopup, Back, Low, Pregame},
    {PopupAlias::TwoButtonsPopup, Top, High},
    {PopupAlias::OneButtonPopup, Top, High},
    {PopupAlias::MessageChat, DefaultPopup, Medium, Unloaded},
    {PopupAlias::TimedQuestsCollectPopup, Top, Low},
    {PopupAlias::HeistCollectDynamitePopup, Higher, High, News},
    {PopupAlias::MinigameItemProgressPopup, Higher, High, News},
    {PopupAlias::Preloader, DefaultPopup, Medium, Blurs},
};

PopupRow Find(PopupAlias alias) {
    const auto row = std::ranges::find(popupTable, alias, &PopupRow::PopupAlias);
    return row != std::end(popupTable) ? *row : PopupRow{alias, DefaultPopup, Medium};
}

bool Has(PopupAlias alias, Traits trait) { return Find(alias).Traits & trait; }

}  // namespace

PopupOrderInfo GetDefaultPopupOrderInfo(PopupAlias alias) {
    const PopupRow row = Find(alias);
    return {alias, row.PopupLayer, row.Priority};
}

PopupOrderInfo GetOverridedPopupOrderInfo(const PopupEntity& popup) {
    if (!popup.hasPopupRequest()) throw std::runtime_error("Popup entity do not have 'PopupRequest' component");
    PopupOrderInfo order = GetDefaultPopupOrderInfo(popup.popupRequest().Alias);
    if (popup.hasPopupOverrideLayer()) order.PopupLayer = popup.popupOverrideLayer().Layer;
    return order;
}

bool IsNews(PopupAlias alias) { return Has(alias, News); }

bool IsFtue(PopupAlias alias) { return Has(alias, FirstHint); }

bool IsTutorial(PopupAlias alias) { return Has(alias, Hint); }

bool IsSpecialSale(PopupAlias alias) { return Has(alias, Sale); }

bool IsPregamePopup(PopupAlias alias) { return Has(alias, Pregame); }

bool IsBackBlured(PopupAlias alias) { return Has(alias, Blurs); }

bool IsUnloadedWhenClosed(PopupAlias alias) { return Has(alias, Unloaded); }

}  // namespace game
