/*
 * Gives the current step its turn, shows it when the lobby is free, and ends it when its popup
 * closes. An item that becomes InProgress fills the one Turn that the systems share; a check in
 * each frame takes it from there and calls the step's Show. The two popup systems look up the
 * current step in the queue instead, since by then the Turn has been emptied. Each way out goes
 * through FinishFeaturedStep or ForceFinishQueue, which let the queue move on.
 */
#include <algorithm>

#include "backend/hubs/SignalrManager.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "economy/purchases/PurchaseRequest.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/CommonPopups.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

/// A step that has its turn and isn't shown yet.
struct Turn {
    // Null while no step waits to be shown; the check in each frame then does nothing.
    const FeaturedStep* Step = nullptr;
    /// Seconds of the clock.
    double End = 0;
};

constexpr double Patience = 10;

double Now() { return engine::Stage::current().clock().time(); }

/// What this version of the game doesn't know is passed over.
void Begin(Contexts& contexts, FeaturedQueueStepAlias alias, Turn& turn) {
    Log().Debug("Execute current applaunch state = {0}", alias);
    // The flow that asked for the queue ends it.
    if (alias == FeaturedQueueStepAlias::Finished) return ShowWaiting(contexts.popup(), false);
    // Replaces whatever turn was left. The time runs from here, also while the player is away from
    // the lobby or has a popup open.
    turn = {FeaturedStep::Find(alias), Now() + Patience};
    // Without a description nothing could ever end the step, so it ends at once.
    if (!turn.Step) FinishFeaturedStep(contexts.featured());
}

/// Whether the lobby still asks the server of the last match if that is running.
bool IsAskingForMatch(Contexts& contexts) {
    // The holder is asked first, because the manager is dereferenced right after it.
    return contexts.dI().hasSignalRManagerHolder() && contexts.dI().signalRManager()->hasGameplayConnection() &&
           !contexts.matching().hasMatchingFlow() && !contexts.gameFlow().hasStartLevel();
}

void Show(Contexts& contexts, Turn& turn) {
    // Emptied before Show is called, so that a step is shown once. It is put back below for a step
    // that isn't ready.
    const Turn asked = std::exchange(turn, {});
    const auto& [alias, show, asksToClose, gone] = asked.Step->description;
    // The queue may have moved on since the turn began; such a turn is dropped without a signal,
    // which would end the wrong step.
    if (GetCurrentStepAlias(contexts.featured()) != alias) return;
    // Who has chosen a board wants to see nothing else.
    if (contexts.gameFlow().hasStartLevel() || contexts.gameFlow().hasPlayBoardAction())
        return ForceFinishQueue(contexts.featured());
    const FeaturedStepStart start = show(contexts);
    // The old End is kept, so asking again wins no time. A turn begun at 100 ends at 110: NotYet
    // at 109 is asked again, NotYet at 110 counts as nothing to show.
    if (start == FeaturedStepStart::NotYet && Now() < asked.End)
        turn = asked;
    else if (start != FeaturedStepStart::Shown)
        FinishFeaturedStep(contexts.featured());
}

// The member pointer picks which of the step's two lists of popups is searched.
void EndIfOneOf(Contexts& contexts, Turn& turn, std::vector<PopupAlias> FeaturedStep::Description::*ends,
                PopupAlias popup) {
    const FeaturedStep* step = FeaturedStep::Find(GetCurrentStepAlias(contexts.featured()));
    if (!step || IsPurchasing(contexts) || !std::ranges::count(step->description.*ends, popup)) return;
    // A step that ends while it still waits must not be shown afterwards.
    turn = {};
    if (contexts.gameFlow().hasStartLevel())
        ForceFinishQueue(contexts.featured());
    else
        FinishFeaturedStep(contexts.featured());
}

}  // namespace

/// Shows each step when it has its turn, and notices when it is over.
void FeaturedQueueExecutiveFeature(ecs::Feature& steps, Contexts& contexts) {
    // Kept by the feature, since the systems below hold a reference to it long after this function
    // has returned.
    auto& turn = steps.Keep<Turn>();

    steps.On("BeginFeaturedStepSystem", contexts.featured(), {FeaturedMatcher::OperationStatus()},
             [&](const FeaturedEntity& item) {
                 if (item.hasQueueItem() && item.operationStatus().Value == OperationState::InProgress)
                     Begin(contexts, item.queueItem().StepAlias, turn);
             });
    steps.EachFrame("ShowFeaturedStepSystem", [&] {
        if (!turn.Step || !IsMomentForFeaturedStep(contexts)) return;
        // The question about a running match may use up half of the patience. A turn that ends at
        // 110 waits for it until 105, and is then shown regardless.
        const bool canWait = Now() < turn.End - Patience / 2;
        if (!canWait || !IsAskingForMatch(contexts)) Show(contexts, turn);
    });
    steps.On("FeaturedStepAskedToCloseSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
             [&](const PopupEntity& popup) {
                 if (!popup.popupRequest().Show)
                     EndIfOneOf(contexts, turn, &FeaturedStep::Description::EndsWhenAskedToClose,
                                popup.popupRequest().Alias);
             });
    steps.On("FeaturedStepGoneSystem", contexts.cleanup(), {CleanupMatcher::UiPopupPlayAnimation()},
             [&](const CleanupEntity& closed) {
                 EndIfOneOf(contexts, turn, &FeaturedStep::Description::EndsWhenGone,
                            closed.uiPopupPlayAnimation().Alias);
             });
}

}  // namespace game
