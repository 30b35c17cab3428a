#pragma once

#include <functional>
#include <optional>

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"

namespace engine {
class Animator;
class Selectable;
class Slider;
class Text;
}  // namespace engine

namespace game {

class ParticlesSpawner;
class UrlImage;

/// A note on the quests' board: one place, whatever quest is there. When its quest has been paid, it lets the coins fly
/// and goes by itself, as it does when the quest is gone for another reason.
class QuestBarView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    /// Pins a copy of the note to the board, after some seconds; its place is kept from the beginning.
    static QuestBarView& Pin(const engine::SceneObject& note, engine::SceneObject& board, GameInfoEntity& quest,
                             float delay = 0);
    static bool IsPinned(const engine::SceneObject& board, const GameInfoEntity& quest);
    /// A note that is paying out keeps its place until then.
    static bool IsAnyLeaving(const engine::SceneObject& board);

    /// Told when the quest has been collected.
    std::function<void()> collected;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void UpdatedQuests();
    void UpdatedAnswer();

    void Show(const QuestInfoComponent& quest);
    void ShowProgress(const QuestInfoComponent& quest, bool isGrowing);
    engine::Routine Leave();
    engine::Routine PayOut();

    DataGroup<GameInfoEntity, QuestInfoComponent> Quests{*this, &QuestBarView::UpdatedQuests, AddedOrRemoved};
    DataGroup<PlayerDataEntity, ReplaceQuestPressedComponent> Pressed{*this, &QuestBarView::UpdatedAnswer,
                                                                      AddedOrRemoved};
    DataGroup<PlayerDataEntity, CanReplaceQuestComponent> Answer{*this, &QuestBarView::UpdatedAnswer, AddedOrRemoved};

    std::optional<ecs::WeakEntity> _place;
    /// As it was last.
    QuestInfoComponent _quest;
    float _delay = 0;
    bool _isLeaving = false;
    engine::Subscription _coming;

    engine::Ref<engine::Text> _title, _description, _progressText, _rewardAmount, _multiplier, _message;
    engine::Ref<engine::Slider> _progress;
    engine::Ref<UrlImage> _icon;
    engine::Ref<engine::SceneObject> _gold, _play, _seal, _time, _confirmation, _choice;
    engine::Ref<engine::Selectable> _collect, _replace;
    engine::Ref<ParticlesSpawner> _coins;
};

}  // namespace game
