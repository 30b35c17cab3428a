/*
 * Shows how far a single quest has come. The numbers come from the progress that OpenNext put on
 * the popup entity, the name, icon and cap from the quest's card, which is looked up at each
 * update. If the card is gone or completed by then, the popup closes instead of showing.
 */
#include "contexts/Popup.h"
#include "contexts/Quests.h"
#include "engine/scene/Fields.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/QuestProgressStrip.h"
#include "progression/timed_quests/TimedQuests.h"

namespace game {
namespace {

class TimedQuestsProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ProgressionPopup::TimedQuestProgress; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The popup entity must carry the progress before this runs, as it is read even when the
        // popup is being hidden.
        const ProgressActionComponent& progress = popup.progressAction();
        const QuestsEntity* quest = FindQuestCard(C().quests(), progress.QuestKey);
        // It has waited for a popup in which the quest was collected, or for the next day.
        if (request.Show && (!quest || quest->questCardState().Value == QuestCardState::Completed)) {
            // The base class isn't told of this request to show. The closing lets the next news
            // have its turn.
            ClosePopup(C().popup(), GetPopupAlias(), *this);
            return;
        }
        PopupView::PopupUpdated(request, popup);
        // When hiding, the quest may be null, so this has to come before its card is read.
        if (!request.Show) return;
        const CardComponent& card = quest->card();
        _daily->SetActive(card.Type == TimedQuestSection::Daily);
        _weekly->SetActive(card.Type == TimedQuestSection::Weekly);
        // The strip gets both ends of the step, such as from 2 to 3 of 5.
        _strip->Show({card.Name, card.IconUrl, progress.From, progress.To, card.ProgressCap});
    }

    engine::Ref<QuestProgressStrip> _strip;
    engine::Ref<engine::SceneObject> _daily, _weekly;
};

const engine::ComponentClass TimedQuestsProgressPopupView::type =
    engine::Describe<TimedQuestsProgressPopupView>("TimedQuestsProgressPopupView",
                                                   {{"strip", &TimedQuestsProgressPopupView::_strip},
                                                    {"daily", &TimedQuestsProgressPopupView::_daily},
                                                    {"weekly", &TimedQuestsProgressPopupView::_weekly}},
                                                   {}, &PopupView::type);

}  // namespace
}  // namespace game
