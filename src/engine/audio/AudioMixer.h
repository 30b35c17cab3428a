#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace engine {

enum class AudioGroup { None, Music, SoundEffect };

/// Brings all sounds together. Until it is opened, and where there is no sound card, they take their time in silence.
class AudioMixer {
public:
    static AudioMixer& current();

    /// Finds the sound card.
    void Open();
    void Close();

    /// In decibels: "MasterVolume" for everything, "MusicVolume" and "SEVolume" for the groups.
    float GetVolume(const std::string& name) const { return _volumes.at(name); }
    void SetVolume(const std::string& name, float decibels) { _volumes.at(name) = decibels; }

private:
    friend class AudioSource;
    struct Device;

    AudioMixer();
    ~AudioMixer();

    /// A sound that can be heard; null in silence.
    std::shared_ptr<struct AudioVoice> Start(const SoundClipPtr& clip, bool loop, float loudness) const;

    std::map<std::string, float> _volumes{{"MasterVolume", 0}, {"MusicVolume", 0}, {"SEVolume", 0}};
    std::unique_ptr<Device> _device;
};

}  // namespace engine
