#pragma once

#include <functional>

#include "app/DataGroup.h"
#include "contexts/Quests.h"

namespace engine {
class Animator;
class Selectable;
class Slider;
class Text;
}  // namespace engine

namespace game {

class ParticlesSpawner;
class UrlImage;

/// A quest of the day or the week. It follows its own quest, and pays out when that is collected; who shows it decides
/// what comes after.
class QuestCardView : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    virtual TimedQuestSection Section() const = 0;
    /// Comes up with this quest, after some seconds.
    void Show(const std::string& quest, float delay = 0);
    /// Away, but its place stays.
    void Clear();

    /// Told when the coins have flown.
    std::function<void(QuestCardView& card)> collected;
    bool isPayingOut() const { return _isPayingOut; }

private:
    bool IsMine(const QuestsEntity& entity) const { return entity.card().Key == ViewId; }

    void ViewEnable() override;
    void ViewDisable() override;
    void UpdatedQuest();
    void UpdatedCollecting();
    void UpdatedCollected();

    DataGroup<QuestsEntity, CardComponent, ProgressComponent, QuestCardStateComponent, QuestLockOptionComponent> Quest{
        *this, &QuestCardView::UpdatedQuest, ecs::GroupEvent::Added,
        [this](const QuestsEntity& card) { return IsMine(card); }};
    DataGroup<QuestsEntity, CollectQuestComponent, CardComponent> Collecting{
        *this, &QuestCardView::UpdatedCollecting, AddedOrRemoved,
        [this](const QuestsEntity& card) { return IsMine(card); }};
    DataGroup<QuestsEntity, TimedQuestCollectedComponent> Collected{
        *this, &QuestCardView::UpdatedCollected, ecs::GroupEvent::Added,
        [this](const QuestsEntity& event) { return event.timedQuestCollected().QuestKey == ViewId; }};

    engine::Ref<engine::Text> _name, _description, _progressText, _reward, _minBet;
    engine::Ref<engine::Slider> _progress;
    engine::Ref<UrlImage> _icon;
    engine::Ref<engine::SceneObject> _words, _play;
    engine::Ref<engine::Selectable> _collect;
    engine::Ref<engine::Animator> _look;
    engine::Ref<ParticlesSpawner> _coins;
    float _delay = 0;
    bool _isPayingOut = false;
    engine::Subscription _next;
};

}  // namespace game
