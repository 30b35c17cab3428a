#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

namespace engine {

/// Plays sounds. They last as long as on a sound card whether there is one or not, on the game's clock.
class AudioSource : public Component, public FrameHook {
public:
    static const ComponentClass type;
    ~AudioSource() override;

    SoundClipPtr clip;
    AudioGroup group = AudioGroup::None;
    bool loop = false, mute = false;
    /// 0 to 1.
    float volume = 1;
    /// 2 is twice as fast and an octave higher.
    float pitch = 1;

    /// Plays the clip from its start, after so many seconds.
    void Play(double delay = 0);
    void Stop();
    bool isPlaying() const { return _main != nullptr; }
    /// Besides all others, at the present pitch.
    void PlayOnce(const SoundClipPtr& once);

    /// Brings the volume there in so many seconds. A new fade takes the place of one under way, whose end isn't told.
    void Fade(float target, double seconds, std::function<void()> ended = {});

    void OnFrame() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Sound;

    std::unique_ptr<Sound> Begin(const SoundClipPtr& started, double delay, bool isOnce) const;
    /// Returns false when it is over.
    bool Advance(Sound& sound) const;
    void AdvanceFade();

    bool _playsAtOnce = false;
    std::unique_ptr<Sound> _main;
    std::vector<std::unique_ptr<Sound>> _once;

    double _fadeStart = 0, _fadeLength = -1;
    float _fadeFrom = 0, _fadeTo = 0;
    std::function<void()> _fadeEnded;
};

}  // namespace engine
