#pragma once

#include <cstdint>
#include <string>

namespace game {
struct WalletData;
}

namespace game::practice {

class Player;
class Players;
class PracticeServer;

/// The only way coins come and go. The next answer tells the client; Refused when there aren't enough.
void MoveCoins(Player& player, std::int64_t amount);

/// Pays for something that counts only once. False when the player had it before.
bool PayOnce(Player& player, const std::string& reason, std::int64_t coins);

/// What the client has counted by itself at the player's first table.
void PayPromise(Player& player);

/// Puts coins on the table, where they stay until the match is over.
void Stake(Player& player, std::int64_t amount);
/// Clears the player's side of the table and pays what they get: their stake and as much again for a win, nothing for a
/// loss.
void Settle(Player& player, std::int64_t amount);

/// After a restart: the matches are gone, and what lay on their tables belongs to the players.
void ReturnStakes(const Players& players);

WalletData WalletOf(Player& player);
/// Shows it at once, without waiting for the next answer.
void ShowWallet(PracticeServer& server, Player& player);

}  // namespace game::practice
