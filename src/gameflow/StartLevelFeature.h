#pragma once

#include "popups/PopupAlias.h"

namespace game {

class Contexts;

/// The card of the board that is being started.
PopupAlias GetPregamePopupAlias(Contexts& contexts);

}  // namespace game
