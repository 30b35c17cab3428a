#include "gameflow/IdleFeature.h"

#include "app/BuildSettings.h"
#include "backend/http/AppSleepHandlerSystem.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Purchases.h"
#include "engine/scene/Stage.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/Logger.h"

namespace game {
namespace {

class IdleTickExecuteSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit IdleTickExecuteSystem(Contexts& contexts) : _gameInfo(contexts.gameInfo()) {}

    void Execute() override {
        const float idle = _gameInfo.hasIdleTime() ? _gameInfo.idleTime().Time : 0;
        _gameInfo.ReplaceIdleTime(idle + engine::Stage::current().clock().deltaTime());
    }

private:
    GameInfoContext& _gameInfo;
};

class IdleAnyInputHandleSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit IdleAnyInputHandleSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::InputEvent()}), _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(InputEntity& entity) override { return entity.hasInputEvent(); }
    void Execute(const Entities&) override { _gameInfo.ReplaceIdleTime(0); }

    GameInfoContext& _gameInfo;
};

class IdleHandleTimeSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit IdleHandleTimeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::IdleTime()}), _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity& entity) override {
        return entity.hasIdleTime() && IsIdleTimeFeatureOn(_contexts.gameInfo()) &&
               !_contexts.gameFlow().hasSessionExpired();
    }

    void Execute(const Entities& entities) override {
        static const Logger logger(typeid(IdleHandleTimeSystem));
        const int minutes = FindFeatures(_contexts.gameInfo())->Idletime.Minutes;
        if (entities[0].idleTime().Time < static_cast<float>(minutes) * 60) return;
        logger.Warning("Session expire by idle time");
        _contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::IdleTime);
    }

    Contexts& _contexts;
};

class DetectStartPurchaseSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit DetectStartPurchaseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::SendPurchaseRequest()}),
          _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasSendPurchaseRequest(); }
    void Execute(const Entities&) override { _gameInfo.isPurchaseCallInProgress(true); }

    GameInfoContext& _gameInfo;
};

/// A purchase that failed leaves a product too.
class DetectEndPurchaseSystem final : public ecs::ReactiveSystem<PurchasesEntity> {
public:
    explicit DetectEndPurchaseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.purchases(), {PurchasesMatcher::PurchasedProduct()}),
          _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(PurchasesEntity& entity) override { return entity.hasPurchasedProduct(); }
    void Execute(const Entities&) override { _gameInfo.isPurchaseCallInProgress(false); }

    GameInfoContext& _gameInfo;
};

class DetectIfAppHoveredSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit DetectIfAppHoveredSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {AddedOrRemoved(GameInfoMatcher::PurchaseCallInProgress()),
                                               AddedOrRemoved(GameInfoMatcher::FBCallInProgress())}),
          _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity&) override { return true; }

    void Execute(const Entities&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        _contexts.gameFlow().isApplicationHovered(gameInfo.isPurchaseCallInProgress() || gameInfo.isFBCallInProgress());
    }

    Contexts& _contexts;
};

}  // namespace

IdleFeature::IdleFeature(Contexts& contexts) {
    Add<IdleTickExecuteSystem>(contexts);
    Add<IdleAnyInputHandleSystem>(contexts);
    Add<IdleHandleTimeSystem>(contexts);
    Add<AppSleepHandlerSystem>(contexts, BuildSettings::CurrentPlatform());
    Add<DetectStartPurchaseSystem>(contexts);
    Add<DetectEndPurchaseSystem>(contexts);
    Add<DetectIfAppHoveredSystem>(contexts);
}

}  // namespace game
