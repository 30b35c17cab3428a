/*
 * Flips one sound switch at a time in the shared settings, and has two kept switches, one per
 * server request, follow the current values. A flip changes the component alone; the frame rule
 * picks the new value up from there.
 */
#include "gameflow/SoundSettings.h"

#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "gameinfo/KeptSwitch.h"

namespace game {

void SwitchMusic(GameFlowContext& gameFlow) {
    // The component is replaced as a whole, so the other switch is passed on unchanged: music on
    // and effects on become music off and effects on.
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(!now.IsMusicEnabled, now.IsSoundEffectsEnabled);
}

void SwitchSoundEffects(GameFlowContext& gameFlow) {
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(now.IsMusicEnabled, !now.IsSoundEffectsEnabled);
}

/// What the server knows of them comes with the configuration.
void SaveSettingsFeature(ecs::Feature& settings, Contexts& contexts) {
    auto& music = settings.Keep<KeptSwitch<SetMusicSettings>>(contexts);
    auto& effects = settings.Keep<KeptSwitch<SetSoundEffectsSettings>>(contexts);

    settings.EachFrame("SaveSettingsToBackendSystem", [&] {
        if (!contexts.gameFlow().hasSoundSettings()) return;
        const SoundSettingsComponent now = contexts.gameFlow().soundSettings();
        music.Follow(now.IsMusicEnabled);
        effects.Follow(now.IsSoundEffectsEnabled);
    });
}

}  // namespace game
