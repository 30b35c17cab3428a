#pragma once

#include <string_view>
#include <vector>

/// The quests on the notice board, which are there while those of the day and the week are switched off. The server
/// owns them; the game keeps a copy, with an entity for each place on the board.
namespace game {

class Contexts;
class GameInfoContext;
class GameInfoEntity;
struct QuestsData;

bool AreClassicQuestsOn(GameInfoContext& gameInfo);
/// Not before the player's level, unless they were bought.
bool AreQuestsUnlocked(GameInfoContext& gameInfo);

/// Asks the server for the list. Seen are the quests that the player has in front of the eyes.
void UpdateQuests(Contexts& contexts, bool areSeen);
/// Quests that are no longer in the list are gone, except for the one that was replaced: a new one takes its place.
void TakeQuests(Contexts& contexts, const QuestsData& data, std::string_view replaced = {});

/// Null without such a quest.
GameInfoEntity* FindQuest(GameInfoContext& gameInfo, std::string_view key);
/// Those to collect come first, then the quest of the day.
std::vector<GameInfoEntity*> SortedQuests(GameInfoContext& gameInfo);
bool IsAnyQuestReady(GameInfoContext& gameInfo);

// What the player does with a quest.

/// Leads through the lobby to a board that counts.
void PlayQuest(Contexts& contexts, std::string_view key);
void CollectQuest(Contexts& contexts, std::string_view key);
/// Asks whether it can be replaced: CanReplaceQuest tells, for the quest that was asked for last.
void AskToReplaceQuest(Contexts& contexts, std::string_view key);
void ReplaceQuest(Contexts& contexts, std::string_view key);
/// The player has changed their mind.
void KeepQuests(Contexts& contexts);

}  // namespace game
