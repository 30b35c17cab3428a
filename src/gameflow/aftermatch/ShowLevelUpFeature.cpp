#include "gameflow/aftermatch/ShowLevelUpFeature.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "util/SoundsEnum.h"

namespace game {
namespace {

class RemoveShowLevelUpOnPopupCloseSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit RemoveShowLevelUpOnPopupCloseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}),
          _levels(contexts.gameFlow().GetGroup(GameFlowMatcher::ShowLevelUp())) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasLevelUpPopup() && popup.hasPopupRequest() && !popup.popupRequest().Show;
    }

    void Execute(const Entities& popups) override {
        for (const PopupEntity& popup : popups)
            for (GameFlowEntity& entity : _levels.entities())
                if (entity.showLevelUp().Level == popup.levelUpPopup().Level) entity.Destroy();
    }

    ecs::GroupOf<GameFlowEntity> _levels;
};

class ShowLevelUpSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ShowLevelUpSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {AddedOrRemoved(GameFlowMatcher::ShowLevelUp())}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        const GameFlowEntity* lowest = nullptr;
        for (const GameFlowEntity& entity : _contexts.gameFlow().GetGroup(GameFlowMatcher::ShowLevelUp()).entities())
            if (!lowest || entity.showLevelUp().Level < lowest->showLevelUp().Level) lowest = &entity;
        if (!lowest) return;
        PopupEntity* popup = OpenPopup(_contexts.popup(), PopupAlias::LevelUp, *this, Layer());
        if (popup) popup->AddLevelUpPopup(lowest->showLevelUp().Level, lowest->showLevelUp().Bonus);
    }

    /// At the end of a match it lies above the result.
    std::optional<PopupLayer> Layer() {
        GameplayContext& gameplay = _contexts.gameplay();
        if (gameplay.hasMatch() && gameplay.match().Status != MatchStatus::Started) return PopupLayer::Generic;
        return {};
    }

    Contexts& _contexts;
};

class PlayLevelUpSoundSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override { return alias == PopupAlias::LevelUp; }
    void OnNotice() override {
        _contexts.dI().soundManager()->PlayOnce(SoundsEnum::LevelUpPopup, SoundGroup::SoundEffect);
    }
};

}  // namespace

ShowLevelUpFeature::ShowLevelUpFeature(Contexts& contexts) {
    Add<RemoveShowLevelUpOnPopupCloseSystem>(contexts);
    Add<ShowLevelUpSystem>(contexts);
    Add<PlayLevelUpSoundSystem>(contexts);
}

}  // namespace game
