#include "ui/bubbles/BubbleManager.h"

#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass BubbleManager::type = engine::Describe<BubbleManager>("BubbleManager");

void BubbleManager::Show(const PopupEntity& request) {
    const BubbleAlias alias = request.showBubble().Alias;
    if (BubbleViewBase* view = GetOrCreateBubble(alias, request))
        view->Activate(request);
    else
        Log().Warning("There is no bubble '{0}'", alias);
}

BubbleViewBase* BubbleManager::GetOrCreateBubble(BubbleAlias alias, const PopupEntity& request) const {
    const BubbleViewBase* busy = nullptr;
    for (BubbleViewBase* view : object().GetComponentsInChildren<BubbleViewBase>(true)) {
        if (view->Alias() != alias) continue;
        if (view->CanTake(request)) return view;
        busy = view;
    }
    return busy ? busy->object().Copy(busy->object().parent()).GetComponent<BubbleViewBase>() : nullptr;
}

}  // namespace game
