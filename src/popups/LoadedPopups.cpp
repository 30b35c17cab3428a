/*
 * Keeps track of loaded popup views as entities in the View context. AddPopupViews makes one for
 * each view it finds, and the other functions search them by alias through ViewsOf.
 */
#include "popups/LoadedPopups.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "contexts/View.h"
#include "engine/scene/SceneObject.h"
#include "popups/views/PopupView.h"

namespace game {

/// Of one bundle there may be several.
static std::vector<ViewEntity*> ViewsOf(Contexts& contexts, PopupAlias alias) {
    // Collected first, so that RemovePopupViews can destroy the entities without changing the
    // group while it is being walked through.
    std::vector<ViewEntity*> views;
    for (ViewEntity& entity : contexts.view().GetGroup(ViewMatcher::LoadedPopup()).entities()) {
        const engine::Ref<PopupView> view = entity.loadedPopup().View;
        // An entity whose view reference is empty is passed over, so it doesn't count as loaded.
        if (view && view->GetPopupAlias() == alias) views.push_back(&entity);
    }
    return views;
}

void AddPopupViews(Contexts& contexts, engine::SceneObject& object) {
    for (PopupView* view : object.GetComponentsInChildren<PopupView>(true))
        contexts.view().CreateEntity().AddLoadedPopup(*view);
}

void RemovePopupViews(Contexts& contexts, PopupAlias alias) {
    for (ViewEntity* view : ViewsOf(contexts, alias)) view->Destroy();
}

bool IsPopupLoaded(Contexts& contexts, PopupAlias alias) { return !ViewsOf(contexts, alias).empty(); }

void PreloadPopup(Contexts& contexts, PopupAlias alias) {
    if (!IsPopupLoaded(contexts, alias)) contexts.popup().CreateEntity().AddLoadPopupRequest(alias);
}

void UpdatePopupView(Contexts& contexts, PopupEntity& popup) {
    // A copy, so that each view gets the same request even if one changes it on the popup.
    const PopupRequestComponent request = popup.popupRequest();
    for (const ViewEntity* view : ViewsOf(contexts, request.Alias)) view->loadedPopup().View->Updated(request, popup);
}

}  // namespace game
