/*
 * Leads a flight through its life by answering to the components of its entity. A new one gets a
 * copy of its container, which plays it, and a bubble if it asks for one. ParticlesCompleted is
 * turned into CancelParticles, and that destroys entity and container, so finished and cancelled
 * flights leave by the same door. The bubbles close when no flight that wants them is left.
 */
#include "ui/particles/ParticlesFeature.h"

#include "contexts/Contexts.h"
#include "contexts/Particles.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/SceneObject.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "ui/particles/ParticlesContainer.h"
#include "util/Logger.h"

namespace game {

// Only marks the flight; CancelParticleSystem destroys it. Parents are compared by address, so an
// equal place on another object doesn't match.
void CancelParticles(ParticlesContext& particles, const engine::Transform& parent) {
    for (ParticlesEntity& flight : particles.GetGroup(ParticlesMatcher::Parent()).entities())
        if (flight.parent().Parent.get() == &parent) return flight.isCancelParticles(true);
}

/// It stays until the last of them has arrived.
static void ShowBubbleOf(Contexts& contexts, ParticlesType type) {
    constexpr float endless = 2147483648;
    if (type == ParticlesType::None) return Log().Warning("cannot find bubble for type {0}", type);
    PopupEntity& bubble = contexts.popup().CreateEntity();
    bubble.AddBubbleDuration(endless);
    if (type == ParticlesType::Coins) bubble.AddWalletMessageInfo(Coins(contexts.playerData()) - 100, 1.5f);
    bubble.AddShowBubble(type == ParticlesType::Coins ? BubbleAlias::Wallet : BubbleAlias::XpBar);
}

static void Spawn(Contexts& contexts, ParticlesEntity& flight) {
    const SpawnParticlesComponent spawn = flight.spawnParticles();
    const engine::Ref<engine::Transform> parent = flight.parent().Parent;
    // The parent may have gone since the flight was asked for. Cancelling it here keeps its entity
    // from staying behind.
    if (!parent || !spawn.ContainerTemplate) return flight.isCancelParticles(true);
    // The copy hangs below the parent's object, which is where ParticlesContainer looks for the
    // spawner.
    engine::SceneObject& container = spawn.ContainerTemplate->Copy(&parent->object());
    container.SetActive(true);
    // Must be known before Play, which can end the flight at once if the container isn't active.
    // CancelParticleSystem finds the object to destroy through it.
    flight.ReplacePlayingParticles(container);
    container.GetComponent<ParticlesContainer>()->Play(flight);
    if (spawn.ShowBubble) ShowBubbleOf(contexts, spawn.Type);
}

// Flights without a bubble don't count. Of two coin flights that show one, the first to end leaves
// the bubble open and the second closes it.
static bool IsFlying(ParticlesContext& particles, ParticlesType type) {
    static const auto flying =
        ParticlesMatcher::AllOf({ParticlesMatcher::SpawnParticles()})
            .NoneOf({ParticlesMatcher::ParticlesCompleted(), ParticlesMatcher::CancelParticles()});
    return std::ranges::any_of(particles.GetGroup(flying).entities(), [type](const ParticlesEntity& flight) {
        return flight.spawnParticles().ShowBubble && flight.spawnParticles().Type == type;
    });
}

void ParticlesFeature(ecs::Feature& feature, Contexts& contexts) {
    ParticlesContext& particles = contexts.particles();

    feature.On("SpawnParticleSystem", particles, {ParticlesMatcher::SpawnParticles()}, [&](ParticlesEntity& flight) {
        // A flight that was cancelled or completed before its turn gets no container.
        if (flight.hasParent() && !flight.isCancelParticles() && !flight.isParticlesCompleted())
            Spawn(contexts, flight);
    });
    feature.On("ParticlesCompletedSystem", particles, {ParticlesMatcher::ParticlesCompleted()},
               [](ParticlesEntity& flight) { flight.isCancelParticles(true); });
    feature.On("CloseBubblesOnParticlesCompletedSystem", particles,
               {ecs::AddedOrRemoved(ParticlesMatcher::CancelParticles())}, [&] {
                   if (!IsFlying(particles, ParticlesType::Coins)) CloseBubble(contexts.popup(), BubbleAlias::Wallet);
                   if (!IsFlying(particles, ParticlesType::Xp)) CloseBubble(contexts.popup(), BubbleAlias::XpBar);
               });
    feature.On("CancelParticleSystem", particles, {ParticlesMatcher::CancelParticles()}, [](ParticlesEntity& flight) {
        // Fetched before the entity is destroyed, as the component goes with it.
        const engine::Ref<engine::SceneObject> container =
            flight.hasPlayingParticles() ? flight.playingParticles().Go : nullptr;
        // The entity goes first. If the container is then disabled on its way out, it finds no
        // flight and asks for no delayed cancel, which could hit a later flight from the same
        // spawner.
        flight.Destroy();
        if (container) container->Destroy();
    });
}

}  // namespace game
