/*
 * Tests features that can be switched on and off, by hand or by a rule on the game state, and
 * features that exist only on some platforms. A counting system inside the feature shows which
 * phases get through to it: one counter for initialization, one for handled entities. The tests
 * compare both after each switch, because systems must be initialized once and must not catch up
 * on what happened while they were off.
 */
#include "app/ToggleableFeature.h"

#include <gmock/gmock.h>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "start/PlatformFeatures.h"

namespace game {

/// Counts, by its phases, what a feature lets it do.
class CountingSystem final : public ecs::ReactiveSystem<GameFlowEntity>, public ecs::InitializePhase {
public:
    struct Counts {
        int initialized = 0, handled = 0;
        friend bool operator==(const Counts&, const Counts&) = default;
    };

    CountingSystem(GameFlowContext& gameFlow, Counts& counts)
        : ReactiveSystem(gameFlow, {GameFlowMatcher::PreloaderLoading()}), _counts(counts) {}

    void Initialize() override { ++_counts.initialized; }

private:
    // Lets every collected entity through, so the count depends on the feature alone.
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities& entities) override { _counts.handled += static_cast<int>(entities.size()); }

    // Refers to the fixture's counters, which can then be read without access to the system inside
    // the feature.
    Counts& _counts;
};

struct ToggleableFeatureTest : testing::Test {
    // The feature is on while the game state is Gameplay; the flag only sets how it begins. The
    // rule asks for the component first, because gameState() may be read only if it is there.
    std::unique_ptr<ToggleableFeature> Create(bool isActiveByDefault) {
        auto feature = std::make_unique<ToggleableFeature>(
            "Match only", isActiveByDefault, gameFlow, GameFlowMatcher::GameState(), [](GameFlowEntity& entity) {
                return entity.hasGameState() && entity.gameState().State == GameState::Gameplay;
            });
        feature->Add<CountingSystem>(gameFlow, counts);
        return feature;
    }

    // Uses a new entity each time, so every frame in which the feature is on adds exactly one to
    // handled.
    void FrameWithOneEntity(ecs::Feature& feature) {
        gameFlow.CreateEntity().isPreloaderLoading(true);
        feature.Execute();
    }

    GameFlowContext gameFlow;
    CountingSystem::Counts counts;
};

TEST_F(ToggleableFeatureTest, IsInitializedWhenItsRuleFirstSwitchesItOn) {
    const auto feature = Create(false);
    feature->Initialize();
    EXPECT_FALSE(feature->isActive());
    FrameWithOneEntity(*feature);
    EXPECT_EQ(counts, (CountingSystem::Counts{0, 0}));

    gameFlow.ReplaceGameState(GameState::Gameplay);
    // This run switches the feature on and initializes the system. The entity from the frame
    // before isn't handled afterwards, so the counts become 1 and 1, not 1 and 2.
    feature->Execute();
    EXPECT_TRUE(feature->isActive());
    FrameWithOneEntity(*feature);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 1}));

    gameFlow.ReplaceGameState(GameState::Lobby);
    // The change to Lobby takes effect within this run, so its entity isn't handled, neither now
    // nor after the return to Gameplay.
    FrameWithOneEntity(*feature);
    gameFlow.ReplaceGameState(GameState::Gameplay);
    feature->Execute();
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 1})) << "what came while it was off is forgotten";
}

TEST_F(ToggleableFeatureTest, SwitchedOffBeforeTheStartIsStillInitializedOnce) {
    const auto feature = Create(true);
    feature->Deactivate();
    feature->Initialize();
    feature->Activate();
    // Checked after both calls: whichever of them initializes the system, the other must not do it
    // again.
    EXPECT_EQ(counts.initialized, 1);
}

TEST_F(ToggleableFeatureTest, StaysOffWhenTheFeatureAroundItIsSwitchedOn) {
    // Has no rule, so it changes only through Switch.
    ToggleableFeature outer("Outer", false);
    outer.Add(Create(false));
    outer.Initialize();
    // Switching the outer feature on leaves the inner one off, as the game state doesn't fulfil
    // its rule yet.
    outer.Switch(true);
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{0, 0}));

    gameFlow.ReplaceGameState(GameState::Gameplay);
    outer.Execute();
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 1}));
    // The inner feature keeps its own state meanwhile. Of the two entities that follow, only the
    // one after switching on again is handled, and there is no second initialization: 1 and 2.
    outer.Switch(false);
    FrameWithOneEntity(outer);
    outer.Switch(true);
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 2})) << "it was on before";
}

// Lives outside the test because CountStart is passed as a template argument and so can't capture
// anything.
static int started = 0;

static void CountStart(ecs::Feature& feature, Contexts&) {
    feature.AtStart("", [] { ++started; });
}

TEST(PlatformFeaturesTest, EachPlatformHasItsOwn) {
    const std::tuple<BuildPlatform, FeatureRules*, int> cases[] = {{BuildPlatform::WebGL, OnMobile<CountStart>, 0},
                                                                   {BuildPlatform::WebGL, InBrowser<CountStart>, 1},
                                                                   {BuildPlatform::Android, OnMobile<CountStart>, 1},
                                                                   {BuildPlatform::Android, InBrowser<CountStart>, 0}};
    for (const auto& [platform, rules, starts] : cases) {
        // Set before the rules are added, so the platform holds both while the feature is built
        // and while it starts.
        BuildSettings::CurrentPlatform(platform);
        Contexts contexts;
        ecs::Feature features;
        features.Add(rules, contexts);
        // The counter outlasts the cases, so each has to begin at 0.
        started = 0;
        features.Initialize();
        EXPECT_EQ(started, starts);
    }
}

}  // namespace game
