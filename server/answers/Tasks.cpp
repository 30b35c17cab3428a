/*
 * Holds the kinds of tasks for quests, draws new ones and measures what a match adds to them. A
 * task stores only the position of its kind in the table; KindOf leads back to the row, and Count
 * reads from that row which part of a match result matters.
 */
#include "server/answers/Tasks.h"

#include <algorithm>

#include "practice/Experience.h"
#include "progression/TimedQuestType.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"

namespace game::practice {

static constexpr int Type(TimedQuestType type) { return static_cast<int>(type); }

/// Only what both sorts of quests number alike.
constexpr TaskKind kinds[] = {
    {"Hearth champion", "Win {0} matches.", Type(TimedQuestType::WinXGames), "WinXGames", 3, 600},
    {"Regular guest", "Play {0} matches.", Type(TimedQuestType::PlayXGames), "PlayXGames", 4, 400},
    {"To the bar!", "Send {0} checkers to\u00a0the\u00a0bar.", Type(TimedQuestType::CaptureXCheckers),
     "CaptureXCheckers", 6, 500},
    {"Raise the bet", "Offer a double {0}\u00a0times.", Type(TimedQuestType::DoubleOfferXTimes), "DoubleOfferXTimes", 2,
     400},
    {"Steady nerves", "Accept a double {0}\u00a0times.", Type(TimedQuestType::DoubleAcceptXTimes), "DoubleAcceptXTimes",
     2, 400},
    {"Shut the gate", "Block your opponent {0}\u00a0times.", Type(TimedQuestType::BlockOpponentCheckers),
     "BlockOpponentCheckers", 2, 600},
    {"A clean sweep", "Win {0} gammons.", Type(TimedQuestType::WinGammonXTimes), "WinGammonXTimes", 2, 900},
    {"Honey in the tea", "Win {0} matches in Heatherdown.", Type(TimedQuestType::WinXGames), "WinXGames", 2, 700, 250,
     2},
};

// Kind is used as an index without a check. Moving or removing rows would give tasks already
// handed out another meaning, so new rows belong at the end.
const TaskKind& KindOf(const practice::Task& task) { return kinds[task.Kind]; }

// Board 0 means any board and must not reach BoardWithId.
static bool IsOpen(const PracticeServer& server, Player& player, int board) {
    return !board || BoardWithId(server, board).MinXpLevel <= player.Get<practice::Experience>().Level;
}

// Draws until a kind is neither among the others nor on a closed board. At least one such kind has
// to be left, or the loop would not end.
practice::Task NewTask(PracticeServer& server, Player& player, const std::vector<practice::Task>& others, int id) {
    practice::Task task{id, 0, 0, false};
    do task.Kind = server.questChance.Below(std::size(kinds));
    while (std::ranges::count(others, task.Kind, &practice::Task::Kind) ||
           !IsOpen(server, player, kinds[task.Kind].board));
    return task;
}

int Count(const TaskKind& kind, const MatchResult& result) {
    // Both conditions come before the type: a win at 200 in Heatherdown adds nothing to "Honey in
    // the tea", which asks for 250.
    if (result.bet < kind.minBet || (kind.board && kind.board != result.boardId)) return 0;
    switch (static_cast<TimedQuestType>(kind.type)) {
        // The bool becomes 1 or 0, so a win counts as one step.
        case TimedQuestType::WinXGames: return result.isWon;
        case TimedQuestType::PlayXGames: return 1;
        case TimedQuestType::CaptureXCheckers: return result.hits;
        case TimedQuestType::DoubleOfferXTimes: return result.offers;
        case TimedQuestType::DoubleAcceptXTimes: return result.acceptances;
        case TimedQuestType::BlockOpponentCheckers: return result.blocks;
        case TimedQuestType::WinGammonXTimes: return result.isWon && result.winType == MatchWinType::Gammon;
        default: return 0;
    }
}

}  // namespace game::practice
