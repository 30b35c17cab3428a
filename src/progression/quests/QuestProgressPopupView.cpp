#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "popups/views/PopupView.h"
#include "progression/QuestProgressStrip.h"
#include "progression/quests/ClassicQuests.h"

namespace game {
namespace {

class QuestProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::QuestProgress; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (!request.Show || !popup.hasProgressAction()) return;
        const ProgressActionComponent& progress = popup.progressAction();
        const GameInfoEntity* entity = FindQuest(C().gameInfo(), progress.QuestKey);
        if (!entity) return;
        const QuestInfoComponent& quest = entity->questInfo();
        _strip->Show({quest.Name, quest.IconUrl, progress.From, progress.To, quest.ProgressCap});
    }

    engine::Ref<QuestProgressStrip> _strip;
};

const engine::ComponentClass QuestProgressPopupView::type = engine::Describe<QuestProgressPopupView>(
    "QuestProgressPopupView", {{"strip", &QuestProgressPopupView::_strip}}, {}, &PopupView::type);

}  // namespace
}  // namespace game
