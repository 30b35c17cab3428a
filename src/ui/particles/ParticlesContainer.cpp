/*
 * Runs one flight of coins or experience from its entity to the place where it is counted. Play
 * remembers the flight, lays the glow over the tracked target and leaves the start to a callback,
 * in which Emit picks a magnet and hands it two actions. An arrival plays the glow and, for coins,
 * releases the held wallet; the end marks the entity as completed, and the systems take it from
 * there. Being disabled halfway has a path of its own, so that the flight still ends.
 */
#include "ui/particles/ParticlesContainer.h"

#include "contexts/Contexts.h"
#include "contexts/Particles.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "gameinfo/WalletHolds.h"
#include "ui/particles/ParticlesSpawner.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass ParticlesContainer::type =
    engine::Describe<ParticlesContainer>("ParticlesContainer", {{"coins", &ParticlesContainer::_coinsMagnet},
                                                                {"xp", &ParticlesContainer::_xpMagnet},
                                                                {"tracker", &ParticlesContainer::_tracker},
                                                                {"glow", &ParticlesContainer::_progressVfx}});

void ParticlesContainer::Play(ParticlesEntity& flight) {
    static const Logger logger(typeid(ParticlesContainer));
    if (!_coinsMagnet || !_xpMagnet || !_tracker || !_progressVfx) return;
    const SpawnParticlesComponent& spawn = flight.spawnParticles();
    logger.Debug("<color=yellow>ParticlesContainer.Play {0}</color>", spawn.Type);
    // Held weakly, as the entity may be destroyed while the particles are in the air. It has to be
    // set before the check below, because OnDisabled reads it.
    _flight.emplace(flight);
    // Where nobody sees it, it would never end.
    if (!isActiveAndEnabled()) return OnDisabled();
    // The tag comes first, then the search for its position, and only then can the glow be put
    // there.
    _tracker->SearchingTag = spawn.Tag;
    _tracker->RecalculatePosition();
    _progressVfx->transform().position(_tracker->transform().position());
    _progressVfx->transform().localScale(spawn.EffectsScale);
    // Kept in a member so that OnDisabled can end it before Emit has run.
    _nextFrame = engine::Stage::current().After(0, [this] { Emit(); });
}

ParticlesEntity* ParticlesContainer::Flight() const {
    return _flight ? static_cast<ParticlesEntity*>(_flight->get()) : nullptr;
}

/// The balance shows a reward when its first coins arrive. Games show theirs by themselves.
static void ReleaseRewards() {
    // A flight doesn't say which holder its coins belong to, so all of these are released.
    for (const WalletHolder holder :
         {WalletHolder::CollectReward, WalletHolder::Challenge, WalletHolder::DecoySale, WalletHolder::MegaBonus,
          WalletHolder::Quest, WalletHolder::RateUs, WalletHolder::SpinWheel, WalletHolder::Vault})
        ReleaseWallet(Contexts::sharedInstance().gameInfo(), holder);
}

void ParticlesContainer::Emit() {
    if (!Flight()) return;
    // A copy, so the settings don't hang on the entity.
    const SpawnParticlesComponent spawn = Flight()->spawnParticles();
    const bool areCoins = spawn.Type == ParticlesType::Coins;
    ParticleMagnet& magnet = areCoins ? *_coinsMagnet : *_xpMagnet;
    if (auto* canvas = object().GetComponent<engine::Canvas>(); canvas && !spawn.SortingLayerName.empty()) {
        canvas->sortingLayer(spawn.SortingLayerName);
        canvas->overridesSorting(true);
    }
    magnet.Scale(spawn.ParticlesScale);
    const auto onArrival = [this, areCoins] {
        _progressVfx->Play();
        if (areCoins) ReleaseRewards();
    };
    const auto onEnd = [this] {
        _progressVfx->Stop();
        if (Flight()) Flight()->isParticlesCompleted(true);
    };
    magnet.EmitParticles(spawn.EmissionTime, onArrival, onEnd);
}

// Stops an emission that hasn't begun, then releases the coins, since their arrival may no longer
// do it. With a spawner on the parent the flight is cancelled through it two seconds later;
// without one it is completed at once.
void ParticlesContainer::OnDisabled() {
    _nextFrame.End();
    if (!Flight()) return;
    if (Flight()->spawnParticles().Type == ParticlesType::Coins) ReleaseRewards();
    if (auto* spawner = object().parent()->GetComponent<ParticlesSpawner>())
        spawner->DelayedCancel(2);
    else
        Flight()->isParticlesCompleted(true);
}

}  // namespace game
