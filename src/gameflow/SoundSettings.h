#pragma once

#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

/// The player's switches for music and sound effects. Whoever plays sounds follows them.
namespace game {

class Contexts;

void SwitchMusic(GameFlowContext& gameFlow);
void SwitchSoundEffects(GameFlowContext& gameFlow);

/// The server keeps them for the next time.
class SaveSettingsToBackendSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit SaveSettingsToBackendSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override { return entity.hasSoundSettings(); }
    void Execute(const Entities& entities) override;

    Contexts& _contexts;
    /// What the server knows; it comes with the configuration.
    std::optional<SoundSettingsComponent> _saved;
};

}  // namespace game
