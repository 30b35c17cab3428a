/*
 * Plays clips in two ways. PlayOnce uses one lasting source for music and one for effects and
 * returns no handle. Play takes a source from a pool and returns it, and the caller gives it back
 * through ReleaseAudioSource. A pooled source moves from the free list to the used list and back,
 * and Free resets it in between, so the next user finds it stopped and at full volume.
 */
#include "resources/SoundManager.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "util/Logger.h"

namespace game {

static constexpr double FadeTime = 1;

const engine::ComponentClass SoundManager::type = engine::Describe<SoundManager>("SoundManager");

// Half volume gives about -6 dB, and anything above 1 counts as 1, or 0 dB. The floor avoids the
// logarithm of zero and joins on smoothly, as .0001 is exactly -80 dB.
static float LinearToDecibel(float linear) { return linear < .0001f ? -80 : 20 * std::log10(std::min(linear, 1.f)); }

static engine::AudioGroup MixerGroupOf(SoundGroup soundGroup) {
    return soundGroup == SoundGroup::Music ? engine::AudioGroup::Music : engine::AudioGroup::SoundEffect;
}

void SoundManager::SetVolume(float musicVolume, float seVolume) {
    engine::AudioMixer& mixer = engine::AudioMixer::current();
    mixer.SetVolume("SEVolume", LinearToDecibel(seVolume));
    mixer.SetVolume("MusicVolume", LinearToDecibel(musicVolume));
}

engine::AudioSource& SoundManager::CreateAudioSource(const std::string& sourceName) {
    return engine::SceneObject::Create(sourceName, &object()).AddComponent<engine::AudioSource>();
}

void SoundManager::PlayOnce(const engine::SoundClipPtr& clip, SoundGroup soundGroup, std::optional<float> pitch) {
    if (!clip) return;
    const bool isMusic = soundGroup == SoundGroup::Music;
    engine::Ref<engine::AudioSource>& source = isMusic ? _musicOnceSource : _seOnceSource;
    // Created at first use, then kept outside the pool, so releasing never touches it.
    if (!source) {
        source = &CreateAudioSource(isMusic ? "MusicOneShotSource" : "SEOneShotSource");
        source->group = MixerGroupOf(soundGroup);
    }
    // Set at each effect, so a pitch from an earlier call doesn't carry over.
    if (!isMusic) source->pitch = pitch.value_or(1);
    source->PlayOnce(clip);
}

void SoundManager::PlayOnce(const std::string& clipId, SoundGroup soundGroup, std::optional<float> pitch) {
    PlayOnce(engine::SoundClip::Find(clipId), soundGroup, pitch);
}

engine::AudioSource* SoundManager::Play(const engine::SoundClipPtr& clip, SoundGroup soundGroup, bool loop, bool fadeIn,
                                        float delay) {
    static const Logger logger(typeid(SoundManager));
    // Returns before a source is taken, so a missing clip costs the pool nothing.
    if (!clip) return nullptr;
    logger.Debug("Play {0}", clip->name());
    engine::AudioSource& source = GetAudioSource(soundGroup);
    _usedSources.push_back(&source);
    source.clip = clip;
    source.loop = loop;
    if (fadeIn) {
        // Starts from silence; without a fade the volume of 1 left by Free applies.
        source.volume = 0;
        source.Fade(1, FadeTime);
    }
    source.Play(delay);
    return &source;
}

engine::AudioSource* SoundManager::Play(const std::string& clipId, SoundGroup soundGroup, bool loop, bool fadeIn,
                                        float delay) {
    return Play(engine::SoundClip::Find(clipId), soundGroup, loop, fadeIn, delay);
}

void SoundManager::ReleaseAudioSource(engine::AudioSource* audioSource, bool fadeOut) {
    // Null, foreign and already freed sources are ignored, which keeps a source from entering the
    // free list twice.
    if (!audioSource || !std::ranges::count(_usedSources, audioSource)) return;
    if (fadeOut)
        audioSource->Fade(0, FadeTime, [this, audioSource] { Free(*audioSource); });
    else
        Free(*audioSource);
}

void SoundManager::Free(engine::AudioSource& source) {
    source.Stop();
    source.loop = false;
    source.clip = nullptr;
    source.group = engine::AudioGroup::None;
    source.volume = 1;
    source.Fade(1, 0);  // in place of one that may still be under way
    std::erase(_usedSources, &source);
    _freeSources.push_back(&source);
    source.object().name("AudioSource_Free");
}

engine::AudioSource& SoundManager::GetAudioSource(SoundGroup soundGroup) {
    // The pool grows only when nothing is free.
    if (_freeSources.empty()) _freeSources.push_back(&CreateAudioSource("AudioSource"));
    engine::AudioSource& source = *_freeSources.front();
    // Only leaves the free list here; Play enters it in the used list.
    _freeSources.erase(_freeSources.begin());
    source.object().name("AudioSource_" + ToText(soundGroup) + "_InUse");
    source.group = MixerGroupOf(soundGroup);
    return source;
}

}  // namespace game
