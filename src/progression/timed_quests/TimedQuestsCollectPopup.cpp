/*
 * Fills a fixed set of cards with finished quests and refills a card once its quest has been
 * collected. Enabling the view empties the cards and deals; a card that reports a collection is
 * cleared and the deal runs again; a deal that leaves all cards empty closes the popup. The cards'
 * ViewId holds the state between deals: empty means free, otherwise it is the key of the quest
 * shown.
 */
#include <algorithm>

#include "engine/scene/Fields.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/timed_quests/QuestCardView.h"
#include "progression/timed_quests/TimedQuests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/TimedQuestsCollectPopupView.h"

namespace game {
namespace {

/// Deals the quests that are done, each into a free place of its section, until the player has collected all of them.
class TimedQuestsCollectPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ProgressionPopup::TimedQuestsCollectPopup; }

private:
    void ViewAwake() override {
        for (const auto& card : _cards)
            card->collected = [this](QuestCardView& collected) {
                collected.Clear();
                Deal();
            };
    }
    void ViewEnable() override {
        for (const auto& card : _cards) {
            // Deal passes over cards that have an id, so one left from the last showing would keep
            // its place blocked.
            card->ViewId.clear();
            card->object().SetActive(false);
        }
        Deal();
    }

    void Deal() {
        // FindNext leaves out keys that are already on cards, so Show has to set the ViewId before
        // the next card is looked at. With two free daily cards and A, B and C ready, A and B are
        // dealt, and C comes when either is collected.
        for (const auto& card : _cards)
            if (const QuestsEntity* quest = card->ViewId.empty() ? FindNext(card->Section()) : nullptr)
                card->Show(quest->card().Key);
        // This also closes a popup that was opened with nothing to collect.
        if (std::ranges::all_of(_cards, [](const auto& card) { return card->ViewId.empty(); }))
            ClosePopup(C().popup(), GetPopupAlias(), *this);
    }

    const QuestsEntity* FindNext(TimedQuestSection section) const {
        for (const QuestsEntity& quest : C().quests().GetGroup(QuestsMatcher::Card()).entities())
            if (quest.card().Type == section && IsReadyToCollect(quest) &&
                !std::ranges::count(_cards, quest.card().Key, &QuestCardView::ViewId))
                return &quest;
        return nullptr;
    }

    std::vector<engine::Ref<QuestCardView>> _cards;
};

const engine::ComponentClass TimedQuestsCollectPopupView::type = engine::Describe<TimedQuestsCollectPopupView>(
    "TimedQuestsCollectPopupView", {{"cards", &TimedQuestsCollectPopupView::_cards}}, {}, &PopupView::type);

const ViewInput input(ViewsLookup::TimedQuestsCollectPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TimedQuestsCollectPopupView::ContinueBtn,
               [&] { ClosePopup(contexts.popup(), ProgressionPopup::TimedQuestsCollectPopup); });
});

}  // namespace
}  // namespace game
