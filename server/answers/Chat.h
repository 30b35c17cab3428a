#pragma once

namespace game::practice {

class PracticeServer;
class Room;
struct Seat;

/// Now and then the folk of the inn say something about their match; the lead is in pips.
void Comment(PracticeServer& server, Room& room, const Seat& speaker, int lead);

}  // namespace game::practice
