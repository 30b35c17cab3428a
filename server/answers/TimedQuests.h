#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// Quests of the day or the week take the place of the classic ones.
bool AreQuestsTimed(const PracticeServer& server);
bool HasTimedQuestToCollect(PracticeServer& server, Player& player);

}  // namespace game::practice
