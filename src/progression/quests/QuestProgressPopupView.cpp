/*
 * Shows how far a quest has moved, from the progress action that ShowNext attaches to the popup.
 * The quest itself is looked up by key for its name, icon and cap, and a popup whose quest is gone
 * closes itself.
 */
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/QuestProgressStrip.h"
#include "progression/quests/ClassicQuests.h"
#include "util/Logger.h"

namespace game {
namespace {

class QuestProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::QuestProgress; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        const ProgressActionComponent& progress = popup.progressAction();
        const GameInfoEntity* entity = FindQuest(C().gameInfo(), progress.QuestKey);
        // It has waited for a popup in which the quest was collected.
        if (request.Show && !entity) {
            Log().Error("Do update quests. Can't show Quest progress for '{0}'", progress.QuestKey);
            ClosePopup(C().popup(), GetPopupAlias(), *this);
            return;
        }
        PopupView::PopupUpdated(request, popup);
        // On hiding, the quest may be missing, so entity must not be read before this return.
        if (!request.Show) return;
        const QuestInfoComponent& quest = entity->questInfo();
        // From and To come from the action, since the stored quest already has the new progress
        // and no longer knows where it started.
        _strip->Show({quest.Name, quest.IconUrl, progress.From, progress.To, quest.ProgressCap});
    }

    engine::Ref<QuestProgressStrip> _strip;
};

const engine::ComponentClass QuestProgressPopupView::type = engine::Describe<QuestProgressPopupView>(
    "QuestProgressPopupView", {{"strip", &QuestProgressPopupView::_strip}}, {}, &PopupView::type);

}  // namespace
}  // namespace game
