#pragma once

#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Asks every twenty seconds what has happened to the player; the events come with the answer. When the server can't be
/// reached it asks more often, and so notices when it can. Rests while the game is paused, and ends with the session.
class PingBackendSystem final : public ecs::ReactiveSystemBase, public ecs::InitializePhase {
public:
    explicit PingBackendSystem(Contexts& contexts);

    void Initialize() override { StartTimer(); }

private:
    bool FilterEntity(ecs::Entity&) override { return true; }
    void ExecuteEntities(const std::vector<ecs::Entity*>& entities) override;

    bool IsCutOff() const;
    void StartTimer();
    void Ping();

    Contexts& _contexts;
    /// Held from the start of the wait until a pause or the end of the session.
    engine::Subscription _timer;
    engine::Subscription _answer;
};

}  // namespace game
