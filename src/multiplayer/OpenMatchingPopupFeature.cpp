#include "multiplayer/OpenMatchingPopupFeature.h"

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/IncreaseBet.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/MatchingFlow.h"
#include "multiplayer/MatchingStateSystem.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

/// The next search doesn't show the last opponent.
class ClearPlayerDetailsSystem final : public MatchingStateSystem {
public:
    explicit ClearPlayerDetailsSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::OpenMatchingPopup) {}

private:
    void OnState() override {
        GameInfoEntity* opponent = OpponentEntity(_contexts.gameInfo());
        if (!opponent) return;
        PlayerInfoComponent info = opponent->playerInfo();
        info.Name.clear();
        info.Avatar = info.CounrtyBage = nullptr;
        opponent->Put(info);
    }
};

void OpenMatchingPopup(Contexts& contexts, const Caller& caller) {
    OpenPopup(contexts.popup(), PopupAlias::Matching, caller);
}

class OpenRegularMatchingPopupSystem final : public MatchingStateSystem {
public:
    explicit OpenRegularMatchingPopupSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::OpenMatchingPopup) {}

private:
    void OnState() override {
        if (!IsShowingNow(_contexts.popup(),
                          {PopupAlias::BoardDescriptionPopup, PopupAlias::BtbPregamePopup,
                           PopupAlias::AchievementsPregamePopup, PopupAlias::PvFBoardDescriptionPopup}))
            OpenMatchingPopup(_contexts, *this);
    }
};

class OpenMatchingPopupWhenPregamePopupClosedSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return IsPregamePopup(alias) && IsInState(_contexts.matching(), MatchingState::OpenMatchingPopup);
    }
    void OnNotice() override { OpenMatchingPopup(_contexts, *this); }
};

class OpenMatchingWithoutPregameSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit OpenMatchingWithoutPregameSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameplayResourcesState() &&
               entity.gameplayResourcesState().State == ResourceState::Downloaded &&
               _contexts.gameFlow().hasStartLevel() && !_contexts.gameFlow().startLevel().NeedBoardDescriptionPopup &&
               !_contexts.increaseBet().isNewLevelPlayClicked();
    }
    void Execute(const Entities&) override { InitiateMatchingFlow(_contexts.matching()); }

    Contexts& _contexts;
};

}  // namespace

OpenMatchingPopupFeature::OpenMatchingPopupFeature(Contexts& contexts) {
    Add<ClearPlayerDetailsSystem>(contexts);
    Add<OpenRegularMatchingPopupSystem>(contexts);
    Add<OpenMatchingPopupWhenPregamePopupClosedSystem>(contexts);
    Add<OpenMatchingWithoutPregameSystem>(contexts);
}

}  // namespace game
