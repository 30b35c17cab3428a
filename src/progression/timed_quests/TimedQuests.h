#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "app/TimerName.h"
#include "progression/TimedQuestSection.h"

/// Quests of the day and of the week. The server owns them; the game keeps a copy, with an entity for each section and
/// for each card.
namespace game {

class Contexts;
class GameInfoEntity;
class QuestsContext;
class QuestsEntity;
struct TimedQuestScreenData;

/// Sections that the server leaves out stay as they were; cards that it no longer lists in a section are gone.
void TakeTimedQuests(QuestsContext& quests, const TimedQuestScreenData& data);
/// For the answer to a question that is asked now. One that another overtakes would bring back what is over: then the
/// server is asked again.
std::function<void(const TimedQuestScreenData&)> TakeUnlessOvertaken(QuestsContext& quests);

/// Null without such a card or section.
QuestsEntity* FindQuestCard(QuestsContext& quests, std::string_view key);
QuestsEntity* GetSection(QuestsContext& quests, TimedQuestSection type);
/// Of the time until the section begins anew.
TimerName TimerOf(TimedQuestSection section);
bool IsReadyToCollect(const QuestsEntity& card);

/// Whether the section has something that the player hasn't seen or collected.
bool HasNews(QuestsContext& quests, TimedQuestSection section);

/// The board to play the quest on: the server's choice, else by the player's bet. Null if none is open to the player.
GameInfoEntity* FindQuestBoard(Contexts& contexts, const QuestsEntity& card);
/// The smallest bet that counts.
std::int64_t GetQuestMinBet(const Contexts& contexts, const QuestsEntity& card);

}  // namespace game
