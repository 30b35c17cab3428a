/*
 * Two small reactive views write quest data into scene fields. Each holds data groups that call
 * one of its methods when a watched component changes, and that method rebuilds the display from
 * the current state, so calls may repeat without harm. One drives a badge with a number, the other
 * a panel with a multiplier and a countdown.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/Quests.h"
#include "progression/quests/ClassicQuests.h"
#include "ui/widgets/CountdownView.h"
#include "util/Format.h"

/// What the lobby shows of the quests.
namespace game {
namespace {

/// How many quests can be collected or are new.
class QuestNotificationView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedQuestsData() {
        int count = 0;
        // Locked quests leave the count at 0, which hides the badge. Otherwise both tests are
        // added up as numbers: one quest to collect and two others that are new make 3.
        if (AreQuestsUnlocked(C().gameInfo()))
            for (const GameInfoEntity* quest : SortedQuests(C().gameInfo()))
                count += IsReadyToCollect(quest->questInfo()) + (quest->questInfo().SeenStatus == QuestSeenStatus::New);
        _notification->SetActive(count > 0);
        _counter->text(std::to_string(count));
    }

    DataGroup<GameInfoEntity, QuestInfoComponent> QuestsData{*this, &QuestNotificationView::UpdatedQuestsData,
                                                             AddedOrRemoved};
    // Unlocking replaces the config without touching a quest, so the count has to follow the
    // config too.
    DataGroup<GameInfoEntity, QuestsConfigComponent> Config{*this, &QuestNotificationView::UpdatedQuestsData};

    engine::Ref<engine::SceneObject> _notification;
    engine::Ref<engine::Text> _counter;
};

const engine::ComponentClass QuestNotificationView::type = engine::Describe<QuestNotificationView>(
    "QuestNotificationView",
    {{"badge", &QuestNotificationView::_notification}, {"count", &QuestNotificationView::_counter}}, {},
    &ReactiveViewBase::type);

/// How much more quests bring, and for how long.
class SupersizedQuestsTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedQuestsMultiplier() {
        // The panel is switched before the return, so that it goes away when the multiplier is
        // removed; below there must be one to read.
        _panel->SetActive(bool{QuestsMultiplier});
        if (!QuestsMultiplier) return;
        _multiplier->text(Format("Quests X{0}", QuestsMultiplier->Value));
        _countdown->CountTo(QuestsMultiplier->End);
    }

    DataGroup<GameInfoEntity, QuestsMultiplierComponent> QuestsMultiplier{
        *this, &SupersizedQuestsTimerView::UpdatedQuestsMultiplier, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _panel;
    engine::Ref<engine::Text> _multiplier;
    engine::Ref<CountdownView> _countdown;
};

const engine::ComponentClass SupersizedQuestsTimerView::type =
    engine::Describe<SupersizedQuestsTimerView>("SupersizedQuestsTimerView",
                                                {{"panel", &SupersizedQuestsTimerView::_panel},
                                                 {"multiplier", &SupersizedQuestsTimerView::_multiplier},
                                                 {"countdown", &SupersizedQuestsTimerView::_countdown}},
                                                {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
