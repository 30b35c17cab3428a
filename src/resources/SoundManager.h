/*
 * Declares the sound manager as a scene component, which lets it create its audio sources as
 * children of its own object. The one-shot sources are separate from the pooled ones that Play
 * hands out.
 */
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "resources/ISoundManager.h"

namespace game {

class SoundManager final : public engine::Component, public ISoundManager {
public:
    static const engine::ComponentClass type;

    void SetVolume(float musicVolume, float seVolume) override;
    void PlayOnce(const engine::SoundClipPtr& clip, SoundGroup soundGroup, std::optional<float> pitch) override;
    void PlayOnce(const std::string& clipId, SoundGroup soundGroup, std::optional<float> pitch) override;
    engine::AudioSource* Play(const engine::SoundClipPtr& clip, SoundGroup soundGroup, bool loop, bool fadeIn,
                              float delay) override;
    engine::AudioSource* Play(const std::string& clipId, SoundGroup soundGroup, bool loop, bool fadeIn,
                              float delay) override;
    void ReleaseAudioSource(engine::AudioSource* audioSource, bool fadeOut) override;
    engine::AudioSource& GetAudioSource(SoundGroup soundGroup) override;

private:
    engine::AudioSource& CreateAudioSource(const std::string& sourceName);
    // Expects a source from the used list and moves it to the free one.
    void Free(engine::AudioSource& source);

    engine::Ref<engine::AudioSource> _musicOnceSource, _seOnceSource;
    /// The one at the front has been free for longest.
    std::vector<engine::AudioSource*> _freeSources;
    // Sources handed out by Play and not yet freed, including those fading out; ReleaseAudioSource
    // accepts no others.
    std::vector<engine::AudioSource*> _usedSources;
};

}  // namespace game
