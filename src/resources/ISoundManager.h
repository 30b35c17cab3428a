#pragma once

#include <optional>
#include <string>

#include "engine/assets/Assets.h"
#include "resources/SoundGroup.h"

namespace engine {
class AudioSource;
}

namespace game {

/// Plays music and sound effects: `contexts.dI().soundManager()->PlayOnce("bg_win", SoundGroup::SoundEffect)`. A clip
/// is given itself or by its name in assets/sounds; where there is none, nothing sounds.
class ISoundManager {
public:
    /// From 0 to 1.
    virtual void SetVolume(float musicVolume, float seVolume) = 0;

    /// For short sounds, which may overlap. Only sound effects have a pitch.
    virtual void PlayOnce(const engine::SoundClipPtr& clip, SoundGroup soundGroup, std::optional<float> pitch = {}) = 0;
    virtual void PlayOnce(const std::string& clipId, SoundGroup soundGroup, std::optional<float> pitch = {}) = 0;

    /// For music and whatever must be stopped: give the source back with ReleaseAudioSource. Null without a clip.
    virtual engine::AudioSource* Play(const engine::SoundClipPtr& clip, SoundGroup soundGroup, bool loop, bool fadeIn,
                                      float delay) = 0;
    virtual engine::AudioSource* Play(const std::string& clipId, SoundGroup soundGroup, bool loop, bool fadeIn,
                                      float delay) = 0;
    /// Ignores null and sources that don't play for anybody.
    virtual void ReleaseAudioSource(engine::AudioSource* audioSource, bool fadeOut) = 0;

    /// A silent source to keep, from the same pool.
    virtual engine::AudioSource& GetAudioSource(SoundGroup soundGroup) = 0;
};

}  // namespace game
