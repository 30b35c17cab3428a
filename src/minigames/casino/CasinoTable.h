#pragma once

/// Where the player sits in the Card Room.
namespace game {

class Contexts;

/// The table belongs to the road of the challenge.
bool IsInChallengeLocation(Contexts& contexts);
/// There, the challenge asks for wins with 21 points.
bool IsInChallengeWinBy21Location(Contexts& contexts);

}  // namespace game
