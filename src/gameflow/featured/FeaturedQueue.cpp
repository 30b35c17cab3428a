/*
 * Works on a queue of steps that lives as entities in the featured context, each with an order, an
 * operation status and an alias. Finishing a step doesn't touch the queue itself: it creates a
 * signal entity, and FeaturedQueueOperationSystem answers it by moving on. The item called
 * Finished marks the end and has to keep the highest order.
 */
#include "gameflow/featured/FeaturedQueue.h"

#include "contexts/Contexts.h"
#include "contexts/Featured.h"
#include "gameflow/GameStates.h"
#include "popups/PopupRequests.h"
#include "util/Format.h"

namespace game {

static auto QueueItems(FeaturedContext& featured) { return featured.GetGroup(FeaturedMatcher::QueueItem()).entities(); }

FeaturedQueueStepAlias GetCurrentStepAlias(FeaturedContext& featured) {
    for (const FeaturedEntity& item : QueueItems(featured))
        if (item.operationStatus().Value == OperationState::InProgress) return item.queueItem().StepAlias;
    return FeaturedQueueStepAlias::None;
}

bool IsMomentForFeaturedStep(Contexts& contexts) {
    return IsIn(contexts.gameFlow(), GameState::Lobby) && !IsPlayerAsked(contexts.popup());
}

void FinishFeaturedStep(FeaturedContext& featured) { featured.CreateEntity().isReadyToNextFeaturedQueueStep(true); }

void RepeatFeaturedStep(FeaturedContext& featured) {
    for (FeaturedEntity& item : QueueItems(featured))
        if (item.operationStatus().Value == OperationState::InProgress)
            item.ReplaceOperationStatus(OperationState::InProgress);
}

void ForceFinishQueue(FeaturedContext& featured) {
    for (FeaturedEntity& item : QueueItems(featured))
        if (item.operationStatus().Value == OperationState::Todo &&
            item.queueItem().StepAlias != FeaturedQueueStepAlias::Finished)
            item.ReplaceOperationStatus(OperationState::Skip);
    FinishFeaturedStep(featured);
}

void Enqueue(FeaturedContext& featured, FeaturedQueueStepAlias stepAlias) {
    const auto items = QueueItems(featured);
    const auto end = std::ranges::find(items, FeaturedQueueStepAlias::Finished,
                                       [](const FeaturedEntity& item) { return item.queueItem().StepAlias; });
    if (end == items.end())
        throw std::runtime_error(Format(
            "FeaturedContext: Wrong attempt to Enqueue featured item to inactive flow. StepAlias: {0}", stepAlias));
    // The count includes Finished and the orders run from 0 without gaps. Of three items Finished
    // has order 2: it moves to 3, and the new step takes 2.
    const int length = static_cast<int>(items.size());
    (*end).ReplaceOrder(length);
    FeaturedEntity& item = featured.CreateEntity();
    item.AddOrder(length - 1);
    item.AddOperationStatus(OperationState::Todo);
    item.AddQueueItem(stepAlias);
}

}  // namespace game
