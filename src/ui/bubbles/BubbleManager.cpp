#include "ui/bubbles/BubbleManager.h"

#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass BubbleManager::type = engine::Describe<BubbleManager>("BubbleManager");

void BubbleManager::Show(const PopupEntity& request) {
    const BubbleAlias alias = request.showBubble().Alias;
    BubbleViewBase *busy = nullptr, *free = nullptr;
    for (BubbleViewBase* view : object().GetComponentsInChildren<BubbleViewBase>(true)) {
        if (view->Alias() != alias) continue;
        const bool isFree = view->Single() || !view->object().activeSelf();
        if (!isFree) view->End();
        (isFree ? free : busy) = view;
    }
    if (!free && busy) free = busy->object().Copy(busy->object().parent()).GetComponent<BubbleViewBase>();
    if (!free) return Log().Warning("There is no bubble '{0}'", alias);
    free->Activate(request);
}

}  // namespace game
