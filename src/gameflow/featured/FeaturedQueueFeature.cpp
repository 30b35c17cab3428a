#include "gameflow/featured/FeaturedQueueFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/records/FlowSection.h"
#include "backend/requests/GetFeaturedQueueRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedQueueExecutiveFeature.h"
#include "util/Logger.h"

namespace game {
namespace {

const Logger logger("FeaturedQueueFeature");

/// However many say that the step is over, the queue moves on by one.
class FeaturedQueueOperationSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    explicit FeaturedQueueOperationSystem(Contexts& contexts)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::ReadyToNextFeaturedQueueStep()}),
          _items(contexts.featured().GetGroup(FeaturedMatcher::QueueItem())) {}

private:
    bool Filter(FeaturedEntity& entity) override { return entity.isReadyToNextFeaturedQueueStep(); }

    void Execute(const Entities& signals) override {
        for (FeaturedEntity& signal : signals) signal.Destroy();
        int current = -1;
        for (FeaturedEntity& item : _items.entities()) {
            if (item.operationStatus().Value != OperationState::InProgress) continue;
            item.ReplaceOperationStatus(OperationState::Executed);
            current = std::max(current, item.order().Value);
        }
        if (FeaturedEntity* next = FindNext(current)) next->ReplaceOperationStatus(OperationState::InProgress);
    }

    FeaturedEntity* FindNext(int current) {
        FeaturedEntity* next = nullptr;
        for (FeaturedEntity& item : _items.entities())
            if (item.operationStatus().Value == OperationState::Todo && item.order().Value > current &&
                (!next || item.order().Value < next->order().Value))
                next = &item;
        return next;
    }

    ecs::GroupOf<FeaturedEntity> _items;
};

class SendFeaturedQueueRequestSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    explicit SendFeaturedQueueRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::FeaturedQueue()}), _contexts(contexts) {}

private:
    bool Filter(FeaturedEntity& entity) override { return entity.hasFeaturedQueue(); }

    void Execute(const Entities& flows) override {
        FlowType type{};
        for (FeaturedEntity& flow : flows) {
            type = flow.featuredQueue().Type;
            flow.Destroy();
        }
        // A queue that is on its way or under way does for both.
        if (!_isAsking && _contexts.featured().GetGroup(FeaturedMatcher::QueueItem()).count() == 0) Ask(type);
    }

    void Ask(FlowType type) {
        logger.Debug("[InitFeaturedQueueSystem] flow type: {0}", type);
        _isAsking = true;
        GetFeaturedQueueRequest request;
        request.Type = type;
        const auto onAnswer = [this](const Request<GetFeaturedQueueRequest>& answered) {
            logger.Debug("Got featured queue config");
            Build(answered.Response.FlowItems);
        };
        const auto onFailure = [this](std::exception_ptr failure) {
            engine::LogFailure(failure);
            Build({});
        };
        _answer = _contexts.dI().requestManager()->Send(std::move(request))(onAnswer, onFailure);
    }

    void Build(const std::vector<FlowItem>& steps) {
        _isAsking = false;
        int order = 0;
        for (const FlowItem& step : steps) {
            const auto alias = ParseEnum<FeaturedQueueStepAlias>(step.Type);
            if (alias && *alias != FeaturedQueueStepAlias::Finished)
                AddItem(*alias, order++);
            else
                logger.Warning("There is no step '{0}'", step.Type);
        }
        AddItem(FeaturedQueueStepAlias::Finished, order);
        FinishFeaturedStep(_contexts.featured());
    }

    void AddItem(FeaturedQueueStepAlias alias, int order) {
        FeaturedEntity& item = _contexts.featured().CreateEntity();
        item.AddOrder(order);
        item.AddOperationStatus(OperationState::Todo);
        item.AddQueueItem(alias);
    }

    Contexts& _contexts;
    bool _isAsking = false;
    engine::Subscription _answer;
};

class FeaturedQueueLogSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    explicit FeaturedQueueLogSystem(Contexts& contexts)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::OperationStatus()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(FeaturedEntity& entity) override { return entity.hasOperationStatus() && entity.hasQueueItem(); }

    void Execute(const Entities& items) override {
        const char* flow = _gameFlow.isAppLaunchInProgress()     ? "AppLaunchFlow"
                           : _gameFlow.isBackToLobbyInProgress() ? "BackToLobbyFlow"
                                                                 : "Not provided";
        for (const FeaturedEntity& item : items)
            logger.Debug("[FeaturedQueueLogSystem] Step name: {0}, operation status: {1}, provided by {2}",
                         item.queueItem().StepAlias, item.operationStatus().Value, flow);
    }

    GameFlowContext& _gameFlow;
};

class FeaturedQueueCleanUpSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    explicit FeaturedQueueCleanUpSystem(Contexts& contexts)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::OperationStatus()}), _featured(contexts.featured()) {}

private:
    bool Filter(FeaturedEntity& entity) override {
        return entity.hasQueueItem() && entity.queueItem().StepAlias == FeaturedQueueStepAlias::Finished &&
               entity.operationStatus().Value == OperationState::Executed;
    }

    void Execute(const Entities&) override {
        for (FeaturedEntity& entity : _featured.entities()) entity.Destroy();
    }

    FeaturedContext& _featured;
};

}  // namespace

FeaturedQueueFeature::FeaturedQueueFeature(Contexts& contexts) {
    Add<FeaturedQueueOperationSystem>(contexts);
    Add<SendFeaturedQueueRequestSystem>(contexts);
    Add<FeaturedQueueExecutiveFeature>(contexts);
    Add<FeaturedQueueLogSystem>(contexts);
    Add<FeaturedQueueCleanUpSystem>(contexts);
}

}  // namespace game
