#pragma once

#include "engine/scene/Routine.h"

namespace game::treasureportal {

class UIView_PortalPlacements;
class UIView_WinModal;

/// When the last treasure has come to its tablet, all of them glow one after the other, the arch opens, and the player
/// sees what was won.
engine::Routine WinAnimationRoutine(UIView_PortalPlacements& placements, UIView_WinModal& winModal);

}  // namespace game::treasureportal
