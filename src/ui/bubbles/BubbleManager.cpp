#include "ui/bubbles/BubbleManager.h"

#include "contexts/EventHandlers.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass BubbleManager::type = engine::Describe<BubbleManager>("BubbleManager");

void BubbleManager::Inject(EventHandlersContext& eventHandlers) {
    eventHandlers.CreateEntity().AddShowBubbleEventListener(this);
}

void BubbleManager::Updated(const ShowBubbleComponent& bubble, PopupEntity& popup) {
    static const Logger logger(typeid(BubbleManager));
    if (BubbleViewBase* view = GetOrCreateBubble(bubble.Alias, popup))
        view->Activate(popup);
    else
        logger.Warning("BubbleManager.Updated: cannot find bubble with alias {0}", bubble.Alias);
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
