/*
 * Leads from the popup with the result to a search on a dearer board, in steps that are linked by
 * entities and flags. OfferBoards rebuilds the IncreaseBetLocation entities, and
 * IgnoreSameLockedBoards reacts to them and may note a reason to ignore the popup. After a choice,
 * marked by NewLevelPlayClicked, the search waits until the resources of the board are downloaded.
 */
#include <algorithm>

#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "popups/EconomyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static std::vector<const LevelInfoComponent*> BoardsByBet(GameInfoContext& gameInfo) {
    std::vector<const LevelInfoComponent*> boards;
    // The pointers lead into the components themselves, so the list is for use at once and not for
    // keeping.
    for (const GameInfoEntity& board : gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities())
        boards.push_back(&board.levelInfo());
    // Boards with equal bets keep the order of the group, which decides which of them OfferBoards
    // tries first.
    std::ranges::stable_sort(boards, {}, &LevelInfoComponent::Bet);
    return boards;
}

static void OfferBoards(Contexts& contexts) {
    static constexpr int MostOffers = 2;
    IncreaseBetContext& offers = contexts.increaseBet();
    // Cleared before the checks below, so no offers of an earlier match remain when nothing new is
    // offered.
    for (IncreaseBetEntity& old : offers.GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities()) old.Destroy();
    const LevelInfoComponent* played = LevelInfo(contexts.gameplay());
    if (!played || !FeatureSwitch(&Ftrs::IncreaseBet)(contexts.gameInfo())) return;

    int order = 0;
    std::int64_t bet = played->Bet;
    // The board just played goes in with order 0. It isn't an offer, and IgnoreSameLockedBoards
    // skips it.
    offers.CreateEntity().AddIncreaseBetLocation(played->Index, order);
    for (const LevelInfoComponent* board : BoardsByBet(contexts.gameInfo())) {
        // The bar rises with each offer, so two boards with the same bet aren't both offered.
        // After a match for 100, valid boards for 100, 200, 200, 500 and 1000 give offers for 200
        // and 500.
        if (board->Bet <= bet || !IsLevelValidForIncreaseBet(contexts, board->Index)) continue;
        offers.CreateEntity().AddIncreaseBetLocation(board->Index, ++order);
        bet = board->Bet;
        if (order == MostOffers) return;
    }
}

/// Boards that are all locked are offered once, not after every match.
static void IgnoreSameLockedBoards(Contexts& contexts) {
    IncreaseBetContext& offers = contexts.increaseBet();
    std::vector<std::string> locked;
    bool isAnyOpen = false;
    for (const IncreaseBetEntity& offer : offers.GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities()) {
        const auto& [index, order] = offer.increaseBetLocation();
        if (order == 0) continue;
        const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
        // A board that is no longer in the game info doesn't count as open, but still belongs to
        // the list that is compared.
        isAnyOpen |= board && !board->hasLevelInfoLock();
        locked.push_back(index);
    }
    // Must be worked out before the new list is stored below, or the list would be compared with
    // itself.
    const bool isSame =
        offers.hasLockedFilterConfiguration() && offers.lockedFilterConfiguration().Configuration == locked;
    if (locked.empty() || isAnyOpen) {
        if (offers.hasLockedFilterConfiguration()) offers.RemoveLockedFilterConfiguration();
    } else {
        offers.ReplaceLockedFilterConfiguration(locked);
    }
    // A list of locked boards that differs from the stored one takes none of these branches. If
    // the same list comes again, the reason is noted, and one open board is enough to remove it.
    if (locked.empty())
        offers.ReplaceIgnoreIncreaseBetPopup("Only one location in filter");
    else if (isAnyOpen && offers.hasIgnoreIncreaseBetPopup())
        offers.RemoveIgnoreIncreaseBetPopup();
    else if (!isAnyOpen && isSame)
        offers.ReplaceIgnoreIncreaseBetPopup("Same locked locations second time");
}

/// After a match: offers up to two boards with higher stakes, and starts matching on the one that is chosen.
void IncreaseBetFeature(ecs::Feature& increase, Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    GameFlowContext& gameFlow = contexts.gameFlow();
    IncreaseBetContext& offers = contexts.increaseBet();

    increase.On("FilterIncreaseBetLocationsSystem", popups, {PopupMatcher::PopupRequest()},
                [&](const PopupEntity& popup) {
                    const auto [alias, isShown] = popup.popupRequest();
                    // The request changes on closing as well; the boards are worked out on opening
                    // only.
                    if (isShown && AreEquals(alias, {MatchPopup::EndGameYouWon, MatchPopup::YouLost}))
                        OfferBoards(contexts);
                });
    increase.On("CleanUpMatchingOpponentDataSystem", contexts.matching(), {Removed(MatchingMatcher::MatchingFlow())},
                [&] {
                    // The opponent in the game info belongs to the match that is over, not to the
                    // one about to be searched for.
                    if (offers.isNewLevelPlayClicked()) ForgetOpponent(contexts.gameInfo());
                });
    increase.On("HasSameLockedLocationFilterSystem", offers, {IncreaseBetMatcher::IncreaseBetLocation()},
                [&] { IgnoreSameLockedBoards(contexts); });

    // The systems below run long after this function has returned, so they keep a copy of this
    // check.
    const auto isBoardThere = [&] { return gameFlow.gameplayResourcesState().State == ResourceState::Downloaded; };
    increase.On("CloseIncreaseBetPopupOnNewBoardLoadedSystem", gameFlow, {GameFlowMatcher::GameplayResourcesState()},
                [&, isBoardThere] {
                    if (isBoardThere() && IsShowingNow(popups, MatchPopup::IncreaseBetPopup))
                        ClosePopup(popups, MatchPopup::IncreaseBetPopup);
                });
    increase.On("StartMatchingSystemOnGameplayLoadResourcesSystem", gameFlow,
                {GameFlowMatcher::GameplayResourcesState()}, [&, isBoardThere] {
                    // An old matching flow must be gone before a new one begins. Resources that
                    // arrive without a choice of a new board start nothing here.
                    if (!isBoardThere() || !offers.isNewLevelPlayClicked() || contexts.matching().hasMatchingFlow())
                        return;
                    // Used up before the search starts, so that later news of the resources
                    // doesn't start another.
                    offers.isNewLevelPlayClicked(false);
                    InitiateMatchingFlow(contexts.matching());
                });
    // A match that starts leaves no room for a choice, so both popups close whether or not one was
    // made.
    increase.On("ClosePopupsOnMatchStartSystem", contexts.backend(), {BackendMatcher::OnMatchStart()}, [&] {
        ClosePopup(popups, MatchPopup::IncreaseBetPopup);
        ClosePopup(popups, EconomyPopup::OutOfCoins);
    });
}

}  // namespace game
