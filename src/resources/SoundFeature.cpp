#include "resources/SoundFeature.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Sound.h"
#include "resources/ISoundManager.h"
#include "util/Logger.h"

namespace game {
namespace {

class SoundPlayerSystem final : public ecs::ReactiveSystem<SoundEntity> {
public:
    explicit SoundPlayerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.sound(), {SoundMatcher::PlaySound()}),
          _dI(contexts.dI()),
          _resources(contexts.gameResources().GetGroup(GameResourcesMatcher::SoundResource())) {}

private:
    bool Filter(SoundEntity& entity) override { return entity.hasPlaySound(); }

    void Execute(const Entities& entities) override {
        for (SoundEntity& entity : entities) Play(GetSoundName(entity.playSound().SoundKey));
    }

    /// A downloaded sound comes before the one of the same name that the game brings.
    void Play(const std::string& name) {
        for (GameResourcesEntity& resource : _resources.entities())
            if (resource.soundResource().Id == name)
                return _dI.soundManager()->PlayOnce(resource.soundResource().AudioClip, SoundGroup::SoundEffect);
        _dI.soundManager()->PlayOnce(name, SoundGroup::SoundEffect);
    }

    DIContext& _dI;
    ecs::GroupOf<GameResourcesEntity> _resources;
};

class CleanupSoundContext final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupSoundContext(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.sound(),
                                 SoundMatcher::AnyOf({SoundMatcher::PlaySound(), SoundMatcher::SoundInput()})) {}
};

}  // namespace

std::string GetSoundName(GameSoundKey key) {
    static const Logger logger("SoundUtils");
    std::string name = ToWire(key);
    if (name.empty()) logger.Warning("Sound with key '{0}' is missing", key);
    return name;
}

SoundFeature::SoundFeature(Contexts& contexts) {
    Add<SoundPlayerSystem>(contexts);
    Add<CleanupSoundContext>(contexts);
}

}  // namespace game
