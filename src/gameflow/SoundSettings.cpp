#include "gameflow/SoundSettings.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "util/Logger.h"

namespace game {

void SwitchMusic(GameFlowContext& gameFlow) {
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(!now.IsMusicEnabled, now.IsSoundEffectsEnabled);
}

void SwitchSoundEffects(GameFlowContext& gameFlow) {
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(now.IsMusicEnabled, !now.IsSoundEffectsEnabled);
}

static void Save(IRequestManager& requests, const SoundSettingsComponent& before, const SoundSettingsComponent& now) {
    static const Logger logger("game::SaveSettingsToBackendSystem");
    if (now.IsMusicEnabled != before.IsMusicEnabled)
        requests.Send(SetMusicSettings{.Enabled = now.IsMusicEnabled})
            .SwallowError()([](const auto&) { logger.Debug("Music settings updated at backend"); })
            .Forget();
    if (now.IsSoundEffectsEnabled != before.IsSoundEffectsEnabled)
        requests.Send(SetSoundEffectsSettings{.Enabled = now.IsSoundEffectsEnabled})
            .SwallowError()([](const auto&) { logger.Debug("Sound effects settings updated at backend"); })
            .Forget();
}

/// The server keeps them for the next time. What it knows comes with the configuration.
void SaveSettingsFeature(ecs::Feature& settings, Contexts& contexts) {
    auto& saved = settings.Keep<std::optional<SoundSettingsComponent>>();

    settings.On("SaveSettingsToBackendSystem", contexts.gameFlow(), {GameFlowMatcher::SoundSettings()},
                [&](const GameFlowEntity& entity) {
                    const SoundSettingsComponent now = entity.soundSettings();
                    Save(*contexts.dI().requestManager(), std::exchange(saved, now).value_or(now), now);
                });
}

}  // namespace game
