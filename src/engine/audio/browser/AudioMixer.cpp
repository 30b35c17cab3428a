/*
 * Passes voices to the browser through the C functions below, which know each one by a number.
 * Start returns an AudioVoice for the caller to hold and change; a timer compares it with what was
 * told last and passes on the differences. All of this lives in the Device, which exists from Open
 * to Close.
 */
#include "engine/audio/AudioMixer.h"

#include <emscripten/eventloop.h>

#include <tuple>
#include <vector>

#include "engine/audio/AudioVoice.h"
#include "engine/audio/SoundClip.h"

extern "C" {
void OpenSound();
void CloseSound();
void StartVoice(int number, const char* key, const char* file, int size, bool isLooping, float loudness);
void ChangeVoice(int number, float loudness, float pitch, bool isLooping);
void StopVoice(int number);
}

namespace engine {

struct AudioMixer::Device {
    struct Playing {
        int number;
        std::shared_ptr<AudioVoice> voice;
        // Starts as zeros, so the first update normally passes on the pitch, which StartVoice
        // isn't given.
        std::tuple<float, float, bool> told{};
    };
    std::vector<Playing> playing;
    int last = 0;

    /// Tells the browser what has changed. A voice that nobody but the mixer holds has ended.
    void Update() {
        std::erase_if(playing, [](Playing& each) {
            const AudioVoice& voice = *each.voice;
            if (voice.isStopped || each.voice.use_count() == 1) {
                StopVoice(each.number);
                return true;
            }
            const std::tuple now(voice.loudness.load(), voice.pitch.load(), voice.isLooping.load());
            if (std::exchange(each.told, now) != now)
                ChangeVoice(each.number, std::get<0>(now), std::get<1>(now), std::get<2>(now));
            return false;
        });
    }

    // Runs about 60 times a second. The timer keeps a bare pointer to this object, so the
    // destructor has to stop it.
    int updates = emscripten_set_interval([](void* device) { static_cast<Device*>(device)->Update(); }, 16, this);
    ~Device() { emscripten_clear_interval(updates); }
};

AudioMixer& AudioMixer::current() {
    static AudioMixer mixer;
    return mixer;
}

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() { Close(); }

void AudioMixer::Open() {
    Close();
    _device = std::make_unique<Device>();
    OpenSound();
}

void AudioMixer::Close() {
    if (!_device) return;
    CloseSound();
    _device.reset();
}

std::shared_ptr<AudioVoice> AudioMixer::Start(const SoundClipPtr& clip, bool loop, float loudness) const {
    if (!_device) return nullptr;
    auto voice = std::make_shared<AudioVoice>();
    voice->isLooping = loop;
    const std::string& file = clip->file();
    const bool isHere = file.starts_with("OggS");
    // Bytes go with their size and the clip's name as key. An address goes with size 0 and is its
    // own key, since variants share one name.
    StartVoice(++_device->last, isHere ? clip->name().c_str() : file.c_str(), file.c_str(),
               isHere ? static_cast<int>(file.size()) : 0, loop, loudness);
    _device->playing.push_back({_device->last, voice});
    return voice;
}

}  // namespace engine
