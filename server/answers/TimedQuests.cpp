/*
 * Runs quests that last a day or a week. Sections lists the sections whose switches are on, and
 * TasksOf fetches the player's stored tasks for one of them, making new ones when the period has
 * changed. Match results and the command move tasks forward through Advance, Collect pays for
 * finished ones, and Show builds the screen from the same stored tasks. StateOf decides in one
 * place what can be collected, so the screen, the payment and HasTimedQuestToCollect agree.
 */
#include "server/answers/TimedQuests.h"

#include <algorithm>

#include "backend/records/EventsUpdate.h"
#include "backend/records/TimedQuestCollectedData.h"
#include "backend/records/TimedQuestScreenData.h"
#include "backend/requests/GetTimedQuestsRequest.h"
#include "backend/requests/SetTimedQuestAcknowledgedRequest.h"
#include "backend/requests/TimedQuestCollectRequest.h"
#include "practice/TimedQuests.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Flow.h"
#include "server/answers/Switches.h"
#include "server/answers/Tasks.h"
#include "server/answers/Unlocks.h"
#include "server/answers/Wallet.h"
#include "util/Format.h"

namespace game::practice {

namespace {

/// The tasks of a day, or larger ones for a whole week.
struct Section {
    // The switch that must be on for this section to appear; Sections drops it otherwise.
    const char* feature;
    TimedQuestSection type;
    // Points to the player's daily or weekly list, so that the code below serves both without
    // asking which it is.
    practice::TimedSection practice::TimedQuests::*tasks;
    // Multiplies both goal and coins: with 5, a task of 3 steps for 50 coins becomes one of 15
    // steps for 250.
    int factor;
    std::int64_t period, secondsLeft;
};

}  // namespace

constexpr int tasksOfSection = 3;
constexpr int alertSeconds = 3600;

// Built anew for each call, because the period, the seconds left and the switches may differ by
// the next one.
static std::vector<Section> Sections(const PracticeServer& server) {
    std::vector<Section> sections = {
        {"questsdaily", TimedQuestSection::Daily, &practice::TimedQuests::Daily, 1, Today(), SecondsLeftToday()},
        {"questsweekly", TimedQuestSection::Weekly, &practice::TimedQuests::Weekly, 5, ThisWeek(),
         SecondsLeftThisWeek()}};
    std::erase_if(sections, [&](const Section& section) { return !IsOn(server, section.feature); });
    return sections;
}

bool AreQuestsTimed(const PracticeServer& server) { return !Sections(server).empty(); }

// Goals are compared and shown through this method, never as the bare goal of the kind, or a
// weekly task would be finished after a fifth of its steps.
static int GoalOf(const Section& section, const practice::Task& task) { return KindOf(task).goal * section.factor; }

/// A quest has another id in every period.
static std::string KeyOf(const Section& section, int task) {
    // Type value 1, period 2900 and task 2 give "1.2900.2". A key from a past period therefore
    // matches nothing in Collect.
    return Format("{0}.{1}.{2}", static_cast<int>(section.type), section.period, task);
}

// The other methods reach the tasks through here, so the first access in a new period replaces
// them, whether it comes from a match or from the screen. Uncollected progress of the old period
// is gone then.
static practice::TimedSection& TasksOf(PracticeServer& server, Player& player, const Section& section) {
    practice::TimedSection& tasks = player.Get<practice::TimedQuests>().*section.tasks;
    if (tasks.Period == section.period) return tasks;
    // The explanation of the section stays acknowledged across periods, while the new tasks count
    // as unseen.
    tasks = {section.period, {}, false, tasks.IsInfoSeen};
    // Each new task is chosen with those before it at hand. Ids start at 1, and Collect counts
    // down to 1 when it looks for replaced tasks.
    for (int id = 1; id <= tasksOfSection; ++id) tasks.Tasks.push_back(NewTask(server, player, tasks.Tasks, id));
    return tasks;
}

/// The last card of a day waits for the others.
static bool IsLocked(const Section& section, const practice::TimedSection& tasks, const practice::Task& task) {
    // Compares addresses, so the task must be a reference into this very list; a copy would never
    // be locked. With one of three cards collected the last is locked, with two it is open.
    return section.type == TimedQuestSection::Daily && &task == &tasks.Tasks.back() &&
           std::ranges::count(tasks.Tasks, true, &practice::Task::IsCollected) < tasksOfSection - 1;
}

// The lock comes first, so a last card whose goal is reached still can't be collected before the
// others.
static QuestCardState StateOf(const Section& section, const practice::TimedSection& tasks, const practice::Task& task) {
    if (IsLocked(section, tasks, task)) return QuestCardState::Locked;
    if (task.IsCollected) return QuestCardState::Completed;
    return task.Progress >= GoalOf(section, task) ? QuestCardState::ReadyToCollect : QuestCardState::Active;
}

// May start a new period on the way, which is why the player can't be const.
bool HasTimedQuestToCollect(PracticeServer& server, Player& player) {
    return std::ranges::any_of(Sections(server), [&](const Section& section) {
        const practice::TimedSection& tasks = TasksOf(server, player, section);
        return std::ranges::any_of(tasks.Tasks, [&](const practice::Task& task) {
            return StateOf(section, tasks, task) == QuestCardState::ReadyToCollect;
        });
    });
}

static TimedQuestScreenData Show(PracticeServer& server, Player& player) {
    TimedQuestScreenData screen;
    screen.LevelToUnlock = LevelToUnlock(player, "quests");
    for (const Section& section : Sections(server)) {
        const practice::TimedSection& tasks = TasksOf(server, player, section);
        TimedQuestSectionData data;
        data.SectionType = section.type;
        data.ResetTime = section.secondsLeft;
        data.Acknowledged = tasks.IsSeen;
        data.InfoAcknowledged = tasks.IsInfoSeen;
        data.AlertTimer = alertSeconds;
        for (const practice::Task& task : tasks.Tasks) {
            const TaskKind& kind = KindOf(task);
            TimedQuestInfo quest;
            quest.Key = KeyOf(section, task.Id);
            quest.Name = kind.name;
            // The description has a placeholder for the goal, which must be the multiplied one,
            // like ProgressCap below.
            quest.Description = Format(kind.description, GoalOf(section, task));
            quest.Type = kind.type;
            // Collect pays by the same formula; change both together, or the card promises other
            // coins than it brings.
            quest.Reward = kind.coins * section.factor;
            quest.IconUrl = server.http.url() + "/art/quests/" + kind.picture + ".png";
            quest.ProgressCap = GoalOf(section, task);
            quest.Progress = task.Progress;
            // Counts the quests already added, so the order starts at 0 in each section.
            quest.Order = static_cast<int>(data.Quests.size());
            quest.MinBet = kind.minBet;
            if (kind.board) quest.Locations = {kind.board};
            quest.State = StateOf(section, tasks, task);
            data.Quests.push_back(std::move(quest));
        }
        screen.QuestScreenData.push_back(std::move(data));
    }
    return screen;
}

static const Answer<GetTimedQuestsRequest> list([](Call& call, const GetTimedQuestsRequest&) {
    return Show(call.server, *call.player);
});

static const Answer<SetTimedQuestAcknowledgedRequest> seen([](Call& call,
                                                              const SetTimedQuestAcknowledgedRequest& request) {
    for (const Section& section : Sections(call.server))
        for (const TimedQuestAck& ack : request.Acks) {
            // One request may acknowledge both sections; those that are switched off are passed
            // over without an error.
            if (ack.QuestType != section.type) continue;
            practice::TimedSection& tasks = TasksOf(call.server, *call.player, section);
            (ack.AckType == QuestAcknowledgeType::Info ? tasks.IsInfoSeen : tasks.IsSeen) = true;
        }
});

// The highest id needn't stand last: when the first of 1, 2, 3 is replaced, the list holds 4, 2,
// 3. The list must not be empty.
static int LastIdOf(const practice::TimedSection& tasks) {
    return std::ranges::max(tasks.Tasks, {}, &practice::Task::Id).Id;
}

/// Pays once, and tells whether the player has been paid: who missed the answer asks again. In a week another task
/// follows.
static bool Collect(PracticeServer& server, Player& player, const Section& section, const std::string& key) {
    practice::TimedSection& tasks = TasksOf(server, player, section);
    for (practice::Task& task : tasks.Tasks) {
        if (KeyOf(section, task.Id) != key) continue;
        const QuestCardState state = StateOf(section, tasks, task);
        // A card collected before counts as paid but brings no second coins; an active or locked
        // one counts as unpaid.
        if (state != QuestCardState::ReadyToCollect) return state == QuestCardState::Completed;
        MoveCoins(player, KindOf(task).coins * section.factor);
        task.IsCollected = true;
        LeaveInPeace(player, 1);
        // Overwrites the card in its place with the next unused id, so the new card gets a key of
        // its own and the old key no longer matches a listed task.
        if (section.type == TimedQuestSection::Weekly) task = NewTask(server, player, tasks.Tasks, LastIdOf(tasks) + 1);
        return true;
    }
    // Tasks still listed were handled above, so an id found here belongs to a weekly task that was
    // paid and replaced. With 4, 2, 3 listed, the key of task 1 gives true.
    for (int id = LastIdOf(tasks); id > 0; --id)
        if (KeyOf(section, id) == key) return true;
    return false;
}

static const Answer<TimedQuestCollectRequest> collect([](Call& call, const TimedQuestCollectRequest& request) {
    // Collecting must come before Show below, so that the answer already has the new state and the
    // replacement.
    const bool isPaid = std::ranges::any_of(Sections(call.server), [&](const Section& section) {
        return Collect(call.server, *call.player, section, request.QuestId);
    });
    return TimedQuestCollectedData{"ok", isPaid,
                                   std::make_shared<TimedQuestScreenData>(Show(call.server, *call.player))};
});

// Does nothing while the player's level keeps quests closed. Progress stops at the goal: 13 and 4
// more make 15 when the goal is 15. The client hears the new total, not the steps.
static void Advance(Player& player, const Section& section, practice::Task& task, int steps) {
    if (!IsUnlocked(player, "quests")) return;
    task.Progress = std::min(task.Progress + steps, GoalOf(section, task));
    player.Get<EventsUpdate>().TimedQuestsProgress.push_back({KeyOf(section, task.Id), task.Progress});
}

static const ResultPart progress("", [](PracticeServer& server, Player& player, const MatchResult& result) {
    for (const Section& section : Sections(server)) {
        practice::TimedSection& tasks = TasksOf(server, player, section);
        for (practice::Task& task : tasks.Tasks) {
            const int done = Count(KindOf(task), result);
            // Matches played while the last daily card is locked don't count for it later.
            if (done && task.Progress < GoalOf(section, task) && !IsLocked(section, tasks, task))
                Advance(player, section, task, done);
        }
    }
});

static const Command finish("timed 1 done",
                            "the first card of the day can be collected; those of the week follow from 4 on",
                            [](PracticeServer& server, Player& player, const Command::Words& words) {
                                // Places count from 0 through the sections that are on: 4 becomes
                                // place 3, the first weekly card if the daily section is on as
                                // well. A number past the last card throws.
                                const int place = std::stoi(words.at(0)) - 1;
                                const Section section = Sections(server).at(place / tasksOfSection);
                                practice::Task& task =
                                    TasksOf(server, player, section).Tasks.at(place % tasksOfSection);
                                // Adding the whole goal is enough from any progress, since Advance
                                // cuts off the rest.
                                Advance(player, section, task, GoalOf(section, task));
                            });

}  // namespace game::practice
