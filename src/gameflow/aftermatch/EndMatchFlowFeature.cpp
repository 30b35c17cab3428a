#include "gameflow/aftermatch/EndMatchFlowFeature.h"

#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "contexts/Achievements.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/MatchLevel.h"
#include "popups/AfterPopupsSystem.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "util/SoundsEnum.h"

namespace game {
namespace {

/// Runs each time the flow enters a state.
class EndMatchStepSystem : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit EndMatchStepSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::EndMatchFlow()}), _contexts(contexts) {}

protected:
    Contexts& _contexts;
};

class EndMatchFlowShowMatchResultSystem final : public EndMatchStepSystem {
public:
    using EndMatchStepSystem::EndMatchStepSystem;

private:
    bool Filter(GameplayEntity&) override {
        return PassedState(_contexts.gameplay(), EndMatchState::ShowAchievedItem) &&
               !IsShowingNowOrPending(_contexts.popup(), PopupAlias::EndGameYouWon) &&
               !IsShowingNowOrPending(_contexts.popup(), PopupAlias::YouLost);
    }
    void Execute(const Entities&) override { _contexts.gameplay().CreateEntity().isReadyToShowMatchResult(true); }
};

class PlayYouWonSoundSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override { return alias == PopupAlias::EndGameYouWon; }
    void OnNotice() override { _contexts.dI().soundManager()->PlayOnce(SoundOfVictory(), SoundGroup::SoundEffect); }

    const char* SoundOfVictory() {
        const PopupEntity* popup = GetPopupEntity(_contexts.popup(), PopupAlias::EndGameYouWon);
        const MatchWinType type =
            popup && popup->hasMatchResultPopup() ? popup->matchResultPopup().WinType : MatchWinType::Normal;
        if (type == MatchWinType::Backgammon) return SoundsEnum::WinBackgammonPopup;
        return type == MatchWinType::Gammon ? SoundsEnum::WinGammonPopup : SoundsEnum::WinNormalPopup;
    }
};

class EndMatchFlowShowAchievedPopupSystem final : public EndMatchStepSystem {
public:
    using EndMatchStepSystem::EndMatchStepSystem;

private:
    bool Filter(GameplayEntity&) override { return IsIn(_contexts.gameplay(), EndMatchState::Init); }
    void Execute(const Entities&) override {
        _contexts.gameplay().ReplaceEndMatchFlow(HasAchievement() ? EndMatchState::ShowAchievedItem
                                                                  : EndMatchState::QuestsReadyToCollect);
    }

    bool HasAchievement() {
        if (IsShowingNowOrPending(_contexts.popup(), PopupAlias::VirtualItemAchieved)) return true;
        const auto scores =
            _contexts.achievements().GetGroup(AchievementsMatcher::AchievementsScoreProgress()).entities();
        if (scores.size() == 0 || !IsShowingNowOrPending(_contexts.popup(), PopupAlias::AchievementProgress))
            return false;
        const AchievementStatus status = scores[0].achievementsScoreProgress().Status;
        return status == AchievementStatus::StageCompleted || status == AchievementStatus::Achieved;
    }
};

/// Goes on when the last of its popups has closed.
class EndMatchPopupClosedSystem final : public PopupClosedSystem {
public:
    EndMatchPopupClosedSystem(Contexts& contexts, EndMatchState state, std::vector<PopupAlias> popups,
                              EndMatchState next)
        : PopupClosedSystem(contexts), _state(state), _popups(std::move(popups)), _next(next) {}

private:
    bool Concerns(PopupAlias alias) override {
        return IsIn(_contexts.gameplay(), _state) && std::ranges::count(_popups, alias);
    }
    void OnNotice() override { _contexts.gameplay().ReplaceEndMatchFlow(_next); }

    EndMatchState _state;
    std::vector<PopupAlias> _popups;
    EndMatchState _next;
};

class EndMatchFlowItemAchievedPopupTimerStartSystem final : public EndMatchStepSystem {
public:
    using EndMatchStepSystem::EndMatchStepSystem;

private:
    bool Filter(GameplayEntity&) override { return IsIn(_contexts.gameplay(), EndMatchState::ShowAchievedItem); }
    void Execute(const Entities&) override {
        StartTimer(_contexts.timers(), TimerName::WaitShowItemAchievedPopup, TimeSpan::FromSeconds(5));
    }
};

class EndMatchFlowItemAchievedPopupTimerEndSystem final : public TimerCompletedSystem {
public:
    explicit EndMatchFlowItemAchievedPopupTimerEndSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::WaitShowItemAchievedPopup) {}

private:
    bool Matters() override {
        return IsIn(_contexts.gameplay(), EndMatchState::ShowAchievedItem) &&
               !IsShowingNowOrPending(_contexts.popup(), PopupAlias::VirtualItemAchieved);
    }
    void OnCompleted() override { _contexts.gameplay().ReplaceEndMatchFlow(EndMatchState::QuestsReadyToCollect); }
};

class EndMatchFlowShowCompletedQuestsSystem final : public EndMatchStepSystem {
public:
    using EndMatchStepSystem::EndMatchStepSystem;

private:
    bool Filter(GameplayEntity&) override { return IsWaiting(); }

    /// The result comes first.
    void Execute(const Entities&) override {
        GameplayContext& gameplay = _contexts.gameplay();
        if (!gameplay.hasMatchResult() || !gameplay.matchResult().QuestsCollectAvailable)
            return gameplay.ReplaceEndMatchFlow(EndMatchState::Ended);
        _opening = engine::Stage::current().After(2.5, [this] {
            const bool isTimed = IsTimedQuestsFeatureOn(_contexts.gameInfo());
            if (IsWaiting())
                OpenPopup(_contexts.popup(),
                          isTimed ? PopupAlias::TimedQuestsCollectPopup : PopupAlias::QuestsCollectPopup, *this);
        });
    }

    bool IsWaiting() { return IsIn(_contexts.gameplay(), EndMatchState::QuestsReadyToCollect); }

    engine::Subscription _opening;
};

/// Nobody is left at a table where nothing happens any more: without a popup that leads on, the player goes home.
class LeaveEmptyTableSystem final : public AfterPopupsSystem {
public:
    using AfterPopupsSystem::AfterPopupsSystem;

private:
    bool IsWaiting() override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (!IsIn(gameFlow, GameState::Gameplay) || gameFlow.hasRestartMatching() || gameFlow.hasStartLevel())
            return false;
        return PassedState(_contexts.gameplay(), EndMatchState::ShowAchievedItem) ||
               (!_contexts.gameplay().hasMatch() && !_contexts.matching().hasMatchingFlow());
    }
    void GoOn() override { ReturnToLobby(_contexts.gameFlow()); }
};

}  // namespace

EndMatchFlowFeature::EndMatchFlowFeature(Contexts& contexts)
    : ToggleableFeature("End Game Flow Feature", false, contexts.gameFlow(), {GameFlowMatcher::GameState()},
                        [&contexts](GameFlowEntity&) { return IsIn(contexts.gameFlow(), GameState::Gameplay); }) {
    using enum EndMatchState;
    Add<EndMatchFlowShowMatchResultSystem>(contexts);
    Add<PlayYouWonSoundSystem>(contexts);
    Add<EndMatchFlowShowAchievedPopupSystem>(contexts);
    Add<EndMatchPopupClosedSystem>(contexts, ShowAchievedItem, std::vector{PopupAlias::VirtualItemAchieved},
                                   QuestsReadyToCollect);
    Add<EndMatchFlowItemAchievedPopupTimerStartSystem>(contexts);
    Add<EndMatchFlowItemAchievedPopupTimerEndSystem>(contexts);
    Add<EndMatchFlowShowCompletedQuestsSystem>(contexts);
    Add<EndMatchPopupClosedSystem>(contexts, QuestsReadyToCollect,
                                   std::vector{PopupAlias::QuestsCollectPopup, PopupAlias::TimedQuestsCollectPopup},
                                   Ended);
    Add<LeaveEmptyTableSystem>(contexts);
}

}  // namespace game
