/*
 * Reports the course of finding an opponent: the search popup, an opponent found, a timeout,
 * waiting for the opponent and the opponent leaving. Most rows describe the contexts as they are
 * when the event comes. The rows for a left opponent instead share attributes stored when that
 * popup is requested, so the request has to be handled before they are sent. Fallback values such
 * as "-1" or an empty text stand in for boards and opponents that aren't known.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Opponent.h"
#include "backend/reports/LocationType.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/MultiplayerPopup.h"
#include "views/MatchingPopupView.h"
#include "views/OpponentLeftPopupView.h"

namespace game {

// Looks up the board for the overload with three arguments, which gets null when the index is
// unknown.
static std::string LocationType(Contexts& contexts, const std::string& index) {
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
    return LocationType(contexts, index, board ? &board->levelInfo() : nullptr);
}

/// Of the board that is being started.
static std::string StartedBoard(Contexts& contexts) {
    return contexts.gameFlow().hasStartLevel() ? contexts.gameFlow().startLevel().LevelKey : "-1";
}

// The board whose location was opened last, which the search rows use; the found and timeout
// reports use StartedBoard instead.
static std::string ChosenBoard(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    return gameFlow.hasLastOpenedLocationIndex() ? gameFlow.lastOpenedLocationIndex().Index : "-1";
}

/// The opponent is unknown until one is found.
static BIAttributes DescribeSearchFor(Contexts& contexts, const std::string& board) {
    OpponentDataContext& opponents = contexts.opponentData();
    // Both a matching and a profile are needed. Otherwise the type and the opponent's id are sent
    // empty, and the profile isn't read.
    const bool isFound = contexts.matching().hasMatching() && IsOpponentProfileExist(opponents);
    return {{"matching_type", !isFound           ? ""
                              : IsBot(opponents) ? "PvC"
                                                 : "PvP"},
            {"opponent_user_id", isFound ? std::to_string(OpponentProfile(opponents).id().Value) : ""},
            {"location_id", board},
            {"location_type", LocationType(contexts, board)}};
}

static BIAttributes DescribeSearch(Contexts& contexts) { return DescribeSearchFor(contexts, ChosenBoard(contexts)); }

static BIAttributes DescribeFound(Contexts& contexts) {
    // Reads the matching without a check; the system that reports a found opponent tests for it
    // first.
    BIAttributes attributes{{"matching_id", ToText(contexts.matching().matching().Id)}};
    attributes.Add(DescribeSearchFor(contexts, StartedBoard(contexts)));
    return attributes;
}

static BIAttributes DescribeTimeOut(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    const std::string board = StartedBoard(contexts);
    // The delay is "-" when either the configuration or its opponent part is missing.
    return {{"timerDelay", config && config->Opponent ? std::to_string(config->Opponent->TimerDelay) : "-"},
            {"location_id", board},
            {"location_type", LocationType(contexts, board)}};
}

static std::int64_t RunningMatch(GameplayContext& gameplay) {
    // A match that exists but isn't in the Started status is sent as 0 as well.
    return MatchIs(gameplay, MatchStatus::Started) ? gameplay.match().Id : 0;
}

static BIAttributes DescribeWaiting(Contexts& contexts) {
    // Null when the level isn't known; the index is then "-1", and the null goes on to
    // LocationType.
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    const std::string index = board ? board->Index : "-1";
    return {{"match_id", RunningMatch(contexts.gameplay())},
            {"location_id", index},
            {"matching_type", IsBot(contexts.opponentData())                  ? "PvC"
                              : contexts.playWithFriends().isPlayWithFriend() ? "PvF"
                                                                              : "PvP"},
            {"location_type", LocationType(contexts, index, board)}};
}

static BIAttributes DescribeMatchLeft(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    // The matching is taken from the gameplay context here, not from the matching context, and a
    // default Guid stands in when there is none.
    return {{"match_id", RunningMatch(gameplay)},
            {"matching_id", ToText(gameplay.hasMatching() ? gameplay.matching().Id : Guid())},
            {"location_type", contexts.playWithFriends().isPlayWithFriend()
                                  ? "PvF"
                                  : LocationType(contexts, board ? board->Index : "-1", board)}};
}

/// The same popup waits for other things, too.
static bool IsForOpponent(const Moment& moment) {
    // Compares the exact text of the message, so a change to that wording would silently stop both
    // waiting rows.
    return moment.popup->hasInfoMessage() && moment.popup->infoMessage().Message == "Waiting for opponent...";
}

void MatchingBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "matching_popup",
              {
                  {Opened(MultiplayerPopup::Matching), "show", "", DescribeSearch},
                  {Clicked(MatchingPopupViewName, MatchingPopupView::CloseButton), "click", "close", DescribeSearch},
                  {Closed(MultiplayerPopup::Matching), "close", "", DescribeSearch},
              });
    AddEvents(events, contexts, "waiting_for_opponent",
              {
                  {Opened(GamePopup::Waiting, IsForOpponent), "show", "", DescribeWaiting},
                  {Closed(GamePopup::Waiting, IsForOpponent), "close", "", DescribeWaiting},
              });
    // The match is forgotten before the popup has come.
    auto& left = events.Keep<BIAttributes>();
    // Stores the description at the time of the request. Requests to hide the popup are skipped,
    // so they can't overwrite it before the click and close rows have used it.
    events.On("BIOpponentLeftPopupSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  const PopupRequestComponent& request = popup.popupRequest();
                  if (request.Show && request.Alias == MatchPopup::OpponentLeftPopup)
                      left = DescribeMatchLeft(contexts);
              });
    // Returns a copy of what is stored when the row is sent, not when it is declared. The
    // reference stays valid because events keeps the attributes.
    const auto describeLeft = [&left](Contexts&) { return left; };
    const auto leave = [&](int button, const char* subtype) {
        return EventRow{Clicked(OpponentLeftPopupViewName, button), "click", subtype, describeLeft};
    };
    AddEvents(events, contexts, "opponent_left",
              {
                  {Opened(MatchPopup::OpponentLeftPopup), "show", "", describeLeft},
                  leave(OpponentLeftPopupView::FindNewOpponentButton, "find_new_opponent"),
                  leave(OpponentLeftPopupView::BackToLobbyButton, "back_to_lobby"),
                  leave(OpponentLeftPopupView::CloseButton, "close"),
                  {Closed(MatchPopup::OpponentLeftPopup), "close", "", describeLeft},
              });
    // An Id can also be set without a matching; checking first keeps DescribeFound from reading
    // one that isn't there.
    events.On("MatchingFoundSendBIEventSystem", contexts.opponentData(), {OpponentDataMatcher::Id()}, [&] {
        if (contexts.matching().hasMatching())
            ReportEvent(contexts.bI(), "matching_popup", "opponent_found", "", DescribeFound(contexts));
    });
    // The timer alone proves nothing: the report also needs a search still under way, no matching
    // yet, and no attempt to finish one.
    OnTimer(events, "MatchingTimeoutBIEventSystem", contexts, TimerName::Matching, [&] {
        if (IsInState(contexts.matching(), MatchingState::FindingOpponent) && !contexts.matching().hasMatching() &&
            !contexts.gameInfo().isTryingFinishMatching())
            ReportEvent(contexts.bI(), "matching", "time_out", "", DescribeTimeOut(contexts));
    });
}

}  // namespace game
