/*
 * Starts the downloads of a popup's pictures, shows the waiting popup meanwhile, and hands the
 * result over on the main thread. Success and failure both take the waiting popup away first and
 * then act on the popup only if it is still wanted. The popup is held weakly in between, because
 * it can be closed or destroyed while the pictures are on their way.
 */
#include "popups/PopupPictures.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/rx/Observable.h"
#include "popups/PopupRequests.h"
#include "resources/Downloads.h"
#include "util/Logger.h"

namespace game {

void LoadPictures(Contexts& contexts, PopupEntity& popup, const std::vector<std::string>& urls,
                  std::function<void(PopupEntity& popup, const std::vector<engine::SpritePtr>& pictures)> use) {
    // Copied now because the log messages need it even when the entity is gone.
    const PopupAlias alias = popup.popupRequest().Alias;
    // The player may have left before they come.
    const auto whileOpen = [entity = ecs::WeakEntity(popup), alias](const auto& act, const char* otherwise) {
        auto* popup = static_cast<PopupEntity*>(entity.get());
        // An entity that is alive may still be on its way out, with Show false. It counts as
        // closed, like one that was destroyed.
        if (popup && popup->hasPopupRequest() && popup->popupRequest().Show)
            act(*popup);
        else
            Log().Warning(otherwise, alias);
    };
    const auto onPictures = [&contexts, whileOpen,
                             use = std::move(use)](const std::vector<engine::SpritePtr>& pictures) {
        // This stands outside the check, so the waiting popup goes even when the popup it was
        // shown for has gone.
        ShowWaiting(contexts.popup(), false);
        whileOpen(
            [&](PopupEntity& popup) {
                // The content is put in place before the popup is marked as updated, so whoever
                // reacts to the mark finds the pictures there.
                use(popup, pictures);
                popup.isPopupUpdated(true);
            },
            "Content for {0} popup was downloaded, but popup was destroyed before");
    };
    const auto onFailure = [&contexts, whileOpen, alias](std::exception_ptr failure) {
        Log().Warning("The pictures of {0} can't be had: {1}", alias, engine::WhatOf(failure));
        ShowWaiting(contexts.popup(), false);
        whileOpen(
            [&](PopupEntity& popup) {
                // Set before the request is turned off, in the same order as in ClosePopup, so
                // that the reason is known when the closing is noticed.
                popup.isPopupClosedByCloseButtonClick(true);
                ReplacePopupRequest(popup, alias, false);
            },
            "Content for {0} popup was not downloaded, and it was destroyed before");
    };
    std::vector<engine::Observable<engine::SpritePtr>> pictures;
    for (const std::string& url : urls) pictures.push_back(LoadPicture(contexts, url));
    // Comes before the subscription, so that the call that hides it can't run first, however soon
    // the pictures arrive.
    ShowWaiting(contexts.popup(), true);
    engine::rx::Zip(pictures).ObserveOnMainThread()(onPictures, onFailure).Forget();
}

}  // namespace game
