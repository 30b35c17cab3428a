/*
 * Covers the life of a single entity: adding, reading and removing components, copying them to
 * another context, retaining, destruction and printing. Misuse is answered with ecs::Error rather
 * than ignored. The object of a destroyed entity goes back to its context for the next entity only
 * when its owner has released it, which is why Retain and Release have to pair up.
 */
#include <gtest/gtest.h>

#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/Social.h"
#include "ecs/Error.h"
#include "ecs/Listener.h"

namespace game {

TEST(EntityTest, RefusesToAddTwiceAndToReadOrRemoveWhatIsAbsent) {
    GameplayContext gameplay;
    GameplayEntity& entity = gameplay.CreateEntity();
    EXPECT_THROW(entity.index(), ecs::Error);
    EXPECT_THROW(entity.RemoveIndex(), ecs::Error);

    entity.AddIndex(1);

    EXPECT_THROW(entity.AddIndex(2), ecs::Error);
    EXPECT_EQ(entity.index().Value, 1);
}

TEST(EntityTest, SettingAFlagToItsValueRaisesNothing) {
    GameplayContext gameplay;
    GameplayEntity& entity = gameplay.CreateEntity();
    int events = 0;
    const Listener listener(gameplay.GetGroup(GameplayMatcher::Bar()).added(), [&](auto&) { ++events; });

    // An unset flag already counts as false, so this is no change; of the three calls just the
    // second is one.
    entity.isBar(false);
    entity.isBar(true);
    entity.isBar(true);

    EXPECT_TRUE(entity.isBar());
    EXPECT_EQ(events, 1);
}

TEST(EntityTest, SharedComponentsAreReachedInAnyContext) {
    GameplayContext gameplay;
    PopupContext popups;
    const auto finish = [](ecs::Entity& entity) { entity.Put(ReadyToDestroyComponent()); };
    GameplayEntity& move = gameplay.CreateEntity();
    PopupEntity& popup = popups.CreateEntity();

    finish(move);
    finish(popup);

    EXPECT_TRUE(move.isReadyToDestroy() && popup.isReadyToDestroy());
    // A pass does not belong in the popup context: looking for one finds nothing, but putting one
    // there is an error.
    EXPECT_EQ(popup.Find<PassComponent>(), nullptr);
    EXPECT_THROW(popup.Put(PassComponent()), ecs::Error);
}

TEST(EntityTest, CopyInAnotherContextOutlivesTheOriginal) {
    GameplayContext gameplay;
    CleanupContext cleanup;
    GameplayEntity& move = gameplay.CreateEntity();
    move.AddPass(24, 18, {6}, {}, false);
    CleanupEntity& notice = cleanup.CreateEntity();

    notice.Put(*move.Find<PassComponent>());
    move.Destroy();
    // The new entity can take over the object that move has left, so a notice still sharing its
    // data would now show From as 1 instead of 24.
    gameplay.CreateEntity().AddPass(1, 2, {1}, {}, false);

    EXPECT_EQ(notice.pass().From, 24);
    EXPECT_EQ(notice.pass().UsedValues, std::vector<int>{6});
}

TEST(EntityTest, IsRetainedOncePerOwner) {
    GameplayContext gameplay;
    GameplayEntity& entity = gameplay.CreateEntity();
    // Equal values at different addresses: owners are told apart by address.
    const int owner = 0, stranger = 0;

    entity.Retain(&owner);

    EXPECT_THROW(entity.Retain(&owner), ecs::Error);
    EXPECT_THROW(entity.Release(&stranger), ecs::Error);
    entity.Release(&owner);
    EXPECT_THROW(entity.Release(&owner), ecs::Error);
}

TEST(EntityTest, ObjectIsUsedAgainOnlyAfterItsRelease) {
    GameplayContext gameplay;
    GameplayEntity& destroyed = gameplay.CreateEntity();
    const int owner = 0;
    destroyed.Retain(&owner);
    destroyed.Destroy();

    EXPECT_NE(&gameplay.CreateEntity(), &destroyed);
    EXPECT_EQ(gameplay.retainedCount(), 1u);
    // Retaining keeps the object, not the entity, which no longer takes components.
    EXPECT_THROW(destroyed.AddIndex(1), ecs::Error);

    destroyed.Release(&owner);
    EXPECT_EQ(&gameplay.CreateEntity(), &destroyed);
    EXPECT_TRUE(destroyed.isAlive());
}

TEST(EntityTest, ShowsItsComponentsAsJson) {
    GameFlowContext gameFlow;
    GameFlowEntity& entity = gameFlow.SetGameState(GameState::Lobby);
    // This is 2^53 + 1, which a double cannot hold; printed by way of one it would end in 992.
    entity.AddNotEnoughCoins(9007199254740993);
    entity.AddOOCCallPoint("the \"Ace\" board");
    entity.isPreloaderLoading(true);

    EXPECT_EQ(entity.toString(),
              R"(GameFlowEntity_0{"GameState":{"State":"Lobby"},"NotEnoughCoins":{"CoinsRequired":9007199254740993},)"
              R"("OOCCallPoint":{"OutOfCoinsSituation":"the \"Ace\" board"},"PreloaderLoading":true})");
    // The token's value must not appear in the text.
    EXPECT_EQ(SocialContext().SetAccessToken("EAAB").toString(), R"(SocialEntity_0{"AccessToken":{"Value":"***"}})");
}

}  // namespace game
