#include "gameflow/SoundSettings.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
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

SaveSettingsToBackendSystem::SaveSettingsToBackendSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::SoundSettings()}), _contexts(contexts) {}

void SaveSettingsToBackendSystem::Execute(const Entities& entities) {
    static const Logger logger(typeid(SaveSettingsToBackendSystem));
    const SoundSettingsComponent now = entities[0].soundSettings();
    const SoundSettingsComponent before = std::exchange(_saved, now).value_or(now);
    IRequestManager& requests = *_contexts.dI().requestManager();
    if (now.IsMusicEnabled != before.IsMusicEnabled)
        requests.Send(SetMusicSettings{.Enabled = now.IsMusicEnabled})
            .SwallowError()([](const auto&) { logger.Debug("Music settings updated at backend"); })
            .Forget();
    if (now.IsSoundEffectsEnabled != before.IsSoundEffectsEnabled)
        requests.Send(SetSoundEffectsSettings{.Enabled = now.IsSoundEffectsEnabled})
            .SwallowError()([](const auto&) { logger.Debug("Sound effects settings updated at backend"); })
            .Forget();
}

}  // namespace game
