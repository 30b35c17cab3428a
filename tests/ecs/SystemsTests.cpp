/*
 * Checks how systems collect changed entities, run phase by phase and cope with failures. Changes
 * are collected as they happen; a run then filters the collected entities and hands those that
 * pass over in one list, after which collecting starts from empty. A feature holds systems or
 * other features and passes the phases on to them. Warnings go to a global log, which the fixture
 * redirects into a static list for its own tests.
 */
#include "ecs/Systems.h"

#include <gmock/gmock.h>

#include "contexts/Gameplay.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using Positions = std::vector<int>;

/// Records the positions of the checkers it handles; lets only living checkers pass.
class RecordingSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit RecordingSystem(GameplayContext& gameplay)
        : ReactiveSystem(gameplay, {AddedOrRemoved(GameplayMatcher::Index())}) {}

    Positions filtered;
    std::vector<Positions> runs;
    bool failsToFilter = false, failsToExecute = false;

private:
    bool Filter(GameplayEntity& entity) override {
        filtered.push_back(entity.creationIndex());
        // filtered grows over the system's whole life, so just the second entity it ever filters
        // fails.
        if (failsToFilter && filtered.size() == 2) throw std::runtime_error("no dice");
        return entity.hasIndex();
    }

    void Execute(const Entities& entities) override {
        // The entry is added before the possible failure, so a failed run leaves its positions
        // here too.
        Positions& positions = runs.emplace_back();
        for (GameplayEntity& entity : entities) positions.push_back(entity.index().Value);
        if (failsToExecute) throw std::runtime_error("no board");
    }
};

struct ReactiveSystemTest : testing::Test {
    ReactiveSystemTest() {
        // The list is static and outlives a test, so leftovers have to go before the next one.
        warnings.clear();
        ecs::SetWarningLog([](const std::string& text) { warnings.push_back(text); });
    }
    ~ReactiveSystemTest() override {
        ecs::SetWarningLog([](const std::string&) {});
    }

    GameplayEntity& CreateChecker(int position) {
        GameplayEntity& checker = gameplay.CreateEntity();
        checker.AddIndex(position);
        return checker;
    }

    // The system's own Execute takes a list and hides the one without arguments, which is
    // therefore reached through its phase.
    void Run() { static_cast<ecs::ExecutePhase&>(system).Execute(); }

    static inline std::vector<std::string> warnings;
    GameplayContext gameplay;
    RecordingSystem system{gameplay};
};

TEST_F(ReactiveSystemTest, HandlesEachEntityOnceInTheOrderOfCollection) {
    GameplayEntity& first = CreateChecker(1);
    CreateChecker(2);
    first.ReplaceIndex(3);

    // The first checker keeps its place after the replacement and shows its latest value, hence 3
    // before 2. The second Run finds nothing collected and adds no entry.
    Run();
    Run();

    EXPECT_THAT(system.runs, ElementsAre(Positions{3, 2}));
}

TEST_F(ReactiveSystemTest, CollectsAgainOnEveryReplacement) {
    GameplayEntity& checker = CreateChecker(1);
    Run();
    checker.ReplaceIndex(1);
    Run();

    EXPECT_THAT(system.runs, ElementsAre(Positions{1}, Positions{1}));
}

TEST_F(ReactiveSystemTest, FiltersADestroyedEntityAndThenFreesItsObject) {
    GameplayEntity& destroyed = CreateChecker(1);
    destroyed.Destroy();
    // The system still holds the collected entity, so its object cannot be given out before Run.
    EXPECT_NE(&gameplay.CreateEntity(), &destroyed);

    Run();

    EXPECT_EQ(system.filtered, Positions{0});
    EXPECT_TRUE(system.runs.empty());
    EXPECT_EQ(&gameplay.CreateEntity(), &destroyed);
}

TEST_F(ReactiveSystemTest, StartsFromNothingWhenActivatedAgain) {
    CreateChecker(1);
    // Deactivating drops checker 1, which was collected but not run; checker 2 comes while nothing
    // is collected.
    system.Deactivate();
    CreateChecker(2);
    system.Activate();
    CreateChecker(3);

    Run();

    EXPECT_THAT(system.runs, ElementsAre(Positions{3}));
}

TEST_F(ReactiveSystemTest, ARuleSeesWhatStillMatchesAndHearsOfWhatIsGone) {
    ecs::Feature feature;
    auto& seen = feature.Keep<Positions>();
    auto& gone = feature.Keep<int>();
    feature.On("SeeCheckersSystem", gameplay, {GameplayMatcher::Index()}, [&](GameplayEntity& checker) {
        seen.push_back(checker.index().Value);
        // Matching is checked again just before each call: checker 9 is destroyed while 6 is
        // handled, and so never gets a turn of its own.
        for (GameplayEntity& other : gameplay.GetGroup(GameplayMatcher::Index()).entities())
            if (other.index().Value == 9) other.Destroy();
    });
    feature.On("CountLossesSystem", gameplay, {Removed(GameplayMatcher::Index())}, [&] { ++gone; });
    CreateChecker(1);
    CreateChecker(2).RemoveIndex();
    CreateChecker(3).Destroy();
    CreateChecker(4).ReplaceIndex(5);
    feature.Execute();
    EXPECT_THAT(seen, ElementsAre(1, 5));
    // Checkers 2 and 3 both lost their index, yet gone rises by one: a rule that takes no entity
    // runs once per Execute.
    EXPECT_EQ(gone, 1);

    CreateChecker(4).ReplaceIndex(6);
    CreateChecker(9);
    feature.Execute();
    EXPECT_THAT(seen, ElementsAre(1, 5, 6));
    EXPECT_EQ(gone, 2);
}

TEST_F(ReactiveSystemTest, RulesRunInTheirPhaseUnderTheirName) {
    ecs::Feature root;
    std::vector<std::string> names;
    const auto note = [&] { names.push_back(ecs::RunningSystem()); };
    // The plus turns the lambda into a plain function pointer. The rules are added out of order,
    // so the names noted below show that the phase decides when each one runs.
    root.Add(
        +[](ecs::Feature& feature, const std::function<void()>& note) {
            feature.AtEnd("EndSystem", note);
            feature.AtFrameEnd("CleanupSystem", note);
            feature.EachFrame("FrameSystem", note);
            feature.AtStart("StartSystem", note);
            feature.EachFrame("FailingSystem", [] { throw std::runtime_error("no dice"); });
        },
        note);
    root.Initialize();
    EXPECT_THROW(root.Execute(), std::runtime_error);
    root.Cleanup();
    root.TearDown();
    EXPECT_THAT(names, ElementsAre("StartSystem", "FrameSystem", "CleanupSystem", "EndSystem"));
    EXPECT_THAT(warnings, ElementsAre("System Error : FailingSystem, Message: no dice"));
    EXPECT_EQ(ecs::RunningSystem(), "");
}

TEST_F(ReactiveSystemTest, WarnsOfAFailureAndGoesOnWithTheNextRun) {
    // Checker 1 fails in Execute, and checker 2 in Filter as the second entity filtered. Neither
    // is tried again, so the last run holds 3 alone, even with failsToFilter still on.
    GameplayEntity& lost = CreateChecker(1);
    system.failsToExecute = true;
    EXPECT_THROW(Run(), std::runtime_error);
    system.failsToExecute = false;
    system.failsToFilter = true;
    CreateChecker(2);
    EXPECT_THROW(Run(), std::runtime_error);
    CreateChecker(3);

    Run();

    EXPECT_THAT(warnings,
                ElementsAre("Execute Reactive system Error : ReactiveSystem(RecordingSystem), Message: no board",
                            "Filter Reactive system Error : 'ReactiveSystem(RecordingSystem)', Message: no dice"));
    EXPECT_THAT(system.runs, ElementsAre(Positions{1}, Positions{3}));
    // A failed run has to let go of its entities too, or their objects could not be used again.
    EXPECT_FALSE(lost.isRetainedBy(&system));
}

TEST_F(ReactiveSystemTest, FailureTakesNobodyElsesTurn) {
    class FailingSystem final : public ecs::System, public ecs::ExecutePhase {
        void Execute() override { throw std::runtime_error("no cup"); }
    };
    ecs::Feature root;
    root.Add<FailingSystem>();
    root.Add<FailingSystem>();
    auto recording = std::make_unique<RecordingSystem>(gameplay);
    const RecordingSystem& last = *recording;
    root.Add(std::move(recording));
    CreateChecker(1);

    // Both failures are logged and the last system still has its run, although the caller gets an
    // exception.
    EXPECT_THROW(root.Execute(), std::runtime_error);

    EXPECT_THAT(warnings, ElementsAre(HasSubstr("FailingSystem, Message: no cup"), HasSubstr("no cup")));
    EXPECT_THAT(last.runs, ElementsAre(Positions{1}));
}

TEST_F(ReactiveSystemTest, FeatureSwitchesSystemsAtAnyDepth) {
    ecs::Feature root;
    auto inner = std::make_unique<ecs::Feature>();
    auto recording = std::make_unique<RecordingSystem>(gameplay);
    const RecordingSystem& nested = *recording;
    inner->Add(std::move(recording));
    root.Add(std::move(inner));
    CreateChecker(1);

    // This reaches the system two levels down and drops checker 1; Activate starts collecting
    // anew.
    root.Deactivate();
    root.Activate();
    root.Execute();
    EXPECT_TRUE(nested.runs.empty());
    CreateChecker(2);
    root.Execute();
    EXPECT_THAT(nested.runs, ElementsAre(Positions{2}));
}

TEST(NextFrameCleanupSystemTest, DestroysAnEntityOneFrameAfterItWasMarked) {
    GameplayContext gameplay;
    ecs::NextFrameCleanupSystem system(gameplay, GameplayMatcher::ReadyToDestroy());
    GameplayEntity& marked = gameplay.CreateEntity();
    marked.isReadyToDestroy(true);

    // The first Cleanup just takes note of the entity; the second destroys what was noted, even
    // though the mark is gone by then.
    system.Cleanup();
    EXPECT_TRUE(marked.isAlive());
    marked.isReadyToDestroy(false);
    system.Cleanup();
    EXPECT_FALSE(marked.isAlive());
}

TEST(NextFrameCleanupSystemTest, SparesANewEntityInAnOldObject) {
    GameplayContext gameplay;
    ecs::NextFrameCleanupSystem system(gameplay, GameplayMatcher::ReadyToDestroy());
    GameplayEntity& marked = gameplay.CreateEntity();
    marked.isReadyToDestroy(true);
    system.Cleanup();
    marked.Destroy();
    GameplayEntity& next = gameplay.CreateEntity();
    // The case depends on the object being reused: the cleanup has noted the old entity and must
    // not strike the new one at the same address.
    ASSERT_EQ(&next, &marked);

    system.Cleanup();

    EXPECT_TRUE(next.isAlive());
}

}  // namespace game
