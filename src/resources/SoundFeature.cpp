/*
 * Plays the sounds requested as entities in the sound context. A request's key becomes a clip
 * name, which is looked up among the sound resources first and otherwise passed to the sound
 * manager as a name.
 */
#include "resources/SoundFeature.h"

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Sound.h"
#include "resources/ISoundManager.h"
#include "util/Logger.h"

namespace game {
std::string GetSoundName(GameSoundKey key) {
    static const Logger logger("SoundUtils");
    std::string name = ToWire(key);
    // A key without a name is only logged; the empty name still goes on to Play.
    if (name.empty()) logger.Warning("Sound with key '{0}' is missing", key);
    return name;
}

/// A downloaded sound comes before the one of the same name that the game brings.
static void Play(const std::string& name, Contexts& contexts) {
    ISoundManager& sounds = *contexts.dI().soundManager();
    for (const GameResourcesEntity& resource :
         contexts.gameResources().GetGroup(GameResourcesMatcher::SoundResource()).entities())
        if (resource.soundResource().Id == name)
            return sounds.PlayOnce(resource.soundResource().AudioClip, SoundGroup::SoundEffect);
    sounds.PlayOnce(name, SoundGroup::SoundEffect);
}

/// Plays the sounds that others ask for: `contexts.sound().CreateEntity().AddPlaySound(GameSoundKey::Win)`.
void SoundFeature(ecs::Feature& sounds, Contexts& contexts) {
    SoundContext& sound = contexts.sound();
    sounds.On("SoundPlayerSystem", sound, {SoundMatcher::PlaySound()},
              [&](const SoundEntity& wish) { Play(GetSoundName(wish.playSound().SoundKey), contexts); });
    // Covers SoundInput entities too, although the system above plays only PlaySound ones.
    sounds.Add<ecs::NextFrameCleanupSystem>(
        sound, SoundMatcher::AnyOf({SoundMatcher::PlaySound(), SoundMatcher::SoundInput()}));
}

}  // namespace game
