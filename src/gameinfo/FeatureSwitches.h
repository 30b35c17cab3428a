/*
 * Gives the server's feature flags names that can be called like functions. Each switch is a
 * constant object that holds only a pointer to a member of Ftrs; a call passes the game info
 * context, fetches the current record through FindFeatures and reads that member's flag. The
 * switches hold no state of the player, so they can be shared by all code and asked at any time.
 * Conditions that need more than one flag, or another record, are ordinary functions at the end.
 */
#pragma once

#include "backend/records/Ftrs.h"

/// What the server has switched on for this player. Everything is off until the configuration has come.
namespace game {

class GameInfoContext;
struct ConfigSignature;

/// Null until the configuration has come.
const ConfigSignature* FindConfig(GameInfoContext& gameInfo);
// Also null when the configuration has come without this record, so a caller has to test the
// result even after FindConfig has succeeded.
const Ftrs* FindFeatures(GameInfoContext& gameInfo);

/// Asks the newest configuration each time: if (IsQuestsFeatureOn(contexts.gameInfo())) ...
template <class TFeature>
class FeatureSwitch {
public:
    // TFeature is deduced from the member that is passed, so the switches below needn't name it
    // even though the members may have different types. Being constexpr, they are ready before any
    // code runs, whatever the order of initialization.
    constexpr explicit FeatureSwitch(TFeature Ftrs::*feature) : _feature(feature) {}
    bool operator()(GameInfoContext& gameInfo) const {
        const Ftrs* features = FindFeatures(gameInfo);
        // Without the record the test stops here and gives false. Otherwise the member pointer
        // picks one feature out of the record, and its E decides; a type without E wouldn't
        // compile.
        return features && (features->*_feature).E;
    }

private:
    TFeature Ftrs::*_feature;
};

// Inline gives the whole program one object for each switch, although many source files include
// this header. A new switch needs a member in Ftrs and one such line.
inline constexpr FeatureSwitch IsDynamicSpecialSaleFeatureOn(&Ftrs::DynamicSpecialSale);
inline constexpr FeatureSwitch IsLocalizedPriceFeatureOn(&Ftrs::Localizedcurrencies);
inline constexpr FeatureSwitch IsBackgammonTutorialFeatureOn(&Ftrs::BackgammonTutorial);
inline constexpr FeatureSwitch IsEndMatchHighlightFeatureOn(&Ftrs::Endmatchhighlight);
inline constexpr FeatureSwitch IsEmojiChatFeatureOn(&Ftrs::EmojiChat);
inline constexpr FeatureSwitch IsCustomEmojiChatFeatureOn(&Ftrs::CustomEmojiChat);
inline constexpr FeatureSwitch IsCheckerFeatureOn(&Ftrs::Checkers);
inline constexpr FeatureSwitch IsChallengeFeatureOn(&Ftrs::ChallengeFeature);
inline constexpr FeatureSwitch IsEngineCupsFeatureOn(&Ftrs::EngineCupsFeature);
inline constexpr FeatureSwitch IsIdleTimeFeatureOn(&Ftrs::Idletime);
inline constexpr FeatureSwitch IsMatchingCloseButtonFeatureOn(&Ftrs::Matchingpopupclosebutton);
inline constexpr FeatureSwitch IsLobbyBackgroundFeatureOn(&Ftrs::LobbyBackground);
inline constexpr FeatureSwitch IsSpinWheelFeatureOn(&Ftrs::Spinwheel);
// Independent of IsSpinWheelFeatureOn: neither switch looks at the other. IsReadyToSpinTheWheel
// wants both, unless there is a daily spin.
inline constexpr FeatureSwitch IsSpinWheelWidgetFeatureOn(&Ftrs::SpinWheelWidget);
// Not enough by itself for the mini-games: the game info's flag for them also needs at least one
// of the hol, blackjack, slots or roulette switches.
inline constexpr FeatureSwitch IsMinigamesFeatureOn(&Ftrs::Minigamespopup);
inline constexpr FeatureSwitch IsHolMinigameFeatureOn(&Ftrs::Holminigame);
inline constexpr FeatureSwitch IsBlackjackMinigameFeatureOn(&Ftrs::Blackjackminigame);
inline constexpr FeatureSwitch IsDoubleOrNothingFeatureOn(&Ftrs::Doubleornothing);
inline constexpr FeatureSwitch IsRouletteMinigameFeatureOn(&Ftrs::Rouletteminigame);
inline constexpr FeatureSwitch IsSlotsMinigameFeatureOn(&Ftrs::Slotsminigame);
inline constexpr FeatureSwitch IsQuestsFeatureOn(&Ftrs::Questsfeature);
inline constexpr FeatureSwitch IsQuestsButtonFeatureOn(&Ftrs::QuestsButton);
inline constexpr FeatureSwitch IsLuckyHeistFeatureOn(&Ftrs::LuckyHeist);
inline constexpr FeatureSwitch IsTreasurePortalOn(&Ftrs::TreasurePortal);
inline constexpr FeatureSwitch IsJackpotFeatureOn(&Ftrs::LocationJackpot);
// Only asks, like its neighbours: calling it returns the flag and doesn't change the frame rate.
inline constexpr FeatureSwitch SwitchTo60Fps(&Ftrs::Enable60fps);
inline constexpr FeatureSwitch IsMaxAvailableBoardFocusFeatureOn(&Ftrs::MaxAvailableBoardFocus);
inline constexpr FeatureSwitch IsFloatingBoardsFocusFeatureOn(&Ftrs::FloatingBoardsFocus);
inline constexpr FeatureSwitch IsFbConnectionPopupFeatureOn(&Ftrs::FbConnectionPopup);
inline constexpr FeatureSwitch IsCustomPreloaderFeatureOn(&Ftrs::CustomPreloader);
inline constexpr FeatureSwitch IsShowOpponentPassFeatureOn(&Ftrs::ShowOpponentPass);
inline constexpr FeatureSwitch IsBreakTheBoardFeatureOn(&Ftrs::BreakTheBoard);
inline constexpr FeatureSwitch IsOutOfCoinsAvg5PurchasesOn(&Ftrs::OutOfCoinsAvgFivePurchases);
inline constexpr FeatureSwitch IsAchievementsFeatureOn(&Ftrs::Achievements);
inline constexpr FeatureSwitch IsSwipeLogsFeatureOn(&Ftrs::SwipeLogsFeature);
inline constexpr FeatureSwitch IsEarnCoinsFeatureOn(&Ftrs::Earncoins);
inline constexpr FeatureSwitch IsPurchaseUniqueIdFeatureOn(&Ftrs::PurchaseUniqueId);
inline constexpr FeatureSwitch IsGlimmerbrookFeatureOn(&Ftrs::Glimmerbrook);
inline constexpr FeatureSwitch IsGlimmerbrookStoreFeatureOn(&Ftrs::GlimmerbrookStore);
inline constexpr FeatureSwitch IsNativeTexturesFeatureOn(&Ftrs::NativeTextures);
inline constexpr FeatureSwitch IsStoreRectButtonFeatureOn(&Ftrs::StoreRectButtons);
inline constexpr FeatureSwitch IsOpponentGameStatsFeatureEnabled(&Ftrs::OpponentGameStats);
inline constexpr FeatureSwitch IsPlayerGameStatsFeatureEnabled(&Ftrs::PlayerGameStats);
inline constexpr FeatureSwitch IsPlayerStatsInLobbyFeatureOn(&Ftrs::PlayerStatsInLobby);
// Also bears on raising bets: while this is on, IsLevelValidForIncreaseBet turns down the boards
// with Invite.
inline constexpr FeatureSwitch IsPlayWithFriendsFeatureOn(&Ftrs::PlayWithFriends);
inline constexpr FeatureSwitch IsPWFBetsSecPerMoveFeatureOn(&Ftrs::PWFBetsSecPerMove);
inline constexpr FeatureSwitch IsChatFeatureOn(&Ftrs::Chat);
inline constexpr FeatureSwitch IsRateUsRewardFeatureOn(&Ftrs::RateUsReward);
inline constexpr FeatureSwitch IsRevokeAccessFeatureOn(&Ftrs::RevokeAccess);
inline constexpr FeatureSwitch IsDeleteAccountFeatureOn(&Ftrs::DeleteAccount);
inline constexpr FeatureSwitch IsSegmentedXpActionFeatureOn(&Ftrs::SegmentXpActions);
/// Its panels and buttons; whether the player has a vault at all is IsVaultFeatureOn.
inline constexpr FeatureSwitch IsVaultOfCoinsFeatureOn(&Ftrs::VaultOfCoins);
// The flag that is set from this in the game info also needs a special board among the
// configuration's levels.
inline constexpr FeatureSwitch IsSpecialBoardsFeatureOn(&Ftrs::Newlobbylayoutspecialboards);
/// Videos for coins at all, and their offer in the lobby.
inline constexpr FeatureSwitch IsAdsNetworkFeatureOn(&Ftrs::AdsNetworkAD);
// Names a feature record with its own E, like the other members, and not a plain bool. It doesn't
// include IsAdsNetworkFeatureOn, so code that depends on both has to ask both.
inline constexpr FeatureSwitch IsAdsInLobbyFeatureOn(&Ftrs::IsAdsLobby);

/// Daily or weekly ones.
bool IsTimedQuestsFeatureOn(GameInfoContext& gameInfo);
// Read from the vault's own record and not from Ftrs, so it can differ from
// IsVaultOfCoinsFeatureOn.
bool IsVaultFeatureOn(GameInfoContext& gameInfo);
/// Whether a welcome bonus waits for the player.
bool HasValidWelcomeConfig(GameInfoContext& gameInfo);
/// Not known from the wheel itself, but from the player's arrival.
bool IsWheelOpenedByServer(GameInfoContext& gameInfo);
// Combines the daily spin, two switches and IsWheelOpenedByServer, so its answer can change with
// the wheels and the arrival data as well as with the configuration.
bool IsReadyToSpinTheWheel(GameInfoContext& gameInfo);

}  // namespace game
