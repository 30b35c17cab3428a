#pragma once

#include <cstdint>
#include <string>

#include "multiplayer/PvFMatchingState.h"
#include "util/TimeSpan.h"

/// A match with somebody the player knows. PlayWithFriend says that it is on: from the table for friends being set
/// until the lobby is back, and the search, the chat and the results heed it.
namespace game {

class Contexts;
class PlayWithFriendsContext;

bool IsInMatchingState(PlayWithFriendsContext& friends, PvFMatchingState state);
/// The one that the player has entered or been given; empty without one.
std::string InviteCode(PlayWithFriendsContext& friends);
/// The least that the chosen stake asks for; the board's own bet when there is nothing to choose.
std::int64_t ChosenBet(PlayWithFriendsContext& friends, std::int64_t betOfBoard);
/// How long an invitation stays open; zero when strangers are played with.
TimeSpan TimeForFriend(Contexts& contexts);

}  // namespace game
