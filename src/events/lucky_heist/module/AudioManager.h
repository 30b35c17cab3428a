#pragma once

#include "engine/audio/AudioSource.h"
#include "events/LuckyHeistCardType.h"

namespace game::luckyheist {

/// The music of the heist, and its sounds. What lies in the safes sounds higher and louder from one to the next.
class AudioManager final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void PlayFuse() { Play("heist_fuse", .75f, 1.7f); }
    void PlayExplosion() { Play("heist_explosion"); }
    void PlayNextLevelUnlock() { Play("heist_next_level"); }
    void Win() { Play("heist_win"); }
    void PlayReward(LuckyHeistCardType kind);

private:
    void OnEnabled() override { _musicSource->Play(); }

    /// In place of what is playing.
    void Play(const char* clip, float volume = 1, float pitch = 1);

    engine::Ref<engine::AudioSource> _sfxSource, _musicSource;
    /// Since the last time that a kind was complete.
    int _counts[3] = {}, _total = 0;
};

}  // namespace game::luckyheist
