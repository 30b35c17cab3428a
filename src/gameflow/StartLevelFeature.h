#pragma once

#include "ecs/Systems.h"
#include "popups/PopupAlias.h"

namespace game {

class Contexts;

/// Takes a board from the player's choice to where its pictures are loaded:
///
///     contexts.gameFlow().ReplaceStartLevel(level.Index, needBoardDescriptionPopup, couponId, ...);
///
/// Whatever comes to nothing removes StartLevel again.
class StartLevelFeature : public ecs::Feature {
public:
    explicit StartLevelFeature(Contexts& contexts);
};

/// The card of the board that is being started.
PopupAlias GetPregamePopupAlias(Contexts& contexts);

/// Tells when all that the chosen board needs is there, and lets go of it afterwards.
class GameplayResourcesFeature : public ecs::Feature {
public:
    explicit GameplayResourcesFeature(Contexts& contexts);
};

}  // namespace game
