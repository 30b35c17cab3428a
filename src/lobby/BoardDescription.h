#pragma once

#include <cstdint>

#include "lobby/BoardView.h"

/// What the popups before a match have in common.
namespace game {

class Contexts;
class PopupEntity;
struct LevelInfoComponent;

/// As the checkers will stand.
void ShowBoard(BoardView& view, const PopupEntity& popup);
/// What a match for that bet puts into the player's vault; 0 without a vault.
std::int64_t VaultGain(Contexts& contexts, const LevelInfoComponent& board, std::int64_t bet);

}  // namespace game
