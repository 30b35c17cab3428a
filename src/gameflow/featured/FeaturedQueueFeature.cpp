#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/FlowSection.h"
#include "backend/requests/GetFeaturedQueueRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("FeaturedQueueFeature");

static FeaturedEntity* FindNext(FeaturedContext& featured, int current) {
    FeaturedEntity* next = nullptr;
    for (FeaturedEntity& item : featured.GetGroup(FeaturedMatcher::QueueItem()).entities())
        if (item.operationStatus().Value == OperationState::Todo && item.order().Value > current &&
            (!next || item.order().Value < next->order().Value))
            next = &item;
    return next;
}

static void GoOn(FeaturedContext& featured) {
    // Below the first order, 0, so that the first signal after Build, when nothing is in progress
    // yet, starts the first step.
    int current = -1;
    for (FeaturedEntity& item : featured.GetGroup(FeaturedMatcher::QueueItem()).entities()) {
        if (item.operationStatus().Value != OperationState::InProgress) continue;
        item.ReplaceOperationStatus(OperationState::Executed);
        // Should several items be in progress, all are closed and the queue goes on after the
        // highest of them.
        current = std::max(current, item.order().Value);
    }
    // When Finished itself was running there is no next one, and its new status sets off the
    // cleanup.
    if (FeaturedEntity* next = FindNext(featured, current)) next->ReplaceOperationStatus(OperationState::InProgress);
}

/// However many say that the step is over, the queue moves on by one.
static void FeaturedQueueOperationFeature(ecs::Feature& operation, Contexts& contexts) {
    FeaturedContext& featured = contexts.featured();

    operation.On("FeaturedQueueOperationSystem", featured, {FeaturedMatcher::ReadyToNextFeaturedQueueStep()}, [&] {
        // The signals are used up before GoOn runs, so that they can't move the queue a second
        // time.
        for (FeaturedEntity& signal : featured.GetGroup(FeaturedMatcher::ReadyToNextFeaturedQueueStep()).entities())
            signal.Destroy();
        GoOn(featured);
    });
}

static void AddItem(FeaturedContext& featured, FeaturedQueueStepAlias alias, int order) {
    FeaturedEntity& item = featured.CreateEntity();
    item.AddOrder(order);
    item.AddOperationStatus(OperationState::Todo);
    item.AddQueueItem(alias);
}

static void Build(FeaturedContext& featured, const std::vector<FlowItem>& steps) {
    int order = 0;
    // Only accepted steps use up an order, which keeps the gapless numbers that Enqueue counts on.
    // If the second of three types is unknown, the others get 0 and 1, and Finished gets 2. A
    // Finished sent by the server is refused, because it would end the queue early.
    for (const FlowItem& step : steps) {
        const auto alias = ParseEnum<FeaturedQueueStepAlias>(step.Type);
        if (alias && *alias != FeaturedQueueStepAlias::Finished)
            AddItem(featured, *alias, order++);
        else
            logger.Warning("There is no step '{0}'", step.Type);
    }
    // Added for an empty list too, with order 0, so that whoever waits for the end of the queue
    // gets one.
    AddItem(featured, FeaturedQueueStepAlias::Finished, order);
    FinishFeaturedStep(featured);
}

/// A queue that is on its way or under way does for whoever else wants one.
struct Inquiry {
    // True from the sending until the answer, the failure or the departure to a board.
    bool IsOpen = false;
    engine::Subscription Answer;
};

static void AskForQueue(Contexts& contexts, FlowType type, Inquiry& inquiry) {
    // The entity that asked is already destroyed, so a request refused here is dropped and not
    // made up for later.
    if (inquiry.IsOpen || contexts.featured().GetGroup(FeaturedMatcher::QueueItem()).count() > 0) return;
    logger.Debug("[InitFeaturedQueueSystem] flow type: {0}", type);
    // Set before sending: the callbacks clear it, and that has to hold even if one of them is
    // called at once.
    inquiry.IsOpen = true;
    GetFeaturedQueueRequest request;
    request.Type = type;
    const auto onAnswer = [&](const Request<GetFeaturedQueueRequest>& answered) {
        logger.Debug("Got featured queue config");
        inquiry.IsOpen = false;
        // The player may have chosen a board in the meantime; the queue then consists of Finished
        // alone.
        const bool isLeaving = contexts.gameFlow().hasStartLevel();
        Build(contexts.featured(), isLeaving ? std::vector<FlowItem>() : answered.Response.FlowItems);
    };
    const auto onFailure = [&](std::exception_ptr failure) {
        logger.Error("[InitFeaturedQueueSystem] GetFeaturedQueueRequest error {0}", engine::WhatOf(failure));
        inquiry.IsOpen = false;
        // A failed request gives a queue of Finished alone, so the flow goes on without any news
        // or offers.
        Build(contexts.featured(), {});
    };
    inquiry.Answer = contexts.dI().requestManager()->Send(std::move(request))(onAnswer, onFailure);
}

static void SendFeaturedQueueRequestFeature(ecs::Feature& request, Contexts& contexts) {
    FeaturedContext& featured = contexts.featured();
    auto& inquiry = request.Keep<Inquiry>();

    request.On("SendFeaturedQueueRequestSystem", featured, {FeaturedMatcher::FeaturedQueue()}, [&] {
        // Several requests in one pass become one, with the type of the entity that was read last.
        FlowType type{};
        for (FeaturedEntity& flow : featured.GetGroup(FeaturedMatcher::FeaturedQueue()).entities()) {
            type = flow.featuredQueue().Type;
            flow.Destroy();
        }
        AskForQueue(contexts, type, inquiry);
    });
    // Who is on the way to a board wants to see nothing else, and waits for no answer.
    request.On("FeaturedQueueSkipSystem", contexts.gameFlow(), {GameFlowMatcher::StartLevel()}, [&] {
        if (!contexts.gameFlow().hasStartLevel()) return;
        // An open inquiry and a running queue exclude each other, as AskForQueue sends nothing
        // while there are items. The open inquiry is given up before Build, so that a late answer
        // doesn't add a second queue to this one.
        if (std::exchange(inquiry.IsOpen, false)) {
            inquiry.Answer = {};
            Build(featured, {});
        } else if (GetCurrentStepAlias(featured) != FeaturedQueueStepAlias::None) {
            ForceFinishQueue(featured);
        }
    });
}

static const char* NameOfFlow(GameFlowContext& gameFlow) {
    if (gameFlow.isAppLaunchInProgress()) return "AppLaunchFlow";
    return gameFlow.isBackToLobbyInProgress() ? "BackToLobbyFlow" : "Not provided";
}

static void FeaturedQueueCleanUpFeature(ecs::Feature& end, Contexts& contexts) {
    FeaturedContext& featured = contexts.featured();

    end.On("FeaturedQueueLogSystem", featured, {FeaturedMatcher::OperationStatus()}, [&](const FeaturedEntity& item) {
        if (item.hasQueueItem())
            logger.Debug("[FeaturedQueueLogSystem] Step name: {0}, operation status: {1}, provided by {2}",
                         item.queueItem().StepAlias, item.operationStatus().Value, NameOfFlow(contexts.gameFlow()));
    });
    end.On("FeaturedQueueCleanUpSystem", featured, {FeaturedMatcher::OperationStatus()},
           [&](const FeaturedEntity& item) {
               if (item.hasQueueItem() && item.queueItem().StepAlias == FeaturedQueueStepAlias::Finished &&
                   item.operationStatus().Value == OperationState::Executed)
                   for (FeaturedEntity& entity : featured.entities()) entity.Destroy();
           });
}

// Declares a function through its type; the definition is in FeaturedQueueExecutiveFeature.cpp.
FeatureRules FeaturedQueueExecutiveFeature;

/// Asks the server what to show in the lobby, and shows it step by step.
void FeaturedQueueFeature(ecs::Feature& features, Contexts& contexts) {
    // The cleanup is listed last, after the systems that still need the items whose status has
    // changed.
    AddFeatures(features, contexts,
                {FeaturedQueueOperationFeature, SendFeaturedQueueRequestFeature, FeaturedQueueExecutiveFeature,
                 FeaturedQueueCleanUpFeature});
}

}  // namespace game
