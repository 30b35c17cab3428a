#include "gameflow/featured/FeaturedQueueExecutiveFeature.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "contexts/Contexts.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

struct FeaturedStep {
    FeaturedQueueStepAlias Alias;
    /// False when there is nothing to show.
    bool (*Show)(Contexts& contexts);
    /// The step is over when this closes.
    PopupAlias Popup;
};

bool ShowWelcome(Contexts& contexts) {
    if (!HasValidWelcomeConfig(contexts.gameInfo())) return false;
    PopupEntity* popup = OpenPopup(contexts.popup(), PopupAlias::Welcome);
    if (popup) popup->AddWelcomBonusInfo(FindConfig(contexts.gameInfo())->UserInfo->Wb->Amount);
    return popup;
}

bool HasIcon(GameResourcesContext& resources, const std::string& levelIndex) {
    for (const GameResourcesEntity& entity : resources.GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == levelIndex) return true;
    return false;
}

/// The lobby opens the popup.
bool ShowUnlockedLocation(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const auto unlocked = gameFlow.GetGroup(GameFlowMatcher::BoardUnlocked()).entities();
    if (unlocked.size() == 0 || gameFlow.hasStartLevel() || gameFlow.isQuestUnlockedEvent() ||
        IsShowingNowOrPending(contexts.popup(), PopupAlias::Any))
        return false;
    const std::string& index = unlocked[unlocked.size() - 1].boardUnlocked().Index;
    if (!GetLevelInfo(contexts.gameInfo(), index) || !HasIcon(contexts.gameResources(), index)) return false;
    gameFlow.isTryShowBoardUnlockPopup(true);
    return true;
}

constexpr FeaturedStep steps[] = {
    {FeaturedQueueStepAlias::Welcome, ShowWelcome, PopupAlias::Welcome},
    {FeaturedQueueStepAlias::UnlockLocation, ShowUnlockedLocation, PopupAlias::LevelUnlocked},
};

const FeaturedStep* FindStep(FeaturedQueueStepAlias alias) {
    const auto found = std::ranges::find(steps, alias, &FeaturedStep::Alias);
    return found == std::end(steps) ? nullptr : found;
}

/// What this version of the game doesn't know is passed over.
class ShowStepSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    explicit ShowStepSystem(Contexts& contexts)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::OperationStatus()}), _contexts(contexts) {}

private:
    bool Filter(FeaturedEntity& entity) override {
        return entity.hasQueueItem() && entity.operationStatus().Value == OperationState::InProgress;
    }

    void Execute(const Entities& items) override {
        static const Logger logger("FeaturedQueueExecutiveFeature");
        const FeaturedQueueStepAlias alias = items[0].queueItem().StepAlias;
        logger.Debug("Execute current applaunch state = {0}", alias);
        // The flow that asked for the queue ends it.
        if (alias == FeaturedQueueStepAlias::Finished) return ShowWaiting(_contexts.popup(), false, *this);
        const FeaturedStep* step = FindStep(alias);
        if (!step || !step->Show(_contexts)) FinishFeaturedStep(_contexts.featured());
    }

    Contexts& _contexts;
};

class EndStepSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit EndStepSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override {
        const FeaturedStep* step = FindStep(GetCurrentStepAlias(_contexts.featured()));
        return step && popup.hasPopupRequest() && !popup.popupRequest().Show &&
               popup.popupRequest().Alias == step->Popup;
    }

    /// Who has chosen a board wants to see nothing else.
    void Execute(const Entities&) override {
        if (_contexts.gameFlow().hasStartLevel())
            ForceFinishQueue(_contexts.featured());
        else
            FinishFeaturedStep(_contexts.featured());
    }

    Contexts& _contexts;
};

/// Another popup may have been faster.
class EndStepWithoutUnlockPopupSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit EndStepWithoutUnlockPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::TryShowBoardUnlockPopup())}),
          _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override {
        return GetCurrentStepAlias(_contexts.featured()) == FeaturedQueueStepAlias::UnlockLocation &&
               !IsShowingNowOrPending(_contexts.popup(), PopupAlias::LevelUnlocked);
    }
    void Execute(const Entities&) override { FinishFeaturedStep(_contexts.featured()); }

    Contexts& _contexts;
};

}  // namespace

FeaturedQueueExecutiveFeature::FeaturedQueueExecutiveFeature(Contexts& contexts) {
    Add<ShowStepSystem>(contexts);
    Add<EndStepSystem>(contexts);
    Add<EndStepWithoutUnlockPopupSystem>(contexts);
}

}  // namespace game
