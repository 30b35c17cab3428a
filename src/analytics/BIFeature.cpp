#include "analytics/BIFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"

namespace game {
namespace {

class SendBIEventSystem final : public ecs::ReactiveSystem<BIEntity> {
public:
    explicit SendBIEventSystem(Contexts& contexts)
        : ReactiveSystem(contexts.bI(), {BIMatcher::BIEvent()}), _contexts(contexts) {}

private:
    bool Filter(BIEntity& event) override { return event.hasBIEvent() && !event.isBIEventSended(); }

    void Execute(const Entities& events) override {
        for (BIEntity& event : events) {
            TrackBIEventRequest request{.EventName = event.bIEvent().Name, .Amount = 1};
            if (event.hasBIEventType()) request.Type = event.bIEventType().Value;
            if (event.hasBIEventSubType()) request.SubType = event.bIEventSubType().Value;
            if (event.hasBIEventAmount()) request.Amount = event.bIEventAmount().Value;
            if (event.hasBIEventAttributes()) request.Attributes = event.bIEventAttributes().Attributes;
            _contexts.dI().requestManager()->Send(std::move(request)).SwallowError()([](const auto&) {}).Forget();
            event.isBIEventSended(true);
        }
    }

    Contexts& _contexts;
};

class CleanupBIEventsSystem final : public ecs::System, public ecs::CleanupPhase {
public:
    explicit CleanupBIEventsSystem(Contexts& contexts) : _sent(contexts.bI().GetGroup(BIMatcher::BIEventSended())) {}

    void Cleanup() override {
        for (BIEntity& event : _sent.entities()) event.Destroy();
    }

private:
    ecs::GroupOf<BIEntity> _sent;
};

/// Technical milestones, for whoever watches them as they happen.
class CleanupGameEventsSystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupGameEventsSystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.bI(), BIMatcher::GameEvent()) {}
};

}  // namespace

BIFeature::BIFeature(Contexts& contexts) {
    Add<SendBIEventSystem>(contexts);
    Add<CleanupBIEventsSystem>(contexts);
    Add<CleanupGameEventsSystem>(contexts);
}

}  // namespace game
