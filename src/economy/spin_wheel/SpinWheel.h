#pragma once

#include <string>

namespace game {

class Contexts;
class PopupEntity;
struct SpinWheelConfig;
struct SpinWheelPrize;

/// With the extra wheel for spins that are paid for. Null if it is open already.
PopupEntity* OpenSpinWheel(Contexts& contexts, const SpinWheelConfig& wheel, bool isExtra);

/// What the popup of the wheel does next, told to its view.
void PassSpinWheelEvent(PopupEntity& popup, const std::string& event);

/// What the popup's wheel holds.
const std::vector<SpinWheelPrize>& ShownPrizes(const PopupEntity& popup);
/// Null if it isn't on that wheel.
const SpinWheelPrize* FindShownPrize(const PopupEntity& popup, int id);

}  // namespace game
