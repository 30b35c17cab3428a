/*
 * Tests volumes, fades and the reuse of audio sources in SoundManager. Sources come from Play and
 * go back through ReleaseAudioSource, at once or after a fade that needs frames to pass. The mixer
 * is shared, so changed volumes are set back.
 */
#include "resources/SoundManager.h"

#include "Sounds.h"

namespace game {

class SoundManagerTests : public Sounds {
protected:
    SoundManagerTests() : Sounds({"song"}) {}

    engine::AudioSource* Play(bool fadeIn = false) { return sounds.Play("song", SoundGroup::Music, true, fadeIn, 0); }

    ISoundManager& sounds = engine::SceneObject::Create("game").AddComponent<SoundManager>();
};

TEST_F(SoundManagerTests, VolumesBecomeDecibels) {
    const engine::AudioMixer& mixer = engine::AudioMixer::current();
    // Decibels are 20 times the logarithm to base 10, so .5 gives -6.02. Above 1 the value stays
    // at 0, and .00005, which would be -86, is held at -80.
    for (const auto& [volume, decibels] :
         {std::pair{.5f, -6.02f}, {1, 0}, {2, 0}, {.00005f, -80}, {0, -80}, {-3, -80}}) {
        sounds.SetVolume(volume, 1);
        EXPECT_NEAR(mixer.GetVolume("MusicVolume"), decibels, .01) << volume;
        EXPECT_EQ(mixer.GetVolume("SEVolume"), 0);
        sounds.SetVolume(1, volume);
        EXPECT_NEAR(mixer.GetVolume("SEVolume"), decibels, .01) << volume;
    }
    sounds.SetVolume(1, 1);
}

TEST_F(SoundManagerTests, MusicComesAndGoesSoftly) {
    engine::AudioSource* music = Play(true);
    EXPECT_EQ(music->volume, 0);
    Frames(12);
    EXPECT_EQ(music->volume, 1);
    EXPECT_EQ(music->group, engine::AudioGroup::Music);
    sounds.ReleaseAudioSource(music, true);
    // About half of the fade, with some tolerance for the frames.
    Frames(5);
    EXPECT_NEAR(music->volume, .5, .15);
    EXPECT_TRUE(music->isPlaying());
    Frames(7);
    EXPECT_FALSE(music->isPlaying());
}

/// Whoever released it last, and however often.
TEST_F(SoundManagerTests, ASourceNeverHasTwoUsers) {
    engine::AudioSource *first = Play(), *second = Play(true);
    sounds.ReleaseAudioSource(first, true);
    sounds.ReleaseAudioSource(first, true);
    // The first source has faded out and is free before the second one is released, which decides
    // who is reused first.
    Frames(12);
    sounds.ReleaseAudioSource(first, false);
    sounds.ReleaseAudioSource(second, true);
    sounds.ReleaseAudioSource(second, false);
    sounds.ReleaseAudioSource(nullptr, true);

    EXPECT_EQ(Play(), first) << "it has been free for longer";
    EXPECT_EQ(Play(), second);
    // Both are in use again, so another source is needed.
    EXPECT_NE(Play(), first);
    // Longer than a fade, so one left over from the release would have silenced the source by now.
    Frames(20);
    EXPECT_TRUE(second->isPlaying()) << "its last fade is forgotten";
    EXPECT_EQ(second->volume, 1);
}

TEST_F(SoundManagerTests, WhereThereIsNoClipNothingSounds) {
    EXPECT_EQ(sounds.Play("unknown", SoundGroup::Music, true, true, 0), nullptr);
    sounds.PlayOnce("unknown", SoundGroup::SoundEffect);
    sounds.PlayOnce(engine::SoundClipPtr(), SoundGroup::Music);
    EXPECT_THAT(complaints, testing::IsEmpty());
}

}  // namespace game
