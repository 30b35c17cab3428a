/*
 * Keeps the time of each sound on the stage's clock and lets a voice in the mixer follow it. Play
 * and PlayOnce create a Sound through Begin; OnFrame then calls Advance, which moves its place,
 * starts the voice when the delay is over and passes on loudness, pitch and looping. Whether a
 * sound is over is decided by its place alone, so it ends on time in silence too. Fades change the
 * public volume, and the voices pick it up in the same frame.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/audio/AudioVoice.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace engine {

static EnumNames EnumTypeOf(AudioGroup) {
    static constexpr EnumNames::Member members[] = {{0, "None"}, {1, "Music"}, {2, "SoundEffect"}};
    return {members};
}

const ComponentClass AudioSource::type = Describe<AudioSource>("AudioSource", {{"clip", &AudioSource::clip},
                                                                               {"group", &AudioSource::group},
                                                                               {"loop", &AudioSource::loop},
                                                                               {"mute", &AudioSource::mute},
                                                                               {"volume", &AudioSource::volume},
                                                                               {"pitch", &AudioSource::pitch},
                                                                               {"play", &AudioSource::_playsAtOnce}});

/// What a source's volume comes to, as a factor.
static float Loudness(AudioGroup group, float volume) {
    const AudioMixer& mixer = AudioMixer::current();
    float decibels = mixer.GetVolume("MasterVolume");
    if (group == AudioGroup::Music) decibels += mixer.GetVolume("MusicVolume");
    if (group == AudioGroup::SoundEffect) decibels += mixer.GetVolume("SEVolume");
    // Decibels add up where factors would multiply, and 20 of them make a factor of 10: with -20
    // in all, a volume of .5 comes to .05.
    return volume * std::pow(10.f, decibels / 20);
}

static double Now() { return Stage::current().clock().realTime(); }

struct AudioSource::Sound {
    SoundClipPtr clip;
    float pitch;
    /// In the clip; below 0 it has yet to start.
    double place;
    bool isOnce;
    /// When it was there.
    double time = Now();
    std::shared_ptr<AudioVoice> voice{};

    // Dropping a Sound is all it takes to silence it; the mixer shares the voice and lets it fade
    // out.
    ~Sound() {
        if (voice) voice->isStopped = true;
    }
};

// Defined here because the unique pointers need the complete Sound to delete it.
AudioSource::~AudioSource() = default;

std::unique_ptr<AudioSource::Sound> AudioSource::Begin(const SoundClipPtr& started, double delay, bool isOnce) const {
    std::unique_ptr<Sound> sound(new Sound{started, pitch, -delay, isOnce});
    // A sound without delay gets its voice now and not a frame later.
    Advance(*sound);
    return sound;
}

void AudioSource::Play(double delay) {
    Stop();
    if (clip) _main = Begin(clip, delay, false);
}

void AudioSource::OnEnabled() {
    if (_playsAtOnce) Play();
}

void AudioSource::Stop() { _main.reset(); }

void AudioSource::PlayOnce(const SoundClipPtr& once) {
    if (once) _once.push_back(Begin(once, 0, true));
}

void AudioSource::Fade(float target, double seconds, std::function<void()> ended) {
    _fadeFrom = volume;
    _fadeTo = target;
    _fadeStart = Now();
    _fadeLength = seconds;
    _fadeEnded = std::move(ended);
}

bool AudioSource::Advance(Sound& sound) const {
    const double now = Now(), seconds = now - std::exchange(sound.time, now);
    if (!sound.isOnce) sound.pitch = pitch;
    // The delay doesn't hurry with the pitch.
    const double waited = std::min(seconds, std::max(-sound.place, 0.));
    sound.place += waited + (seconds - waited) * sound.pitch;
    const bool isLooping = !sound.isOnce && loop;
    if (sound.place >= sound.clip->length() - 1e-6 && !isLooping) return false;

    const float loudness = mute ? 0 : Loudness(group, volume);
    // In silence Start gives null, so it is asked again in each frame while the place goes on.
    if (sound.place >= 0 && !sound.voice) sound.voice = AudioMixer::current().Start(sound.clip, isLooping, loudness);
    if (sound.voice) {
        sound.voice->loudness = loudness;
        sound.voice->pitch = sound.pitch;
        sound.voice->isLooping = isLooping;
    }
    return true;
}

void AudioSource::AdvanceFade() {
    // A negative length means that no fade is under way.
    if (_fadeLength < 0) return;
    // A length of 0 is there at once, without a division by zero. A fade from 1 to 0 in 2 seconds
    // has a share of .25 after half a second, so the volume is .75.
    const double share = _fadeLength > 0 ? std::min((Now() - _fadeStart) / _fadeLength + 1e-9, 1.) : 1;
    volume = std::lerp(_fadeFrom, _fadeTo, static_cast<float>(share));
    if (share < 1) return;
    _fadeLength = -1;
    // The fade is marked as over and its function taken out before the call, so that the function
    // can begin another fade.
    if (const auto ended = std::exchange(_fadeEnded, {})) ended();
}

void AudioSource::OnFrame() {
    AdvanceFade();
    if (_main && !Advance(*_main)) _main.reset();
    std::erase_if(_once, [&](const auto& sound) { return !Advance(*sound); });
}

void AudioSource::OnDisabled() {
    _main.reset();
    _once.clear();
}

}  // namespace engine
