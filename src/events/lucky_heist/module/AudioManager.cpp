/*
 * Plays the heist's sounds through one source and its music through another. Play sets clip,
 * volume and pitch anew, so what PlayReward leaves on the shared source doesn't carry over.
 */
#include "events/lucky_heist/module/AudioManager.h"

#include <algorithm>
#include <random>

#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"

namespace game::luckyheist {

const engine::ComponentClass AudioManager::type = engine::Describe<AudioManager>(
    "AudioManager", {{"sounds", &AudioManager::_sfxSource}, {"music", &AudioManager::_musicSource}});

void AudioManager::Play(const char* clip, float volume, float pitch) {
    _sfxSource->clip = engine::SoundClip::Find(clip);
    _sfxSource->volume = volume;
    _sfxSource->pitch = pitch;
    _sfxSource->Play();
}

void AudioManager::PlayReward(LuckyHeistCardType kind) {
    static constexpr const char* clips[] = {"heist_reward_low", "heist_reward_medium", "heist_reward_high"};
    static std::minstd_rand random(1);
    int& count = _counts[static_cast<int>(kind)];
    ++count;
    // The first reward gives a rise of about 0.07 and a pitch of 0.97; the seventh gives 0.5 and
    // 1.4, and from there the volume stays at 1.
    const float rise = ++_total / 14.f;
    _sfxSource->volume = std::min(1.f, rise + std::uniform_real_distribution(.5f, .7f)(random));
    _sfxSource->pitch = rise + .9f;
    _sfxSource->PlayOnce(engine::SoundClip::Find(clips[static_cast<int>(kind)]));
    // When one kind reaches CardsToWin, all counts are cleared, so the next reward starts low
    // again.
    if (count < CardsToWin) return;
    std::ranges::fill(_counts, 0);
    _total = 0;
}

}  // namespace game::luckyheist
