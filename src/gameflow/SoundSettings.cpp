#include "gameflow/SoundSettings.h"

#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "gameinfo/Ask.h"

namespace game {

void SwitchMusic(GameFlowContext& gameFlow) {
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(!now.IsMusicEnabled, now.IsSoundEffectsEnabled);
}

void SwitchSoundEffects(GameFlowContext& gameFlow) {
    const SoundSettingsComponent now = gameFlow.soundSettings();
    gameFlow.ReplaceSoundSettings(now.IsMusicEnabled, !now.IsSoundEffectsEnabled);
}

namespace {

/// A switch that the server keeps for the next time. It hears of one change after the other, so that the last one
/// counts.
template <class TRequest>
class KeptSwitch {
public:
    explicit KeptSwitch(Contexts& contexts) : _contexts(contexts) {}

    /// Each frame. What it shows first has come from the server.
    void Follow(bool isOn) {
        if (!_known) _known = isOn;
        if (_isSaving || _known == isOn) return;
        _isSaving = true;
        const auto onEnd = [this, isOn] {
            _isSaving = false;
            _known = isOn;
        };
        _answer = SendPatiently(_contexts, TRequest{.Enabled = isOn})([](const auto&) {}, engine::LogFailure, onEnd);
    }

private:
    Contexts& _contexts;
    std::optional<bool> _known;
    bool _isSaving = false;
    engine::Subscription _answer;
};

}  // namespace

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
