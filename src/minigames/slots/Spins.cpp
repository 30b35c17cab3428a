/*
 * Answers questions about the run of spins and about the reels by reading the slots context,
 * without changing anything in it.
 */
#include "minigames/slots/Spins.h"

#include "contexts/Slots.h"

namespace game {

static bool HasSpinsLeft(SlotsContext& slots) {
    // A missing amount counts like 0, so callers may ask before any run has begun.
    return slots.hasSlotsAutoSpinAmount() && slots.slotsAutoSpinAmount().Amount > 0;
}

bool HasAnyFreeSpins(SlotsContext& slots) { return slots.hasFreeSpins() && HasSpinsLeft(slots); }

bool IsAutoSpins(SlotsContext& slots) { return slots.isSlotsAutoSpin() && HasSpinsLeft(slots); }

SlotsEntity* GetReelEntityById(SlotsContext& slots, int id) {
    for (SlotsEntity& reel : slots.GetGroup(SlotsMatcher::SlotsReel()).entities())
        if (reel.slotsReel().Id == id) return &reel;
    return nullptr;
}

bool HasAllReels(SlotsContext& slots) {
    return GetReelEntityById(slots, 0) && GetReelEntityById(slots, 1) && GetReelEntityById(slots, 2);
}

}  // namespace game
