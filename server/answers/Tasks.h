#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "practice/Task.h"
#include "server/answers/Results.h"

namespace game::practice {

/// Something to do in matches, for quests of every sort.
struct TaskKind {
    const char* name;
    /// With a place for the goal: "Win {0} matches."
    const char* description;
    int type;
    const char* picture;
    int goal;
    std::int64_t coins;
    /// Only such matches count.
    std::int64_t minBet = 100;
    /// 0: any.
    int board = 0;
};

const TaskKind& KindOf(const practice::Task& task);
/// Another than those that are there, on a board that is open to the player.
practice::Task NewTask(PracticeServer& server, Player& player, const std::vector<practice::Task>& others, int id);
/// How much of such a task a match has done.
int Count(const TaskKind& kind, const MatchResult& result);

}  // namespace game::practice
