#include "app/ToggleableFeature.h"

#include <gmock/gmock.h>

#include "app/PlatformFeatures.h"
#include "contexts/GameFlow.h"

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
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities& entities) override { _counts.handled += static_cast<int>(entities.size()); }

    Counts& _counts;
};

struct ToggleableFeatureTest : testing::Test {
    std::unique_ptr<ToggleableFeature> Create(bool isActiveByDefault) {
        auto feature = std::make_unique<ToggleableFeature>(
            "Match only", isActiveByDefault, gameFlow, GameFlowMatcher::GameState(), [](GameFlowEntity& entity) {
                return entity.hasGameState() && entity.gameState().State == GameState::Gameplay;
            });
        feature->Add<CountingSystem>(gameFlow, counts);
        return feature;
    }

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
    feature->Execute();
    EXPECT_TRUE(feature->isActive());
    FrameWithOneEntity(*feature);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 1}));

    gameFlow.ReplaceGameState(GameState::Lobby);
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
    EXPECT_EQ(counts.initialized, 1);
}

TEST_F(ToggleableFeatureTest, StaysOffWhenTheFeatureAroundItIsSwitchedOn) {
    ToggleableFeature outer("Outer", false);
    outer.Add(Create(false));
    outer.Initialize();
    outer.Switch(true);
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{0, 0}));

    gameFlow.ReplaceGameState(GameState::Gameplay);
    outer.Execute();
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 1}));
    outer.Switch(false);
    FrameWithOneEntity(outer);
    outer.Switch(true);
    FrameWithOneEntity(outer);
    EXPECT_EQ(counts, (CountingSystem::Counts{1, 2})) << "it was on before";
}

TEST(PlatformFeaturesTest, RemovesWhatThePlatformDoesNotHave) {
    class MobileFeature final : public ecs::Feature, public IMobileFeature {};
    class BrowserFeature final : public ecs::Feature, public IWebGlFeature {};
    for (const bool isMobile : {true, false}) {
        ecs::Feature root;
        auto inner = std::make_unique<ecs::Feature>();
        inner->Add<MobileFeature>();
        inner->Add<BrowserFeature>();
        root.Add(std::move(inner));

        DisableNotSupportedByPlatformSystems(root, isMobile);

        EXPECT_EQ(root.HasSystem<MobileFeature>(), isMobile);
        EXPECT_EQ(root.HasSystem<BrowserFeature>(), !isMobile);
    }
}

}  // namespace game
