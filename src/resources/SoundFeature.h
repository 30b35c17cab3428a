#pragma once

#include <string>

#include "ecs/Systems.h"
#include "resources/GameSoundKey.h"

namespace game {

class Contexts;

/// The name of the clip; empty for a key without one.
std::string GetSoundName(GameSoundKey key);

/// Plays the sounds that others ask for: `contexts.sound().CreateEntity().AddPlaySound(GameSoundKey::Win)`.
class SoundFeature : public ecs::Feature {
public:
    explicit SoundFeature(Contexts& contexts);
};

}  // namespace game
