#pragma once

#include <algorithm>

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
        const bool isReady = IsWaiting() && !IsShowingNowOrPending(_contexts.popup(), PopupAlias::Any);
        // What has happened while the game slept is only heard in the frames after it.
        _waited = isReady ? _waited + std::min(engine::Stage::current().clock().deltaTime(), .1f) : 0;
        if (_waited < patience) return;
        _waited = 0;
        GoOn();
    }

protected:
    Contexts& _contexts;

private:
    /// Seconds in which the next popup may follow.
    static constexpr float patience = 1;

    virtual bool IsWaiting() = 0;
    virtual void GoOn() = 0;

    float _waited = 0;
};

}  // namespace game
