#pragma once

/// What the slot machine is about to do.
namespace game {

class SlotsContext;
class SlotsEntity;

/// The machine owes the player spins that cost nothing.
bool HasAnyFreeSpins(SlotsContext& slots);
/// It goes on by itself, also when it gives free spins.
bool IsAutoSpins(SlotsContext& slots);

/// Null if there is none.
SlotsEntity* GetReelEntityById(SlotsContext& slots, int id);
bool HasAllReels(SlotsContext& slots);

}  // namespace game
