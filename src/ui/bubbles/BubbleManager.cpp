/*
 * Finds a bubble with the requested alias below its object, or copies a busy one when none is
 * idle, and activates it.
 */
#include "ui/bubbles/BubbleManager.h"

#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass BubbleManager::type = engine::Describe<BubbleManager>("BubbleManager");

void BubbleManager::Show(const PopupEntity& request) {
    const BubbleAlias alias = request.showBubble().Alias;
    BubbleViewBase *busy = nullptr, *idle = nullptr;
    for (BubbleViewBase* view : object().GetComponentsInChildren<BubbleViewBase>(true)) {
        if (view->Alias() != alias) continue;
        // A Single bubble counts as idle even while it is on, so it is neither ended nor copied.
        const bool isIdle = view->Single() || !view->object().activeSelf();
        if (!isIdle) view->End();
        (isIdle ? idle : busy) = view;
    }
    // The copy gets the same parent, so later requests find it and can use it again once it is
    // off.
    if (!idle && busy) idle = busy->object().Copy(busy->object().parent()).GetComponent<BubbleViewBase>();
    if (!idle) return Log().Warning("BubbleManager.Updated: cannot find bubble with alias {0}", alias);
    idle->Activate(request);
}

}  // namespace game
