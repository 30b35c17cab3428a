#pragma once

#include "ecs/Systems.h"
#include "popups/PopupAlias.h"

namespace game {

class Contexts;
class EventHandlersContext;

/// The view of a popup is there, in the scene or from a bundle.
bool IsPopupLoaded(EventHandlersContext& eventHandlers, PopupAlias alias);
/// So that it shows without delay later. When it has come, the Cleanup context gets a notice with LoadPopupRequest.
/// Nothing happens if it is there already.
void PreloadPopup(Contexts& contexts, PopupAlias alias);

/// Asks for the views of popups that are wanted, with the waiting popup meanwhile, and lets go of those that aren't.
class PopupLoadingFeature final : public ecs::Feature {
public:
    explicit PopupLoadingFeature(Contexts& contexts);
};

}  // namespace game
