/*
 * Sends analytics rows for the popups that end a match and for the popup that offers further
 * boards to play on. Each row pairs a trigger, an opened popup or a clicked button, with functions
 * that read the contexts to fill in the details. The offers pass through OfferedBoards, which puts
 * them in slots from left to right. The list, the attributes and the clicked place are all built
 * from those slots, so they agree on which board stands where.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Input.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "views/IncreaseBetLocationView.h"
#include "views/IncreaseBetPopupView.h"

namespace game {

/// Whether the player is offered to play for more after this match, and why not.
static std::string WhyNoIncrease(Contexts& contexts) {
    // May be null, which is why the check below tests the pointer before it reads the Index.
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    IncreaseBetContext& offer = contexts.increaseBet();
    // The first check that fails gives the reason, so a switched-off feature hides an invalid
    // board, and both hide an ignore reason.
    if (!FeatureSwitch(&Ftrs::IncreaseBet)(contexts.gameInfo())) return "IncreaseBet won`t be shown. Feature is off.";
    if (!board || !IsLevelValidForIncreaseBet(contexts, board->Index))
        return "IncreaseBet won`t be shown. Currently played location is not valid.";
    if (offer.hasIgnoreIncreaseBetPopup())
        return "IncreaseBet won`t be shown. " + offer.ignoreIncreaseBetPopup().IgnoreReason;
    return "Increase bet will be shown";
}

static BIAttributes DescribeResult(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    // Without a match the id is -1, and the other two attributes are still sent.
    return {{"match_id", gameplay.hasMatch() ? gameplay.match().Id : -1},
            {"new_opponent_button_available", ShowPlayAgainButtonInEndGamePopup(contexts)},
            {"reason", WhyNoIncrease(contexts)}};
}

// The Order of an offer is an index into this array, and its size sets the number of slots in
// OfferedBoards.
static constexpr const char* Places[] = {"left", "center", "right"};

/// From the left to the right.
static std::vector<std::string> OfferedBoards(Contexts& contexts) {
    // Slots without an offer stay empty strings. An Order outside 0 to 2 makes at() throw, and of
    // two offers with the same Order the later one in the group wins.
    std::vector<std::string> boards(std::size(Places));
    for (const IncreaseBetEntity& offer :
         contexts.increaseBet().GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities())
        boards.at(offer.increaseBetLocation().Order) = offer.increaseBetLocation().Index;
    return boards;
}

static std::string ListOffers(Contexts& contexts) {
    std::string list;
    // Empty slots are skipped: boards "a", "" and "b" give "[a],[b]", and no offers give an empty
    // text.
    for (const std::string& board : OfferedBoards(contexts))
        if (!board.empty()) list += (list.empty() ? "[" : ",[") + board + "]";
    return list;
}

static BIAttributes DescribeOffers(Contexts& contexts) {
    BIAttributes ids, bets, locks;
    const std::vector<std::string> boards = OfferedBoards(contexts);
    for (std::size_t i = 0; i < boards.size(); ++i) {
        // Null when no board is found for the slot. Its min_bet is then empty and is_locked is
        // false, but the three attributes are still sent for that place.
        const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), boards[i]);
        const std::string place = Places[i];
        ids.Add("location_id_" + place, boards[i]);
        bets.Add("min_bet_" + place, board ? std::to_string(board->levelInfo().Bet) : "");
        locks.Add("is_locked_" + place, board && board->hasLevelInfoLock());
    }
    ids.Add(bets);
    ids.Add(locks);
    return ids;
}

static std::string ChosenPlace(const Moment& moment) {
    const std::vector<std::string> boards = OfferedBoards(moment.contexts);
    // When nothing matches, find returns the end, so place equals the number of slots, 3, and the
    // text with the unknown index is sent instead. A touch is needed here, so this suits only rows
    // for clicks.
    const auto place = std::ranges::find(boards, moment.touch->ViewId) - boards.begin();
    return place < std::ssize(boards) ? Places[place]
                                      : "IncreaseBet location with index " + moment.touch->ViewId + " not found";
}

/// The board that was just played on is there already.
static BIAttributes DescribeChoice(const Moment& moment) {
    const LevelInfoComponent* played = LevelInfo(moment.contexts.gameplay());
    BIAttributes attributes = DescribeOffers(moment.contexts);
    // True when the chosen board differs from the played one, and also when the played one is
    // unknown.
    attributes.Add("is_required_download", !played || played->Index != moment.touch->ViewId);
    return attributes;
}

void EndMatchBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "End match popup",
              {
                  {Opened(MatchPopup::EndGameYouWon), "Show", "", DescribeResult},
                  {Opened(MatchPopup::YouLost), "Show", "", DescribeResult},
              });
    // A click on an offer sends its place as the subtype, while the close button sends the fixed
    // word "close".
    AddEvents(
        events, contexts, "increase_bet_popup",
        {
            {Opened(MatchPopup::IncreaseBetPopup), "show", ListOffers, DescribeOffers},
            {Clicked(IncreaseBetLocationViewName, IncreaseBetLocationView::Play), "click", ChosenPlace, DescribeChoice},
            {Clicked(IncreaseBetPopupViewName, IncreaseBetPopupView::CloseButton), "click", "close", DescribeOffers},
        });
}

}  // namespace game
