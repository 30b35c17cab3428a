#pragma once

#include <vector>

/// The three reels turn until the server has said what they are to show.
namespace game {

class Contexts;
class SlotsContext;

/// One after the other.
void StartReels(Contexts& contexts);
/// The symbols by their numbers, row by row.
void LandReels(SlotsContext& slots, const std::vector<int>& matrix);
/// As soon as they show what they must. Without an answer they turn on.
void StopReels(SlotsContext& slots);
/// At once, whatever they show.
void HaltReels(Contexts& contexts);
bool AreReelsStill(SlotsContext& slots);
/// They turn on without a sound.
void SilenceReels(Contexts& contexts);

}  // namespace game
