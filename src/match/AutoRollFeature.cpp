#include <utility>

#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ftue/FtueItems.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static int RollsLeft(GameplayContext& gameplay) {
    return gameplay.hasAutoRollSettings() ? gameplay.autoRollSettings().Count : 0;
}

static void SwitchOff(GameplayContext& gameplay) {
    if (RollsLeft(gameplay) > 0) gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::Off);
}

static void ShowStatus(PopupContext& popups, AutoRollStatus status) {
    if (popups.GetGroup(PopupMatcher::GenericPopup()).count() > 0) return;
    PopupEntity& popup = popups.CreateEntity();
    popup.AddGenericPopup(nullptr, status == AutoRollStatus::On ? "AUTO ROLL IS TURNED ON" : "AUTO ROLL IS TURNED OFF");
    ReplacePopupRequest(popup, GamePopup::Generic, true);
}

/// Whether the player's dice wait for the roll.
static bool AreDiceReady(GameplayContext& gameplay) {
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    return IsMoveBy(gameplay, GameplayPlayerType::Player) && dice &&
           dice->diceDrop().State == DiceDropState::ReadyToDrop;
}

/// Rolls for players who have asked for that, and for those who have no other choice.
void AutoRollFeature(ecs::Feature& autoRoll, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    autoRoll.On("DisableAutorollWhenMenuShowsSystem", gameplay, {GameplayMatcher::GameMenu()}, [&] {
        if (gameplay.gameMenu().IsOpened) SwitchOff(gameplay);
    });
    autoRoll.On("DisableAutorollOnDoubleOfferProposeSystem", contexts.backend(),
                {BackendMatcher::OnDoubleOfferReceived()}, [&] {
                    if (MatchIs(gameplay, MatchStatus::Started)) SwitchOff(gameplay);
                });
    auto& shown = autoRoll.Keep<AutoRollStatus>();
    autoRoll.On("AutoRollShowPopupsSystem", gameplay, {GameplayMatcher::AutoRollSettings()}, [&] {
        const AutoRollStatus status = gameplay.autoRollSettings().Status;
        if (std::exchange(shown, status) != status && status != AutoRollStatus::None)
            ShowStatus(contexts.popup(), status);
    });
    autoRoll.On("AutoRollSystem", gameplay, {GameplayMatcher::DiceDrop(), GameplayMatcher::AutoRollSettings()}, [&] {
        const int left = RollsLeft(gameplay) - 1;
        if (left < 0 || !AreDiceReady(gameplay)) return;
        gameplay.ReplaceAutoRollSettings(left, left > 0 ? AutoRollStatus::On : AutoRollStatus::Off);
        gameplay.isMakeDiceRoll(true);
    });
    // Nobody misses the throw behind the opponent's answer to a double.
    const auto rollForLackOfOptions = [&] {
        if (AreDiceReady(gameplay) && !CanDouble(gameplay) && !IsGameplayFtueRunning(contexts.ftue()) &&
            gameplay.moveOrder().Number != MoveOrderComponent::StartValue &&
            contexts.popup().GetGroup(PopupMatcher::DoubleOfferPopupStatus()).count() == 0 &&
            !IsShowingNowOrPending(contexts.popup(), MatchPopup::DoubleOfferAcceptResponse))
            gameplay.isMakeDiceRoll(true);
    };
    autoRoll.On("AutoRollForLackOfOptionsSystem", gameplay, {GameplayMatcher::DiceDrop()}, rollForLackOfOptions);
    OnPopupClosed(autoRoll, "AutoRollForLackOfOptionsSystem", contexts, {MatchPopup::DoubleOfferAcceptResponse},
                  rollForLackOfOptions);
}

}  // namespace game
