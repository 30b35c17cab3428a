/*
 * Reports showing, playing, closing and disappearance for three kinds of cards that come before a
 * match. One helper declares the same four rows for each card, and only the popup, the buttons and
 * the describing function differ. Each description starts from DescribeCard with the last opened
 * location, and most then add the id of the event that the card belongs to.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Achievements.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameinfo/LevelInfos.h"
#include "popups/EventsPopup.h"
#include "popups/LobbyPopup.h"
#include "popups/ProgressionPopup.h"
#include "views/AchievementsPregamePopupView.h"
#include "views/BTBPregamePopupView.h"
#include "views/BoardDescriptionPopupView.h"

namespace game {

// Falls back to a fixed text, which is then sent as the location_id and also used to look up the
// board.
static std::string BoardOfCard(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    return gameFlow.hasLastOpenedLocationIndex() ? gameFlow.lastOpenedLocationIndex().Index : "no level info";
}

static BIAttributes DescribeCard(const char* type, std::string board) {
    return {{"pregame_type", type}, {"location_state", "unlocked"}, {"location_id", std::move(board)}};
}

static BIAttributes DescribeBoard(Contexts& contexts) {
    const std::string index = BoardOfCard(contexts);
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
    // The part before the first underscore is the location of a challenge: "beach_3" is sent as
    // "beach".
    const std::size_t end = index.find('_');
    // Needs a known board, the challenge mark and an underscore. If one is missing, the card is
    // described below with its whole index.
    if (board && board->levelInfo().IsChallenge && end != index.npos) {
        ChallengeContext& challenge = contexts.challenge();
        BIAttributes attributes = DescribeCard("challenge", index.substr(0, end));
        // The id is empty while no challenge configuration is there, but the card still counts as
        // a challenge.
        attributes.Add("challenge_id",
                       challenge.hasChallengeConfig() ? std::to_string(challenge.challengeConfig().Id) : "");
        return attributes;
    }
    // An unknown board is reported as a plain "location".
    return DescribeCard(board && board->levelInfo().AgainstTheClock ? "against_the_clock" : "location", index);
}

static BIAttributes DescribePromotedBoard(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    BIAttributes attributes = DescribeCard("break_the_board", BoardOfCard(contexts));
    // Without a current benchmark the event id is sent empty, so the attribute is there in either
    // case.
    attributes.Add("BtB_event_id", promotion.hasCurrentBenchmark() ? promotion.currentBenchmark().Value : "");
    return attributes;
}

// Works like DescribePromotedBoard, but takes the benchmark from the achievements context and
// sends its Id.
static BIAttributes DescribeLadder(Contexts& contexts) {
    AchievementsContext& achievements = contexts.achievements();
    BIAttributes attributes = DescribeCard("achievements", BoardOfCard(contexts));
    attributes.Add("achievement_id", achievements.hasCurrentBenchmark() ? achievements.currentBenchmark().Id : "");
    return attributes;
}

/// The cards of boards, before a match.
void PregameBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    // The view and its buttons are plain ints, so swapped arguments would still compile and report
    // the wrong clicks. The order is view, play, close.
    const auto add = [&](PopupAlias card, int view, int play, int close, BIAttributes (*describe)(Contexts&)) {
        AddEvents(events, contexts, "pregame",
                  {
                      {Opened(card), "show", "", describe},
                      {Clicked(view, play), "click", "play", describe},
                      {Clicked(view, close), "click", "close", describe},
                      {Closed(card), "close", "", describe},
                  });
    };
    add(LobbyPopup::BoardDescriptionPopup, BoardDescriptionPopupViewName, BoardDescriptionPopupView::PlayButton,
        BoardDescriptionPopupView::CloseButton, DescribeBoard);
    add(EventsPopup::BtbPregamePopup, BTBPregamePopupViewName, BTBPregamePopupView::PlayBtn,
        BTBPregamePopupView::CloseBtn, DescribePromotedBoard);
    add(ProgressionPopup::AchievementsPregamePopup, AchievementsPregamePopupViewName,
        AchievementsPregamePopupView::PlayButton, AchievementsPregamePopupView::CloseButton, DescribeLadder);
}

}  // namespace game
