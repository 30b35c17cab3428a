#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/rx/Observable.h"
#include "events/MinigameExitReason.h"
#include "events/treasure_portal/module/Models.h"

namespace game::treasureportal {

class ITreasurePortalService;
struct TreasurePortalClickResponse;

/// The portal while the player is in it: what is dug and found, and what the server has confirmed of it. Screens show
/// it and hear of changes; only here they are made.
class FeatureConfiguration {
public:
    /// It is over for this visit, for such a reason. Told once; later answers and taps do nothing.
    using Exit = std::function<void(MinigameExitReason reason)>;

    FeatureConfiguration(ITreasurePortalService& service, Exit exit);
    FeatureConfiguration(const FeatureConfiguration&) = delete;

    /// Asks how the event stands, and says when it can be played. What can't be played is left.
    void Initialize(std::function<void()> ready);
    /// One pickaxe, one hit. Nothing without pickaxes.
    void ClickOnTile(const Point& coordinates);
    void Leave(MinigameExitReason reason);

    /// Null once the portal is completed.
    const Level* CurrentLevel() const { return _level ? &*_level : nullptr; }
    /// From 0.
    int CurrentLevelIndex = 0, TotalLevels = 0;
    /// Of each level.
    std::vector<std::vector<Reward>> Rewards;
    int PlayerResourcesLeft() const { return _resources; }
    bool IsFeatureCompleted() const { return !_level; }

    /// Seconds left of the event, now, and from how many on it is urgent.
    int Duration() const;
    int CriticalDuration = 0;

    /// The first dig is still to be explained; the screen clears it.
    bool Tutorial = false;
    /// What the welcome gift has brought; none while the server hasn't said, or when there is none.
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
    void OnClicked(const TreasurePortalClickResponse* response);

    ITreasurePortalService& _service;
    Exit _exit;
    std::optional<Level> _level;
    int _resources = 0;
};

}  // namespace game::treasureportal
