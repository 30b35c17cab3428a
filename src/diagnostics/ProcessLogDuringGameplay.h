#pragma once

#include "contexts/Logs.h"
#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Adds to an exception during a match how the match stood, at most every five seconds.
class ProcessLogDuringGameplay final : public ecs::ReactiveSystem<LogsEntity> {
public:
    explicit ProcessLogDuringGameplay(Contexts& contexts);

private:
    bool Filter(LogsEntity& entity) override;
    void Execute(const Entities& entities) override;

    Contexts& _contexts;
    bool _isCoolingDown = false;
    engine::Subscription _jobCoolDown;
};

}  // namespace game
