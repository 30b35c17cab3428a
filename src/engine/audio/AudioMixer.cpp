/*
 * Mixes the playing voices into one stereo stream on the sound card's thread. Start puts a new
 * voice into a list under a lock; the next Mix moves it to a second list that only the audio
 * thread touches, so the lock is never held while decoding. After that the two threads share just
 * the atomic values of AudioVoice. A voice leaves the mix when its clip ends or when it is
 * stopped.
 */
#include "engine/audio/AudioMixer.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <mutex>
#include <vector>

#include "engine/Log.h"
#include "engine/audio/AudioVoice.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundDecoder.h"

namespace engine {
namespace {

class PlayingVoice : public AudioVoice {
public:
    /// A knock is loud from its first moment.
    PlayingVoice(SoundClipPtr clip, float first)
        : _clip(std::move(clip)), _decoder(SoundDecoder::Open(_clip->file())), _loudness(first) {
        loudness = first;
    }

    /// Adds so many pairs of left and right; returns false when it is over.
    bool AddTo(float* samples, int count, int rate) {
        // A jump in loudness would click.
        const float target = isStopped ? 0 : loudness.load();
        // The loudness moves in equal steps over the whole buffer. A stopped voice thus fades to 0
        // in one last buffer before it is dropped.
        const float rise = (target - _loudness) / static_cast<float>(count);
        // How far the clip moves for each pair put out: a clip of 22050 Hz at pitch 1 on a card of
        // 44100 Hz moves by .5, so every second pair lies halfway between two of the clip's.
        const double step = static_cast<double>(pitch) * _decoder->rate / rate;
        for (; count > 0; --count) {
            for (; _between >= 1; --_between)
                if (!Advance()) return false;
            _loudness += rise;
            for (int side : {0, 1})
                *samples++ += _loudness * std::lerp(_before[side], _after[side], static_cast<float>(_between));
            _between += step;
        }
        _loudness = target;
        return !isStopped;
    }

private:
    // Moves on by one pair and decodes the next up to 1024 when the buffer is used up. The second
    // test for an empty read ends a looping clip that has nothing to play, even after rewinding.
    bool Advance() {
        if (_place == _end) {
            _place = 0;
            _end = _decoder->Read(_samples, std::size(_samples) / 2);
            if (_end == 0 && isLooping) {
                _decoder->Rewind();
                _end = _decoder->Read(_samples, std::size(_samples) / 2);
            }
            if (_end == 0) return false;
        }
        std::copy_n(_after, 2, _before);
        std::copy_n(_samples + 2 * _place++, 2, _after);
        return true;
    }

    // Stands before the decoder, which is opened on the clip's bytes: it is set up earlier and
    // destroyed later.
    SoundClipPtr _clip;
    std::unique_ptr<SoundDecoder> _decoder;
    float _samples[2 * 1024];
    int _place = 0, _end = 0;
    float _before[2] = {}, _after[2] = {};
    /// How far it is from the one to the other.
    double _between = 1;
    float _loudness;
};

}  // namespace

struct AudioMixer::Device {
    SDL_AudioDeviceID id = 0;
    int rate = 0;
    std::mutex mutex;
    std::vector<std::shared_ptr<PlayingVoice>> started;
    /// Only for the sound card's thread.
    std::vector<std::shared_ptr<PlayingVoice>> playing;

    void Mix(float* samples, int count) {
        {
            const std::lock_guard lock(mutex);
            std::ranges::move(started, std::back_inserter(playing));
            started.clear();
        }
        std::fill_n(samples, 2 * count, 0.f);
        // The mixing happens inside this condition: each voice adds its samples and is removed
        // once it has no more.
        std::erase_if(playing, [&](const auto& voice) { return !voice->AddTo(samples, count, rate); });
        std::transform(samples, samples + 2 * count, samples,
                       [](float sample) { return std::clamp(sample, -1.f, 1.f); });
    }
};

AudioMixer& AudioMixer::current() {
    static AudioMixer mixer;
    return mixer;
}

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() { Close(); }

void AudioMixer::Open() {
    Close();
    auto device = std::make_unique<Device>();
    SDL_AudioSpec wanted{}, got{};
    wanted.freq = 44100;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    // The plain pointer stays good when the device moves into _device below, since only its owner
    // changes.
    wanted.userdata = device.get();
    wanted.callback = [](void* device, Uint8* bytes, int length) {
        static_cast<Device*>(device)->Mix(reinterpret_cast<float*>(bytes),
                                          length / static_cast<int>(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device->id = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
    if (!device->id) return LogInfo(std::string("There is no sound: ") + SDL_GetError());
    device->rate = got.freq;
    _device = std::move(device);
    // SDL opens a device paused, so Mix can't run before the rate is set.
    SDL_PauseAudioDevice(_device->id, 0);
}

void AudioMixer::Close() {
    if (!_device) return;
    // Closing waits for a running callback to return, so the Device may be destroyed only after
    // it.
    SDL_CloseAudioDevice(_device->id);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    _device.reset();
}

std::shared_ptr<AudioVoice> AudioMixer::Start(const SoundClipPtr& clip, bool loop, float loudness) const {
    if (!_device) return nullptr;
    auto voice = std::make_shared<PlayingVoice>(clip, loudness);
    voice->isLooping = loop;
    const std::lock_guard lock(_device->mutex);
    return _device->started.emplace_back(std::move(voice));
}

}  // namespace engine
