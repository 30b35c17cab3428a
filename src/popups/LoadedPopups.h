#pragma once

#include "util/WideEnums.h"

namespace engine {
class SceneObject;
}

/// The views of popups that are there, in the scene or from a bundle. Each is an entity in the View context.
namespace game {

class Contexts;
class PopupEntity;

/// From now on the popups whose views stand on the object or below it count as loaded.
void AddPopupViews(Contexts& contexts, engine::SceneObject& object);
void RemovePopupViews(Contexts& contexts, PopupAlias alias);

bool IsPopupLoaded(Contexts& contexts, PopupAlias alias);
/// So that it shows without delay later. When it has come, the Cleanup context gets a notice with LoadPopupRequest.
/// Nothing happens if it is there already.
void PreloadPopup(Contexts& contexts, PopupAlias alias);
/// Tells its view what the popup is to do and to say.
void UpdatePopupView(Contexts& contexts, PopupEntity& popup);

}  // namespace game
