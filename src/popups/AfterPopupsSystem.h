#pragma once

#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

/// Goes on when the player has no popup to answer any more, whether they were closed, couldn't be loaded or never came.
class AfterPopupsSystem : public ecs::System, public ecs::ExecutePhase {
public:
    explicit AfterPopupsSystem(Contexts& contexts) : _contexts(contexts) {}

    void Execute() final {
        const double now = engine::Stage::current().clock().time();
        const bool isReady = IsWaiting() && !IsShowingNowOrPending(_contexts.popup(), PopupAlias::Any);
        if (isReady && now < _end) return;
        if (isReady) GoOn();
        _end = now + patience;
    }

protected:
    Contexts& _contexts;

private:
    /// Seconds in which the next popup may follow.
    static constexpr double patience = 1;

    virtual bool IsWaiting() = 0;
    virtual void GoOn() = 0;

    double _end = 0;
};

}  // namespace game
