#pragma once

#include <functional>
#include <string>

#include "util/WideEnums.h"

namespace ecs {
class Feature;
}

namespace game {

class Contexts;

/// The card of the board that is being started.
PopupAlias GetPregamePopupAlias(Contexts& contexts);

/// A rule for when all that the chosen board needs is there.
void OnBoardLoaded(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<void()> handler);

}  // namespace game
