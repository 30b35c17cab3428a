/*
 * Follows coins from a reward to the wallet: the spawner copies its flight template, the systems
 * move the flight on, and the wallet bubble is asked to show and later to close. Pass alternates
 * engine frames with runs of the systems. Tests watch the particle entities, the bubble requests
 * and the holds on the wallet.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Particles.h"
#include "contexts/Popup.h"
#include "engine/Views.h"
#include "gameinfo/WalletHolds.h"
#include "ui/particles/ParticleMagnet.h"
#include "ui/particles/ParticlesSpawner.h"

namespace game {

FeatureRules ParticlesFeature;

class ParticlesTests : public Views {
protected:
    ParticlesTests() {
        // Members are built before this body runs, so the view is already loaded when the contexts
        // are emptied.
        contexts.Reset();
        ParticlesFeature(systems, contexts);
    }
    ~ParticlesTests() override { contexts.Reset(); }

    void Pass(int times = 1) {
        while (times-- > 0) {
            Frame();
            systems.Execute();
        }
    }
    /// Taken away, as the bubbles do.
    std::size_t CloseRequests(BubbleAlias alias) {
        std::size_t count = 0;
        for (PopupEntity& entity : contexts.popup().GetGroup(PopupMatcher::CloseBubble()).entities()) {
            // Adds 1 only for the given alias, but requests for other bubbles are destroyed as
            // well.
            count += entity.closeBubble().Alias == alias;
            entity.Destroy();
        }
        return count;
    }

    Contexts& contexts = Contexts::sharedInstance();
    ecs::Feature systems;
    engine::SceneObject& view = Load(R"(
        <View>
          <Object name="Wallet" at="300 0"><TransformTrackingTag tag="TopBarWalletCoin"/></Object>
          <Object name="Reward"><ParticlesSpawner kind="Coins" template="Flight" tag="TopBarWalletCoin" bubble="true"
              emission-time="0.2"/></Object>
          <Object name="Flight" active="false">
            <ParticlesContainer coins="Coins" xp="Xp" tracker="Tracker" glow="Glow"/>
            <Object name="Coins"><ParticleMagnet radius="5000"/><Particles burst="3" lifetime="9 9" speed="500 500"/></Object>
            <Object name="Xp"><ParticleMagnet/><Particles/></Object>
            <Object name="Tracker"><TransformTracker/></Object><Particles name="Glow"/>
          </Object></View>)");
    ParticlesSpawner& spawner = *view.Find("Reward")->GetComponent<ParticlesSpawner>();
};

TEST_F(ParticlesTests, CoinsFlyToTheWalletWhichThenShowsThem) {
    // Two holders, so that the end shows whose hold the flight releases: the wallet stays held
    // until Slots lets go, so only the hold of Quest went with the coins.
    HoldWallet(contexts.gameInfo(), WalletHolder::Quest);
    HoldWallet(contexts.gameInfo(), WalletHolder::Slots);
    spawner.Spawn();
    Pass(4);
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::ShowBubble()).count(), 1u);
    EXPECT_EQ(view.Find("Reward")->childCount(), 1);
    // The coins could live for 9 seconds, but the flight is over after 16 passes, or 1.6 seconds,
    // so it does not wait for their age.
    Pass(12);
    EXPECT_EQ(contexts.particles().count(), 0u);
    EXPECT_EQ(view.Find("Reward")->childCount(), 0);
    EXPECT_GT(CloseRequests(BubbleAlias::Wallet), 0u);
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo()));
    ReleaseWallet(contexts.gameInfo(), WalletHolder::Slots);
    EXPECT_FALSE(IsWalletHeld(contexts.gameInfo()));
}

TEST_F(ParticlesTests, AStreamLastsAsLongAsItWasAskedTo) {
    engine::SceneObject& stream = Load(R"(<View><ParticleMagnet/><Particles rate="10" lifetime="99 99"/></View>)");
    stream.GetComponent<ParticleMagnet>()->EmitParticles(3, {}, {});
    Frames(60);
    // Ten a second for 3 seconds make 30. The 60 frames last 6 seconds, so a stream that did not
    // stop would reach about 60, and none dies of age meanwhile.
    EXPECT_NEAR(stream.GetComponent<engine::Particles>()->count(), 30, 2);
}

TEST_F(ParticlesTests, TheBubbleStaysForTheLastFlight) {
    spawner.Spawn();
    spawner.Spawn();
    Pass(2);
    // Ends one of the two flights. The other still needs the bubble, so closing is asked for only
    // after the second Cancel, and just once.
    spawner.Cancel();
    Pass(2);
    EXPECT_EQ(contexts.particles().count(), 1u);
    EXPECT_EQ(CloseRequests(BubbleAlias::Wallet), 0u);
    spawner.Cancel();
    Pass();
    EXPECT_EQ(CloseRequests(BubbleAlias::Wallet), 1u);
}

TEST_F(ParticlesTests, AFlightEndsSoonAfterItsViewHasGone) {
    spawner.Spawn();
    Pass(2);
    // Hiding the view does not end the flight at once: it is still there after 15 passes and gone
    // after 25.
    view.Find("Reward")->SetActive(false);
    Pass(15);
    EXPECT_EQ(contexts.particles().count(), 1u);
    Pass(10);
    EXPECT_EQ(contexts.particles().count(), 0u);
}

}  // namespace game
