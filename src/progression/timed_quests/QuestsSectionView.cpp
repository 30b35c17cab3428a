/*
 * Shows the quests of one section as a row of cards, reusing card views copied from a template. A
 * change to the quest entities reaches UpdatedQuests, which schedules a Refresh. Refresh first
 * clears the cards whose quest is gone, runs again after a pause, and only then shows the new
 * quests, or the objects that stand for a finished day. A card that is paying out stops a Refresh,
 * and its collected callback starts the next one.
 */
#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "progression/timed_quests/QuestCardView.h"

namespace game {
namespace {

/// The quests of a section, side by side. A row changes only when the coins of a collected card have flown.
class QuestsSectionView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        KeepClear();
        // Refresh shows a hidden card again even when its quest is the same, so the row makes its
        // entrance anew.
        for (QuestCardView* card : _cards) card->object().SetActive(false);
    }
    void ViewDisable() override {
        // A waiting Refresh would otherwise show cards in a view that is switched off.
        _refreshing.End();
        ShowDone(false);
    }

    /// A long row begins and ends beside notches and rounded corners.
    void KeepClear() {
        constexpr float least = 35;
        const engine::Screen& screen = engine::Screen::current();
        engine::Insets& padding = _row->GetComponent<engine::HorizontalLayout>()->padding;
        // Dividing by the scale turns the safe area into the layout's units: an inset of 132 at
        // scale 3 gives 44, while 60 gives 20 and is raised to 35.
        padding.left = std::max(least, screen.safeArea.x / screen.scale());
        padding.right = std::max(least, (screen.width - screen.safeArea.right()) / screen.scale());
    }

    /// The cards hear of the same news in this frame.
    void UpdatedQuests() {
        _refreshing = engine::Stage::current().After(0, [this] { Refresh(); });
    }

    void Refresh() {
        constexpr float pause = .075f, away = .2f;
        // Nothing needs to be scheduled here, as the card's collected callback calls Refresh
        // again.
        if (std::ranges::any_of(_cards, &QuestCardView::isPayingOut)) return;
        const std::vector<const QuestsEntity*> quests = FindQuests();
        // Only the daily section can be done. With no quests at all it counts as done too, since
        // all_of holds for an empty range.
        const bool isDone = _section == TimedQuestSection::Daily && std::ranges::all_of(quests, IsCompleted);
        // An empty list makes every visible card an old one, so a finished day clears the whole
        // row.
        if (ClearOld(isDone ? std::vector<const QuestsEntity*>() : quests)) {
            // The quests are looked up afresh after the pause, as their entities may have changed
            // meanwhile.
            _refreshing = engine::Stage::current().After(away, [this] { Refresh(); });
            return;
        }
        ShowDone(isDone);
        while (_cards.size() < quests.size()) AddCard();
        // Spare cards are hidden and kept for later: with five cards and three quests the last two
        // go dark. A card that already shows its quest is left alone; the others follow one
        // another at .075, .15, .225 and so on.
        for (std::size_t i = 0; i < _cards.size(); ++i) {
            QuestCardView& card = *_cards[i];
            if (isDone || i >= quests.size())
                card.object().SetActive(false);
            else if (const std::string& key = quests[i]->card().Key; key != card.ViewId || !card.object().activeSelf())
                card.Show(key, pause * static_cast<float>(i + 1));
        }
    }

    /// Cards of other quests than these go before anything takes their place. Whether there were any.
    bool ClearOld(const std::vector<const QuestsEntity*>& quests) {
        bool isAny = false;
        for (QuestCardView* card : _cards) {
            const auto isShown = [card](const QuestsEntity* quest) { return quest->card().Key == card->ViewId; };
            // Hidden cards, cards without a quest and cards whose quest is still listed need no
            // clearing.
            if (!card->object().activeSelf() || card->ViewId.empty() || std::ranges::any_of(quests, isShown)) continue;
            card->Clear();
            isAny = true;
        }
        return isAny;
    }

    static bool IsCompleted(const QuestsEntity* quest) {
        return quest->questCardState().Value == QuestCardState::Completed;
    }

    std::vector<const QuestsEntity*> FindQuests() const {
        std::vector<const QuestsEntity*> quests;
        for (const QuestsEntity& quest : C().quests().GetGroup(QuestsMatcher::Card()).entities())
            if (quest.card().Type == _section) quests.push_back(&quest);
        // Quests with an equal Order keep the sequence in which the group gave them.
        std::ranges::stable_sort(quests, {}, [](const QuestsEntity* quest) { return quest->card().Order; });
        return quests;
    }

    void ShowDone(bool isDone) {
        for (const auto& object : _done) object->SetActive(isDone);
    }

    void AddCard() {
        auto* card = _template->Copy(_row.get()).GetComponent<QuestCardView>();
        card->collected = [this](QuestCardView&) { Refresh(); };
        _cards.push_back(card);
    }

    TimedQuestSection _section{};
    engine::Ref<engine::SceneObject> _row, _template;
    /// In place of the cards when all are collected.
    std::vector<engine::Ref<engine::SceneObject>> _done;
    // Grows to the largest number of quests shown so far and doesn't shrink.
    std::vector<QuestCardView*> _cards;
    // Either the Refresh after a change or the one after clearing.
    engine::Subscription _refreshing;

    DataGroup<QuestsEntity, CardComponent, QuestCardStateComponent> Quests{*this, &QuestsSectionView::UpdatedQuests,
                                                                           AddedOrRemoved};
};

const engine::ComponentClass QuestsSectionView::type =
    engine::Describe<QuestsSectionView>("QuestsSectionView",
                                        {{"section", &QuestsSectionView::_section},
                                         {"row", &QuestsSectionView::_row},
                                         {"template", &QuestsSectionView::_template},
                                         {"done", &QuestsSectionView::_done, engine::Optional}},
                                        {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
