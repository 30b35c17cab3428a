/*
 * Gives sound tests real clips to find and a sound manager that plays nothing. Sounds writes one
 * short file under every requested name, lists the names in an index and registers the folder,
 * after which a clip can be found by its name. SoundsHeard turns each call into a line of text in
 * the order of the calls. Making the file needs the oggenc program on the machine.
 */
#pragma once

#include "TemporaryFolder.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Views.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/platform/Files.h"
#include "resources/ISoundManager.h"
#include "util/Format.h"

namespace game {

/// Writes down what is asked of it.
class SoundsHeard final : public ISoundManager {
public:
    void SetVolume(float musicVolume, float seVolume) override {
        heard.push_back(Format("volume {0} {1}", musicVolume, seVolume));
    }
    // A clip that wasn't found leaves no entry. The overload that takes a name ends here too, so
    // an unknown name is simply not heard.
    void PlayOnce(const engine::SoundClipPtr& clip, SoundGroup, std::optional<float>) override {
        if (clip) heard.push_back(clip->name());
    }
    void PlayOnce(const std::string& clipId, SoundGroup soundGroup, std::optional<float> pitch) override {
        PlayOnce(engine::SoundClip::Find(clipId), soundGroup, pitch);
    }
    engine::AudioSource* Play(const engine::SoundClipPtr& clip, SoundGroup soundGroup, bool loop, bool fadeIn,
                              float) override {
        if (!clip) return nullptr;
        // Written when the sound is asked for, whatever the delay. A looped clip with a fade reads
        // "music_lobby on and on, softly".
        heard.push_back(clip->name() + (loop ? " on and on" : "") + (fadeIn ? ", softly" : ""));
        engine::AudioSource& source = GetAudioSource(soundGroup);
        source.clip = clip;
        return &source;
    }
    engine::AudioSource* Play(const std::string& clipId, SoundGroup soundGroup, bool loop, bool fadeIn,
                              float delay) override {
        return Play(engine::SoundClip::Find(clipId), soundGroup, loop, fadeIn, delay);
    }
    // The source must carry a clip, as those returned by Play do, because its name makes the
    // entry.
    void ReleaseAudioSource(engine::AudioSource* audioSource, bool) override {
        if (audioSource) heard.push_back("no " + audioSource->clip->name());
    }
    engine::AudioSource& GetAudioSource(SoundGroup) override {
        return engine::SceneObject::Create("source").AddComponent<engine::AudioSource>();
    }

    std::vector<std::string> heard;
};

/// A second of silence, as a file.
inline const std::string& SoundFile() {
    // Encoded once for the whole run and then shared. 88'200 zero bytes are 44'100 samples of two
    // bytes, one second at this rate. If the encoder fails, the empty text is kept instead.
    static const std::string file = [] {
        const TemporaryFolder made;
        engine::WriteFile(made / "raw", std::string(2 * 44100, '\0'));
        const std::string command = "cd " + made.path() + " && oggenc -Q -r -C 1 -R 44100 -o ogg raw";
        return std::system(command.c_str()) == 0 ? *engine::ReadFile(made / "ogg") : "";
    }();
    return file;
}

/// Sounds under the names that a test needs.
class Sounds : public Views {
protected:
    explicit Sounds(const std::vector<std::string>& names) {
        std::string list;
        for (const std::string& name : names) {
            // The slash binds before the plus, so the ending is added to the whole path.
            engine::WriteFile(_folder / name + ".ogg", SoundFile());
            list += name + "\t-\t1\t0\n";
        }
        engine::WriteFile(_folder / "index.tsv", list);
        // Only now, when the clips and their index are all on disk.
        engine::SoundClip::AddFolder(_folder.path());
    }
    // The contexts are shared by the whole process, so what one test leaves in them would reach
    // the next.
    ~Sounds() override { contexts.Reset(); }

    Contexts& contexts = Contexts::sharedInstance();

private:
    TemporaryFolder _folder;
};

}  // namespace game
