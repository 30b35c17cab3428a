#include "ui/particles/ParticlesFeature.h"

#include "contexts/Contexts.h"
#include "contexts/Particles.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/SceneObject.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "ui/particles/ParticlesContainer.h"
#include "util/Logger.h"

namespace game {

void CancelParticles(ParticlesContext& particles, const engine::Transform& parent) {
    for (ParticlesEntity& flight : particles.GetGroup(ParticlesMatcher::Parent()).entities())
        if (flight.parent().Parent.get() == &parent) return flight.isCancelParticles(true);
}

namespace {

class SpawnParticleSystem final : public ecs::ReactiveSystem<ParticlesEntity> {
public:
    explicit SpawnParticleSystem(Contexts& contexts)
        : ReactiveSystem(contexts.particles(), {ParticlesMatcher::SpawnParticles()}), _contexts(contexts) {}

private:
    bool Filter(ParticlesEntity& flight) override {
        return flight.hasSpawnParticles() && flight.hasParent() && !flight.isCancelParticles() &&
               !flight.isParticlesCompleted();
    }

    void Execute(const Entities& flights) override {
        for (ParticlesEntity& flight : flights) {
            const SpawnParticlesComponent spawn = flight.spawnParticles();
            const engine::Ref<engine::Transform> parent = flight.parent().Parent;
            if (!parent || !spawn.ContainerTemplate) {
                flight.isCancelParticles(true);
                continue;
            }
            engine::SceneObject& container = spawn.ContainerTemplate->Copy(&parent->object());
            container.SetActive(true);
            flight.ReplacePlayingParticles(container);
            container.GetComponent<ParticlesContainer>()->Play(flight);
            if (spawn.ShowBubble) ShowBubbleOf(spawn.Type);
        }
    }

    /// It stays until the last of them has arrived.
    void ShowBubbleOf(ParticlesType type) {
        constexpr float endless = 2147483648;
        static const Logger logger(typeid(SpawnParticleSystem));
        if (type == ParticlesType::None)
            return logger.Warning("SpawParticleSystem.ShowBubble: cannot find bubble for type {0}", type);
        PopupEntity& bubble = _contexts.popup().CreateEntity();
        bubble.AddBubbleDuration(endless);
        if (type == ParticlesType::Coins) bubble.AddWalletMessageInfo(Coins(_contexts.playerData()) - 100, 1.5f);
        bubble.AddShowBubble(type == ParticlesType::Coins ? BubbleAlias::Wallet : BubbleAlias::XpBar);
    }

    Contexts& _contexts;
};

class ParticlesCompletedSystem final : public ecs::ReactiveSystem<ParticlesEntity> {
public:
    explicit ParticlesCompletedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.particles(), {ParticlesMatcher::ParticlesCompleted()}) {}

private:
    bool Filter(ParticlesEntity& flight) override { return flight.isParticlesCompleted(); }

    void Execute(const Entities& flights) override {
        for (ParticlesEntity& flight : flights) flight.isCancelParticles(true);
    }
};

class CloseBubblesOnParticlesCompletedSystem final : public ecs::ReactiveSystem<ParticlesEntity> {
public:
    explicit CloseBubblesOnParticlesCompletedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.particles(), {ecs::AddedOrRemoved(ParticlesMatcher::CancelParticles())}),
          _popups(contexts.popup()),
          _flying(contexts.particles().GetGroup(
              ParticlesMatcher::AllOf({ParticlesMatcher::SpawnParticles()})
                  .NoneOf({ParticlesMatcher::ParticlesCompleted(), ParticlesMatcher::CancelParticles()}))) {}

private:
    bool Filter(ParticlesEntity&) override { return true; }

    void Execute(const Entities&) override {
        if (!IsFlying(ParticlesType::Coins)) CloseBubble(_popups, BubbleAlias::Wallet);
        if (!IsFlying(ParticlesType::Xp)) CloseBubble(_popups, BubbleAlias::XpBar);
    }

    bool IsFlying(ParticlesType type) const {
        return std::ranges::any_of(_flying.entities(), [type](const ParticlesEntity& flight) {
            return flight.spawnParticles().ShowBubble && flight.spawnParticles().Type == type;
        });
    }

    PopupContext& _popups;
    ecs::GroupOf<ParticlesEntity> _flying;
};

class CancelParticleSystem final : public ecs::ReactiveSystem<ParticlesEntity> {
public:
    explicit CancelParticleSystem(Contexts& contexts)
        : ReactiveSystem(contexts.particles(), {ParticlesMatcher::CancelParticles()}) {}

private:
    bool Filter(ParticlesEntity& flight) override { return flight.isCancelParticles(); }

    void Execute(const Entities& flights) override {
        for (ParticlesEntity& flight : flights) {
            const engine::Ref<engine::SceneObject> container =
                flight.hasPlayingParticles() ? flight.playingParticles().Go : nullptr;
            flight.Destroy();
            if (container) container->Destroy();
        }
    }
};

}  // namespace

ParticlesFeature::ParticlesFeature(Contexts& contexts) {
    Add<SpawnParticleSystem>(contexts);
    Add<ParticlesCompletedSystem>(contexts);
    Add<CloseBubblesOnParticlesCompletedSystem>(contexts);
    Add<CancelParticleSystem>(contexts);
}

}  // namespace game
