/*
 * Checks that a group, a live list of the entities matching a condition, keeps its order and stays
 * correct while entities change, even from inside listeners and loops. The fixture's group follows
 * the entities that have an index, and the tests read their positions, counts or events after each
 * change.
 */
#include <gtest/gtest.h>

#include "contexts/Gameplay.h"
#include "ecs/Listener.h"

namespace game {

using Positions = std::vector<int>;

struct GroupTest : testing::Test {
    GameplayEntity& CreateChecker(int position) {
        GameplayEntity& checker = gameplay.CreateEntity();
        checker.AddIndex(position);
        return checker;
    }

    Positions positions() const {
        Positions positions;
        for (GameplayEntity& checker : checkers.entities()) positions.push_back(checker.index().Value);
        return positions;
    }

    GameplayContext gameplay;
    // Built from gameplay, so it has to be declared after it.
    ecs::GroupOf<GameplayEntity> checkers = gameplay.GetGroup(GameplayMatcher::Index());
};

TEST_F(GroupTest, KeepsTheOrderInWhichEntitiesJoined) {
    GameplayEntity& first = CreateChecker(1);
    CreateChecker(2);
    CreateChecker(3);

    // Replacing keeps the entity's place in the group; removing and adding again moves it to the
    // end.
    first.ReplaceIndex(4);
    EXPECT_EQ(positions(), (Positions{4, 2, 3}));

    first.RemoveIndex();
    first.AddIndex(5);
    EXPECT_EQ(positions(), (Positions{2, 3, 5}));
}

TEST_F(GroupTest, ReportsAReplacementAsRemovedThenAdded) {
    GameplayEntity& checker = CreateChecker(1);
    std::string events;
    const Listener removed(checkers.removed(), [&](ecs::Entity&) { events += "removed "; });
    const Listener added(checkers.added(), [&](ecs::Entity&) { events += "added "; });

    checker.ReplaceIndex(2);

    EXPECT_EQ(events, "removed added ");
}

TEST_F(GroupTest, IsUpToDateBeforeAnyListenerHearsOfTheChange) {
    const auto doomedCheckers =
        gameplay.GetGroup(GameplayMatcher::AllOf({GameplayMatcher::Index(), GameplayMatcher::ReadyToDestroy()}));
    std::size_t seen = 0;
    const Listener listener(checkers.added(), [&](ecs::Entity&) { seen = doomedCheckers.count(); });
    GameplayEntity& checker = gameplay.CreateEntity();
    // With the flag set first, adding the index makes the entity join both groups in one change,
    // so the listener on one group can see whether the other is up to date.
    checker.isReadyToDestroy(true);

    checker.AddIndex(1);

    EXPECT_EQ(seen, 1u);
}

TEST_F(GroupTest, MayChangeWhileALoopRunsOverIt) {
    for (int position : {1, 2, 3}) CreateChecker(position);

    // The loop visits the entities present at its start: had it also met the new ones, 11 would
    // have led on to 21.
    for (GameplayEntity& checker : checkers.entities()) {
        CreateChecker(checker.index().Value + 10);
        checker.Destroy();
    }

    EXPECT_EQ(positions(), (Positions{11, 12, 13}));
}

TEST_F(GroupTest, ListenerMayDestroyTheEntityItHearsOf) {
    GameplayEntity* created = nullptr;
    const Listener destroyer(checkers.added(), [&](ecs::Entity& entity) {
        if (created) return;
        entity.Destroy();
        created = &gameplay.CreateEntity();
    });
    ecs::Entity* heardNext = nullptr;
    const Listener next(checkers.added(), [&](ecs::Entity& entity) { heardNext = &entity; });

    GameplayEntity& checker = CreateChecker(1);

    // A listener later in line still hears of the entity, though it is dead by then.
    EXPECT_EQ(heardNext, &checker);
    EXPECT_FALSE(checker.isAlive());
    EXPECT_NE(created, &checker) << "the object must not be used again while its event is being raised";
    EXPECT_EQ(checkers.count(), 0u);
}

TEST_F(GroupTest, StaysCorrectWhenAListenerFails) {
    GameplayEntity& checker = CreateChecker(1);
    {
        // The block ends the listener's life before the next checker is made.
        const Listener failing(checkers.removed(), [](ecs::Entity&) { throw std::runtime_error("failed"); });
        EXPECT_THROW(checker.Destroy(), std::runtime_error);
    }

    EXPECT_FALSE(checker.isAlive());
    EXPECT_EQ(checkers.count(), 0u);
    EXPECT_EQ(&CreateChecker(2), &checker) << "the object is free for the next entity";
}

TEST_F(GroupTest, MatchesAnyOfAndNoneOf) {
    const auto group = gameplay.GetGroup(GameplayMatcher::AnyOf({GameplayMatcher::Index(), GameplayMatcher::Pass()})
                                             .NoneOf({GameplayMatcher::ReadyToDestroy()}));
    GameplayEntity& entity = gameplay.CreateEntity();
    EXPECT_FALSE(group.Contains(entity));
    // Pass alone is enough for AnyOf; the ReadyToDestroy flag then shuts the entity out for as
    // long as it is set.
    entity.AddPass(1, 2, {}, {}, false);
    EXPECT_TRUE(group.Contains(entity));
    entity.isReadyToDestroy(true);
    EXPECT_FALSE(group.Contains(entity));
    entity.isReadyToDestroy(false);
    EXPECT_TRUE(group.Contains(entity));
}

}  // namespace game
