#include "ui/bubbles/BubbleManager.h"

#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass BubbleManager::type = engine::Describe<BubbleManager>("BubbleManager");

void BubbleManager::Show(const PopupEntity& request) {
    const BubbleAlias alias = request.showBubble().Alias;
    for (BubbleViewBase* view : object().GetComponentsInChildren<BubbleViewBase>(true))
        if (view->Alias() == alias) return view->Activate(request);
    Log().Warning("There is no bubble '{0}'", alias);
}

}  // namespace game
