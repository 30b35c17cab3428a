#pragma once

#include "popups/PopupAlias.h"

/// A popup is asked for by an entity with PopupRequest; there is one for each that is open or waits for its turn.
namespace game {

class PopupContext;
class PopupEntity;

/// Null while nobody has asked for it.
PopupEntity* GetPopupEntity(PopupContext& popups, PopupAlias alias);
bool IsShowingNowOrPending(PopupContext& popups, PopupAlias alias);

/// Null when it is there already.
PopupEntity* OpenPopup(PopupContext& popups, PopupAlias alias);
void ClosePopup(PopupContext& popups, PopupAlias alias);

}  // namespace game
