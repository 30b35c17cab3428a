#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/rx/Observable.h"
#include "engine/scene/Ref.h"
#include "events/MinigameExitReason.h"
#include "events/treasure_portal/module/Models.h"
#include "events/treasure_portal/module/Themes.h"
#include "util/DateTime.h"

namespace game::treasureportal {

class ITreasurePortalService;
struct TreasurePortalClickResponse;
struct TreasurePortalCollectWelcomeBonusResponse;
struct TreasurePortalConfigurationResponse;
struct TreasurePortalLevelConfigurationResponse;
struct TreasurePortalResponse;

/// The portal while the player is in it: what is dug and found, and what the server has confirmed of it. Screens show
/// it and hear of changes; only here they are made.
class FeatureConfiguration : public engine::Referable {
public:
    /// It is over for this visit, for such a reason. Told once; later answers and taps do nothing.
    using Exit = std::function<void(MinigameExitReason reason)>;

    FeatureConfiguration(ITreasurePortalService& service, Exit exit);

    /// Asks how the event stands, and says when it can be played. What can't be played is left.
    void Initialize(std::function<void()> ready);
    /// One pickaxe, one hit. Nothing without pickaxes, and nothing more once all treasures are found.
    void ClickOnTile(const Point& coordinates);
    /// The message is for the log.
    void Leave(MinigameExitReason reason, const std::string& message = "");

    /// Null once the portal is completed.
    const Level* CurrentLevel() const { return _level ? &*_level : nullptr; }
    /// From 0.
    int CurrentLevelIndex = 0, TotalLevels = 0;
    /// Of each level.
    std::vector<std::vector<Reward>> Rewards;
    std::vector<ChestViews> Chests;
    int PlayerResourcesLeft() const { return _resources; }
    bool IsFeatureCompleted() const { return !_level; }

    DateTime EndTime;
    /// The last seconds, which are urgent.
    int CriticalDuration = 0;

    /// The first dig is still to be explained; the screen clears it.
    bool Tutorial = false;
    /// The screen waits for the welcome gift, to hand it over itself. It clears this when it no longer waits: then a
    /// gift that still comes is told as a change like any other.
    bool ShowWelcomeScreen = false;
    /// What the welcome gift has brought, already among the pickaxes; none while the server hasn't said, or when there
    /// is none.
    std::optional<int> ResourceRewards;

    /// Clicks that the server hasn't answered yet.
    int AggregatedClickCalls = 0;

    struct ResourceChange {
        int By, Left;
    };
    engine::Subject<ResourceChange> PlayerResourcesChanged;
    /// By its place in the level, in the moment of the click.
    engine::Subject<int> PlacementFound;
    /// The level of this index is won; the next one is already the current one.
    engine::Subject<int> WinConditionsMet;
    /// A click was answered well.
    engine::Subject<engine::Unit> ClickCallback;

private:
    void OnInitialized(const TreasurePortalResponse* response, const std::function<void()>& ready);
    void Begin(const TreasurePortalConfigurationResponse& configuration);
    void Enter(const TreasurePortalLevelConfigurationResponse& level);
    void OnClicked(const TreasurePortalClickResponse* response);
    void OnWelcomed(const TreasurePortalCollectWelcomeBonusResponse* response, int resourcesBefore);
    void Win(const TreasurePortalClickResponse& response);
    void ChangeResources(int by);

    ITreasurePortalService& _service;
    Exit _exit;
    std::optional<Level> _level;
    int _resources = 0;
};

}  // namespace game::treasureportal
