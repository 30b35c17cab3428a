/*
 * Keeps a short list of quests for a player, moves them on with finished matches and pays coins
 * for those that are done. The handlers and commands reach the list through QuestsOf, which first
 * brings it up to date, so even a request that only reads may drop or add quests. Progress comes
 * from the ResultPart at the end or from a command, and passes through Advance, which also queues
 * the news for the client. Collecting takes a quest out of the list, and the next call of QuestsOf
 * decides whether its place is filled.
 */
#include "server/answers/Quests.h"

#include <algorithm>
#include <cmath>

#include "backend/records/CanReplaceQuestData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/QuestCollectedData.h"
#include "backend/records/QuestMultiplierSectionData.h"
#include "backend/records/QuestsData.h"
#include "backend/records/ReplaceQuestData.h"
#include "backend/requests/CanReplaceQuestRequest.h"
#include "backend/requests/GetQuestsMultiplierRequest.h"
#include "backend/requests/GetQuestsRequest.h"
#include "backend/requests/QuestAcknowledgedUpdateRequest.h"
#include "backend/requests/QuestCollectRequest.h"
#include "backend/requests/ReplaceQuestRequest.h"
#include "practice/Quests.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Switches.h"
#include "server/answers/Tasks.h"
#include "server/answers/TimedQuests.h"
#include "server/answers/Unlocks.h"
#include "server/answers/Wallet.h"
#include "util/Format.h"

namespace game::practice {

// The quest of the day is one of them, so there are three others beside it.
constexpr std::size_t questsAtOnce = 4;
constexpr int replacementsADay = 1;

static bool IsDone(const practice::Task& task) { return task.Progress >= KindOf(task).goal; }

// OfTheDay keeps its id after that quest has been collected, so a value other than 0 doesn't prove
// that the quest is still in the list. Hence the search.
static bool HasQuestOfTheDay(const practice::Quests& quests) {
    return std::ranges::count(quests.Tasks, quests.OfTheDay, &practice::Task::Id) > 0;
}

/// The player's quests, with new ones in the place of those that are over. Where the quest of the day was, the place
/// stays free until the next one.
static practice::Quests& QuestsOf(PracticeServer& server, Player& player) {
    auto& quests = player.Get<practice::Quests>();
    // The id is raised before it is given out, so no id comes twice. The collecting handler needs
    // that to tell a quest that is gone from one that never was. One new quest makes the whole
    // list unseen again.
    const auto add = [&] {
        quests.Tasks.push_back(NewTask(server, player, quests.Tasks, ++quests.LastId));
        quests.IsSeen = false;
    };
    // The first call on a new day. An unfinished quest of the day is dropped, while a finished one
    // stays as an ordinary quest until its coins are collected.
    if (quests.Day != Today()) {
        // This has to come before OfTheDay is cleared, as the old quest is found by that id.
        std::erase_if(quests.Tasks,
                      [&](const practice::Task& task) { return task.Id == quests.OfTheDay && !IsDone(task); });
        quests.Day = Today();
        quests.OfTheDay = quests.Replaced = 0;
    }
    // If four quests are still waiting, there is none of the day until a place is free. The loop
    // below counts a missing quest of the day as a taken place: once it is collected, 3 + 1 = 4
    // and nothing is added; once another is collected, 3 + 0 = 3 and one is added.
    if (!quests.OfTheDay && quests.Tasks.size() < questsAtOnce) {
        add();
        quests.OfTheDay = quests.LastId;
    }
    while (quests.Tasks.size() + !HasQuestOfTheDay(quests) < questsAtOnce) add();
    return quests;
}

// The switch is asked before QuestsOf, so the list isn't touched while the feature is off. Timed
// quests, when they are on, take the place of this list altogether.
bool HasQuestToCollect(PracticeServer& server, Player& player) {
    if (!IsUnlocked(player, "quests")) return false;
    if (AreQuestsTimed(server)) return HasTimedQuestToCollect(server, player);
    return IsOn(server, "questsfeature") && std::ranges::any_of(QuestsOf(server, player).Tasks, IsDone);
}

// Nothing resets the multiplier when its time is over; it merely stops counting once Now() has
// reached MultiplierEnd.
static double MultiplierOf(const practice::Quests& quests) {
    return quests.MultiplierEnd > Now() ? quests.Multiplier : 1;
}

// The stored task holds the id and the progress; texts, goal, coins and picture are looked up in
// its kind each time.
static QuestsData Show(PracticeServer& server, Player& player) {
    const practice::Quests& quests = QuestsOf(server, player);
    std::vector<QuestInfo> list;
    for (const practice::Task& task : quests.Tasks) {
        const TaskKind& kind = KindOf(task);
        QuestInfo quest;
        quest.Key = std::to_string(task.Id);
        quest.Name = kind.name;
        quest.Description = Format(kind.description, kind.goal);
        quest.Type = kind.type;
        quest.Reward = kind.coins;
        quest.IconUrl = server.http.url() + "/art/quests/" + kind.picture + ".png";
        quest.ProgressCap = kind.goal;
        quest.Progress = std::min(task.Progress, kind.goal);
        quest.IsTop = task.Id == quests.OfTheDay;
        quest.Color = quest.IsTop ? QuestColor::Gold : QuestColor::Silver;
        // Only the quest of the day is dropped when the day ends, so only it gets a time of its
        // own.
        if (quest.IsTop) quest.SecondsRemain = static_cast<int>(SecondsLeftToday());
        // Taken before the quest is added, so the order begins at 0.
        quest.Order = static_cast<int>(list.size());
        quest.SeenStatus = quests.IsSeen ? QuestSeenStatus::Acknowledged : QuestSeenStatus::New;
        // The same function sets the payment on collecting, so the client shows the factor that is
        // paid as long as it hasn't run out in between.
        quest.Multiplier = static_cast<float>(MultiplierOf(quests));
        quest.MinBet = kind.minBet;
        if (kind.board) quest.Locations = {kind.board};
        list.push_back(std::move(quest));
    }
    QuestsData data;
    data.Quests = std::move(list);
    data.RefreshTime = SecondsLeftToday();
    data.ShowTimer = true;
    data.Status = "ok";
    data.Ack = quests.IsSeen;
    return data;
}

// The mark is set before Show, so this very answer already gives the quests as acknowledged.
static const Answer<GetQuestsRequest> list([](Call& call, const GetQuestsRequest& request) {
    if (request.Ack) QuestsOf(call.server, *call.player).IsSeen = true;
    return Show(call.server, *call.player);
});

static const Answer<QuestAcknowledgedUpdateRequest> seen([](Call& call, const QuestAcknowledgedUpdateRequest&) {
    QuestsOf(call.server, *call.player).IsSeen = true;
});

// Pays a finished quest once. With a LastId of 9, id 12 is refused with 404, id 7 that is no
// longer in the list gets "ok" without coins, and one that is listed but unfinished gets 403.
static const Answer<QuestCollectRequest> collect([](Call& call, const QuestCollectRequest& request) {
    practice::Quests& quests = QuestsOf(call.server, *call.player);
    const auto task = std::ranges::find(quests.Tasks, request.QuestId,
                                        [](const practice::Task& task) { return std::to_string(task.Id); });
    if (std::stoi(request.QuestId) > quests.LastId) throw Refusal(404);
    // It was paid before, and the client has missed the answer.
    if (task == quests.Tasks.end()) return QuestCollectedData{"ok"};
    if (!IsDone(*task)) throw Refusal(403);
    // The coins are worked out before the task is erased, as its kind is read through the
    // iterator. Halves are rounded up: 25 coins at 1.5 make 37.5, so 38 are paid.
    MoveCoins(*call.player, std::llround(KindOf(*task).coins * MultiplierOf(quests)));
    quests.Tasks.erase(task);
    return QuestCollectedData{"ok"};
});

// Replaced goes back to 0 with the new day inside QuestsOf, so the count has to be read through
// it.
static const Answer<CanReplaceQuestRequest> canReplace([](Call& call, const CanReplaceQuestRequest&) {
    const int left = replacementsADay - QuestsOf(call.server, *call.player).Replaced;
    return CanReplaceQuestData{left > 0, "ok", replacementsADay, left};
});

// An id that isn't in the list is no error: the client gets the list as it stands, and no
// replacement is used up. So a repeated request costs nothing.
static const Answer<ReplaceQuestRequest> replace([](Call& call, const ReplaceQuestRequest& request) {
    practice::Quests& quests = QuestsOf(call.server, *call.player);
    const auto task = std::ranges::find(quests.Tasks, request.QuestId,
                                        [](const practice::Task& task) { return std::to_string(task.Id); });
    if (task != quests.Tasks.end()) {
        // A finished quest can't be exchanged, since its coins would be lost with it.
        if (quests.Replaced >= replacementsADay || IsDone(*task)) throw Refusal(403);
        ++quests.Replaced;
        *task = NewTask(call.server, *call.player, quests.Tasks, ++quests.LastId);
    }
    return ReplaceQuestData{"ok", true, std::make_shared<QuestsData>(Show(call.server, *call.player))};
});

// Once the end has passed, the seconds stay at 0 instead of going negative, and the factor beside
// them is 1.
static const Answer<GetQuestsMultiplierRequest> multiplier([](Call& call, const GetQuestsMultiplierRequest&) {
    const practice::Quests& quests = QuestsOf(call.server, *call.player);
    return QuestMultiplierSectionData{std::max<double>(quests.MultiplierEnd - Now(), 0), MultiplierOf(quests)};
});

// The example lets quests pay 1.5 times their coins until 60 seconds from now.
static const Command multiply("multiplier 1.5 60", "quests pay so much more for some seconds",
                              [](PracticeServer& server, Player& player, const Command::Words& words) {
                                  practice::Quests& quests = QuestsOf(server, player);
                                  quests.Multiplier = std::stod(words.at(0));
                                  quests.MultiplierEnd = Now() + std::stoi(words.at(1));
                              });

// Progress stops at the goal: 8 of 10 and 5 more steps make 10. The event carries the new total
// and not the steps.
static void Advance(Player& player, practice::Task& task, int steps) {
    if (!IsUnlocked(player, "quests")) return;
    task.Progress = std::min(task.Progress + steps, KindOf(task).goal);
    player.Get<EventsUpdate>().QuestsProgress.push_back({std::to_string(task.Id), task.Progress});
}

// Quests are counted from 1 here and from 0 in the list. As many steps as the goal are enough from
// any progress, because Advance stops at the goal.
static const Command finish("quest 1 done", "the first quest of the list can be collected",
                            [](PracticeServer& server, Player& player, const Command::Words& words) {
                                practice::Task& task = QuestsOf(server, player).Tasks.at(std::stoi(words.at(0)) - 1);
                                Advance(player, task, KindOf(task).goal);
                            });

// Runs for a finished match through Finish in Results.cpp, as long as the feature is on. Quests
// that the match didn't touch, and those already done, send no event.
static const ResultPart progress("questsfeature",
                                 [](PracticeServer& server, Player& player, const MatchResult& result) {
                                     if (AreQuestsTimed(server)) return;
                                     for (practice::Task& task : QuestsOf(server, player).Tasks) {
                                         const int done = Count(KindOf(task), result);
                                         if (done && !IsDone(task)) Advance(player, task, done);
                                     }
                                 });

}  // namespace game::practice
