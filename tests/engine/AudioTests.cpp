/*
 * Plays a generated hum through sources, clips, decoders and the mixer, and measures how long it
 * lasts and how loud it comes out. The hum is encoded once for the whole suite, and the tests
 * build their clips from those bytes. Most of them count frames of .1 s with the mixer left
 * closed; the last one opens it on a driver that writes to a file and reads the samples back. The
 * mixer is shared, so volumes set there have to be put back.
 */
#include <cmath>
#include <cstring>

#include "Stepped.h"
#include "TemporaryFolder.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundDecoder.h"
#include "engine/platform/Files.h"

using namespace engine;

namespace {

constexpr int Rate = 44100;

/// A hum of one second at half of full loudness. Two of them are in step whenever the sound card asks for either.
std::string Wave() {
    // A wave takes 64 samples, so buffers whose size is a multiple of 64 begin at the same point
    // of it, and two hums add up to double the height. 16384 is half of the 16-bit range.
    std::string samples;
    for (int i = 0; i < Rate; ++i) {
        const auto sample = static_cast<std::int16_t>(16384 * std::sin(i * 2 * M_PI / 64));
        samples.append(reinterpret_cast<const char*>(&sample), 2);
    }
    return samples;
}

class AudioTests : public Stepped {
protected:
    // Needs oggenc and lame on the path. The folder goes when this returns, so the encoded bytes
    // are kept in static strings.
    static void SetUpTestSuite() {
        const TemporaryFolder folder;
        WriteFile(folder / "raw", Wave());
        const std::string path = folder.path();
        ASSERT_EQ(std::system(("cd " + path +
                               " && oggenc -Q -s 1 -q 6 -r -C 1 -R 44100 -o ogg raw && "
                               "lame --quiet -r -m m -s 44.1 -b 128 raw mp3 2>/dev/null")
                                  .c_str()),
                  0);
        ogg = *ReadFile(folder / "ogg");
        mp3 = *ReadFile(folder / "mp3");
    }

    static SoundClipPtr Clip() { return std::make_shared<SoundClip>("hum", ogg); }

    static inline std::string ogg, mp3;
    AudioSource& source = SceneObject::Create("source").AddComponent<AudioSource>();
};

}  // namespace

TEST_F(AudioTests, ASoundLastsItsTimeWithoutASoundCard) {
    struct Case {
        double delay;
        float pitch;
        bool loop;
        int frames;
    };
    source.clip = Clip();
    // Frames are (delay + 1 / pitch) * 10: .5 s of delay and a pitch of .5 make 2.5 s, or 25
    // frames. The looping sound doesn't end by itself, so it is counted up to the limit of 40.
    for (const Case& expected : {Case{0, 1, false, 10}, Case{.5, 1, false, 15}, Case{0, 2, false, 5},
                                 Case{.5, .5f, false, 25}, Case{0, 1, true, 40}}) {
        source.pitch = expected.pitch;
        source.loop = expected.loop;
        source.Play(expected.delay);
        int frames = 0;
        for (; source.isPlaying() && frames < 40; ++frames) Frame();
        EXPECT_EQ(frames, expected.frames);
    }
    source.Stop();
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioTests, AFadeEndsOnceAndOnlyTheLatest) {
    std::vector<std::string> ended;
    source.Fade(0, 1, [&] { ended.push_back("out"); });
    Frames(5);
    EXPECT_NEAR(source.volume, .5, 1e-5);
    // Starts at the .5 that the first fade has reached and takes its place. The first would have
    // been over five frames from here, well within the fourteen that follow, yet "out" must not be
    // told.
    source.Fade(1, .5, [&] { ended.push_back("in"); });
    Frames(4);
    EXPECT_THAT(ended, testing::IsEmpty());
    Frames(10);
    EXPECT_EQ(source.volume, 1);
    EXPECT_THAT(ended, testing::ElementsAre("in"));
}

TEST_F(AudioTests, DamagedSoundsAreRefused) {
    EXPECT_NEAR(SoundClip("ogg", ogg).length(), 1, .001);
    // An MP3 consists of whole blocks of samples, and the encoder pads the sound to fill them,
    // hence the wider tolerance.
    EXPECT_NEAR(SoundClip("mp3", mp3).length(), 1, .05);
    for (const std::string& damaged :
         {std::string(), ogg.substr(0, 1000), std::string("<html>404</html>"), std::string(5000, 'x')})
        EXPECT_THROW(SoundClip("damaged", damaged), std::runtime_error) << damaged.substr(0, 20);
}

/// Of two files that the library doesn't bear, one would freeze it, and the other crash it when it comes again.
TEST_F(AudioTests, ASoundMadeToHarmOnlyFallsSilent) {
    EXPECT_THROW(SoundDecoder::Open(*ReadFile("../tests/engine/freezes.ogg")), std::runtime_error);
    const std::string crashes = *ReadFile("../tests/engine/crashes.ogg");
    const auto decoder = SoundDecoder::Open(crashes);
    // Two floats for each of the 1024 frames that Read is asked for.
    float samples[2 * 1024];
    EXPECT_EQ(decoder->Read(samples, 1024), 0);
    decoder->Rewind();
    EXPECT_EQ(decoder->Read(samples, 1024), 0);
}

TEST_F(AudioTests, VariantsTakeTurnsAndADamagedOneIsNamed) {
    const TemporaryFolder folder;
    for (const char* name : {"/dice.ogg", "/dice~2.ogg", "/dice~3.ogg"}) WriteFile(folder.path() + name, ogg);
    WriteFile(folder / "broken.ogg", "x");
    WriteFile(folder / "index.tsv", "dice\tdice\t3\t0\nbroken\tdice\t1\t0\n");
    SoundClip::AddFolder(folder.path());

    std::map<SoundClipPtr, int> played;
    SoundClipPtr last;
    for (int i = 0; i < 60; ++i) {
        const SoundClipPtr clip = SoundClip::Find("dice");
        // The first round compares with null, so it also checks that a clip was found.
        EXPECT_NE(clip, last);
        ++played[last = clip];
    }
    EXPECT_EQ(played.size(), 3);
    EXPECT_EQ(SoundClip::Find("unknown"), nullptr);
    EXPECT_EQ(complaints.size(), 0);
    // The damaged file is complained about when it is asked for, not when its folder is added; an
    // unknown name gives null without a complaint.
    EXPECT_EQ(SoundClip::Find("broken"), nullptr);
    EXPECT_THAT(complaints, testing::ElementsAre(testing::HasSubstr(folder / "broken.ogg")));
}

/// What reaches the sound card, from a driver that writes it to a file.
TEST_F(AudioTests, VolumesAndGroupsAreHeard) {
    const TemporaryFolder folder;
    const std::string file = folder / "heard";
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    AudioMixer& mixer = AudioMixer::current();

    float beginning = 0;
    const auto peak = [&](const std::function<void()>& play) {
        mixer.Open();
        play();
        // Half a second of stereo floats, 2 * 4 * 44100 / 2 = 176400 bytes. Waiting for the size
        // and not for a time keeps the test independent of how fast the driver writes.
        const std::uintmax_t end = std::filesystem::file_size(file) + 2 * sizeof(float) * Rate / 2;
        while (std::filesystem::file_size(file) < end) usleep(1000);
        mixer.Close();
        const std::string bytes = *ReadFile(file);
        float highest = 0;
        std::size_t silence = 0;
        for (std::size_t i = 0; i + 4 <= bytes.size(); i += 4) {
            float sample;
            std::memcpy(&sample, bytes.data() + i, 4);
            highest = std::max(highest, std::abs(sample));
            // Marks the last sample before the sound sets in. The next line then keeps the peak of
            // the 5 ms after it, 1764 bytes, which hold three full waves of the hum.
            if (highest < .001f) silence = i;
            if (i < silence + 2 * sizeof(float) * Rate / 200) beginning = highest;
        }
        return highest;
    };
    source.clip = Clip();
    source.group = AudioGroup::Music;
    EXPECT_NEAR(peak([&] { source.Play(); }), .5, .03);
    EXPECT_GT(beginning, .4) << "a knock would lose its first moment";
    // -6.02 dB is a factor of 10^(-6.02 / 20) = .5, so the hum's .5 becomes .25, and .125 once the
    // source's own volume is halved too.
    mixer.SetVolume("MusicVolume", -6.02f);
    EXPECT_NEAR(peak([&] { source.Play(); }), .25, .02);
    source.volume = .5f;
    EXPECT_NEAR(peak([&] { source.Play(); }), .125, .01);
    source.group = AudioGroup::SoundEffect;
    // The music volume doesn't count for this group: two hums at half volume give 2 * .5 * .5 =
    // .5.
    EXPECT_NEAR(peak([&] { source.PlayOnce(source.clip), source.PlayOnce(source.clip); }), .5, .03) << "two at once";
    mixer.SetVolume("MasterVolume", -80);
    EXPECT_NEAR(peak([&] { source.PlayOnce(source.clip); }), 0, .001);
    mixer.SetVolume("MasterVolume", 0);
    mixer.SetVolume("MusicVolume", 0);
}
