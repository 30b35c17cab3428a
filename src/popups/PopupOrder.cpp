/*
 * Works out the layer and the priority of a popup. A constant table keyed by alias lists the
 * popups that differ from the common case, and a lookup builds the common answer for an alias
 * without a row. For a live popup entity the second function starts from that lookup and then lets
 * a layer stored on the entity replace the one from the table. Nothing here changes an entity or
 * keeps state, so the same alias and components give the same answer.
 */
#include "popups/PopupOrder.h"

#include <algorithm>
#include <stdexcept>

#include "contexts/Popup.h"

namespace game {

/// The others are on the default layer with medium priority.
static constexpr PopupOrderInfo popupOrders[] = {
    {PopupAlias::EndGameYouWon, PopupLayer::Back, Priority::High},
    {PopupAlias::YouLost, PopupLayer::Back, Priority::High},
    {PopupAlias::LevelUp, PopupLayer::Back, Priority::High},
    {PopupAlias::Generic, PopupLayer::Back, Priority::High},
    {PopupAlias::DiceSelect, PopupLayer::Back, Priority::Low},
    {PopupAlias::LevelUnlocked, PopupLayer::Back, Priority::Low},
    {PopupAlias::UseVirtualItem, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueClickToRoll, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueFirstMove, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueShowXp, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueShowCollect, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueShowVirtualItemStore, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueInviteFriend, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueShowBuyButton, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueSecondMove, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueOpponentsTurn, PopupLayer::Back, Priority::Low},
    {PopupAlias::QuestsPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::BoardDescriptionPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::DoublingCubeUnlockPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::FtueDoubleButtonPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::CheckersPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::JackpotInfo, PopupLayer::Back, Priority::Low},
    {PopupAlias::JackpotWinnerPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::YouWonJackpotPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::ChallengeTooltip, PopupLayer::Back, Priority::Low},
    {PopupAlias::FbConnection, PopupLayer::Back, Priority::Low},
    {PopupAlias::BtbPromotionEnd, PopupLayer::Back, Priority::Low},
    {PopupAlias::BtbPregamePopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::AchievementsPregamePopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::PvFBoardDescriptionPopup, PopupLayer::Back, Priority::Low},
    {PopupAlias::Waiting, PopupLayer::Top, Priority::High},
    {PopupAlias::PurchaseResult, PopupLayer::Top, Priority::High},
    {PopupAlias::DoubleOffer, PopupLayer::Top, Priority::High},
    {PopupAlias::DoubleOfferTimer, PopupLayer::Top, Priority::High},
    {PopupAlias::BigWin, PopupLayer::Top, Priority::High},
    {PopupAlias::OutOfCoins, PopupLayer::Top, Priority::High},
    {PopupAlias::SessionExpired, PopupLayer::Top, Priority::High},
    {PopupAlias::ReuletteWinResult, PopupLayer::Top, Priority::High},
    {PopupAlias::FreeSpins, PopupLayer::Top, Priority::High},
    {PopupAlias::RateUsSubmitPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::RateUsFeedbackPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::RateUsRatePopup, PopupLayer::Top, Priority::High},
    {PopupAlias::RateUsCollectPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::BtbBenchmarkCompleted, PopupLayer::Top, Priority::High},
    {PopupAlias::CollectRewardPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::AdsCollectRewardPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::TwoButtonsPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::OneButtonPopup, PopupLayer::Top, Priority::High},
    {PopupAlias::Store, PopupLayer::Top, Priority::Low},
    {PopupAlias::FtueSpinWheelDaysInARow, PopupLayer::Top, Priority::Low},
    {PopupAlias::FtueSpinWheelInviteFriends, PopupLayer::Top, Priority::Low},
    {PopupAlias::FtueSpinWheelCollectBonus, PopupLayer::Top, Priority::Low},
    {PopupAlias::FtueRematch, PopupLayer::Top, Priority::Low},
    {PopupAlias::QuestsCollectPopup, PopupLayer::Top, Priority::Low},
    {PopupAlias::TimedQuestsCollectPopup, PopupLayer::Top, Priority::Low},
    {PopupAlias::Reconnection, PopupLayer::Higher, Priority::High},
    {PopupAlias::ConnectionLost, PopupLayer::Higher, Priority::High},
    {PopupAlias::QuestProgress, PopupLayer::Higher, Priority::High},
    {PopupAlias::TimedQuestProgress, PopupLayer::Higher, Priority::High},
    {PopupAlias::SwitchSessionPopup, PopupLayer::Higher, Priority::High},
    {PopupAlias::VaultProgress, PopupLayer::Higher, Priority::High},
    {PopupAlias::BreakTheBoardProgress, PopupLayer::Higher, Priority::High},
    {PopupAlias::AchievementProgress, PopupLayer::Higher, Priority::High},
    {PopupAlias::VirtualItemAchieved, PopupLayer::Higher, Priority::High},
    {PopupAlias::MinigameItemProgressPopup, PopupLayer::Higher, Priority::High},
    {PopupAlias::HeistCollectDynamitePopup, PopupLayer::Higher, Priority::High},
    {PopupAlias::SelectAccountPopup, PopupLayer::Higher, Priority::High},
    {PopupAlias::FtueAcceptDoubleOfferPopup, PopupLayer::Higher, Priority::Low},
    {PopupAlias::DoubleOfferAcceptResponse, PopupLayer::DefaultPopup, Priority::High},
    {PopupAlias::DoubleOfferDeclineResponse, PopupLayer::DefaultPopup, Priority::High},
};

// Any alias gets an answer, so a new popup needs a row only when it should differ from the default
// layer and medium priority. DiceSelect, for one, has a row and gives Back with Low.
PopupOrderInfo GetDefaultPopupOrderInfo(PopupAlias alias) {
    // The projection compares the alias field of each row with the argument. The scan runs from
    // the top and stops at the first match, so a second row for the same alias would have no
    // effect.
    const auto order = std::ranges::find(popupOrders, alias, &PopupOrderInfo::PopupAlias);
    // The end of the table must be ruled out before the row is read. The fallback carries the
    // alias that was asked for, so callers can rely on that field in both cases.
    return order != std::end(popupOrders) ? *order : PopupOrderInfo{alias, PopupLayer::DefaultPopup, Priority::Medium};
}

// The override touches the layer alone. If a popup for Store is requested with the layer Higher,
// the result is Store, Higher, Low: the priority still comes from its row, so it ranks low among
// those that wait for Higher.
PopupOrderInfo GetOverridedPopupOrderInfo(const PopupEntity& popup) {
    // An entity without a request has no alias to look up, so this is treated as a caller's
    // mistake and throws. Check for the component first where an entity may have lost it.
    if (!popup.hasPopupRequest()) throw std::runtime_error("Popup entity do not have 'PopupRequest' component");
    // This is a copy of the row, so the change below stays with this one popup and the shared
    // table is left as it was.
    PopupOrderInfo order = GetDefaultPopupOrderInfo(popup.popupRequest().Alias);
    // The component is optional. Without it the layer from the table stands.
    if (popup.hasPopupOverrideLayer()) order.PopupLayer = popup.popupOverrideLayer().Layer;
    return order;
}

}  // namespace game
