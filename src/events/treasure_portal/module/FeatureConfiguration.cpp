/*
 * Holds the rules of a visit to the portal. Initialize checks the event's state and builds the
 * level, the rewards and the pickaxes; clicks then change this state at once and are confirmed by
 * the server afterwards. A confirmation can complete a level, which brings in the next one and
 * tells the listeners. A failed click isn't rolled back but ends the visit through Leave, and an
 * empty exit callback marks the visit as over for whatever comes later.
 */
#include "events/treasure_portal/module/FeatureConfiguration.h"

#include <algorithm>

#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalCollectWelcomeBonusResponse.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalLevelConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "engine/Log.h"
#include "events/treasure_portal/module/ITreasurePortalService.h"
#include "util/Format.h"

namespace game::treasureportal {

FeatureConfiguration::FeatureConfiguration(ITreasurePortalService& service, Exit exit)
    : _service(service), _exit(std::move(exit)) {}

void FeatureConfiguration::Leave(MinigameExitReason reason, const std::string& message) {
    if (!_exit) return;
    const std::string text = Format("Treasure Portal Exited Because: {0}", reason);
    engine::Log(reason == MinigameExitReason::InternalError ? engine::LogType::Error : engine::LogType::Log,
                message.empty() ? text : text + "\nmessage: " + message);
    // The callback is taken out before it is called, so a Leave made from within it finds nothing
    // and returns.
    std::exchange(_exit, nullptr)(reason);
}

void FeatureConfiguration::Initialize(std::function<void()> ready) {
    _service.Initialize([self = engine::Ref(*this), ready = std::move(ready)](const auto& response) {
        if (self) self->OnInitialized(response.get(), ready);
    });
}

void FeatureConfiguration::OnInitialized(const TreasurePortalResponse* response, const std::function<void()>& ready) {
    if (!response || !response->Configuration) return Leave(MinigameExitReason::NullConfig);
    const TreasurePortalConfigurationResponse& configuration = *response->Configuration;
    if (!configuration.LevelConfiguration)
        return Leave(MinigameExitReason::BadResponse, "Level configuration cannot be null.");
    if (const std::string problem = Validate(configuration); !problem.empty())
        return Leave(MinigameExitReason::InternalError,
                     "Treasure Protal Excpetion: Problem with configuration response: " + problem);
    if (configuration.Duration < 1) return Leave(MinigameExitReason::DurationOver);
    Begin(configuration);
    ready();
}

void FeatureConfiguration::Begin(const TreasurePortalConfigurationResponse& configuration) {
    EndTime = UtcNow() + TimeSpan::FromSeconds(static_cast<double>(configuration.Duration));
    CriticalDuration = static_cast<int>(configuration.CriticalDuration);
    TotalLevels = configuration.TotalLevelsAmount;
    Chests = GetChestsViews(configuration.Theme, TotalLevels);
    for (const RewardData& level : configuration.Rewards) {
        std::vector<Reward>& rewards = Rewards.emplace_back();
        for (const RewardItem& item : level.Rewards)
            rewards.push_back({item.Type, item.Amount, GetRewardView(item.Type)});
    }
    _resources = configuration.CollectedItems;
    Enter(*configuration.LevelConfiguration);
    // Where something is open already, the player knows how to dig.
    Tutorial = configuration.ShowTutorial && std::ranges::none_of(_level->Tiles, &Tile::IsOpened);
    // Set before the request: a service that answers null at once makes OnWelcomed clear the flag,
    // and a later assignment would raise it again.
    ShowWelcomeScreen = configuration.ShowWelcome;
    if (ShowWelcomeScreen)
        _service.CollectWelcomeBonus([self = engine::Ref(*this), before = _resources](const auto& response) {
            if (self) self->OnWelcomed(response.get(), before);
        });
}

void FeatureConfiguration::Enter(const TreasurePortalLevelConfigurationResponse& level) {
    // The server counts levels from 1: its level 3 has index 2 here and in Rewards.
    CurrentLevelIndex = level.Level - 1;
    _level.emplace(level);
}

void FeatureConfiguration::ChangeResources(int by) {
    _resources += by;
    PlayerResourcesChanged.Next({by, _resources});
}

void FeatureConfiguration::ClickOnTile(const Point& coordinates) {
    if (!_exit || !_level || _level->IsWon() || _resources == 0) return;
    Tile& tile = _level->Tiles[_level->CoordinateToIndex(coordinates)];
    if (tile.State != TileType::Interactable) return;

    // Counted before the pickaxe is taken, because a listener of that change looks at the open
    // clicks to lock the grid.
    ++AggregatedClickCalls;
    ChangeResources(-1);
    // A tile with 2 hits stays interactable after the first click and opens on the second.
    // Placements are tested only when a tile opens, and IsFound keeps each from being reported
    // twice.
    if (--tile.Hits == 0) {
        tile.State = TileType::Opened;
        for (Placement& placement : _level->Placements) {
            if (placement.IsFound || !_level->IsUncovered(placement)) continue;
            placement.IsFound = true;
            PlacementFound.Next(placement.Index);
        }
    }
    _service.ClickTile(coordinates, [self = engine::Ref(*this)](const auto& response) {
        if (self) self->OnClicked(response.get());
    });
}

void FeatureConfiguration::OnClicked(const TreasurePortalClickResponse* response) {
    if (!_exit) return;
    if (!response || !response->Success)
        return Leave(MinigameExitReason::InternalError, "Server sent an error from response.");
    // Lowered before listeners are called, so that they see whether another click is still open.
    --AggregatedClickCalls;
    if (response->GameCompleted || response->LevelConfiguration) Win(*response);
    // Win, or a listener called by it, may have ended the visit.
    if (_exit) ClickCallback.Next({});
}

void FeatureConfiguration::Win(const TreasurePortalClickResponse& response) {
    // Kept because Enter moves CurrentLevelIndex on, while the reward and the message belong to
    // the level just won.
    const int won = CurrentLevelIndex;
    Tutorial = false;  // who has won knows how to dig
    if (response.GameCompleted)
        _level.reset();
    else if (const std::string problem = Validate(*response.LevelConfiguration, TotalLevels); problem.empty())
        Enter(*response.LevelConfiguration);
    else
        return Leave(MinigameExitReason::BadResponse, problem);

    const auto pickaxes = std::ranges::find(Rewards[won], RewardType::Pickaxes, &Reward::Type);
    if (pickaxes != Rewards[won].end()) ChangeResources(static_cast<int>(pickaxes->Amount));
    // Comes last: the next level is in place and the pickaxes are added when listeners hear of the
    // win.
    WinConditionsMet.Next(won);
}

/// Clicks may have been made meanwhile: they come off what the server has counted.
void FeatureConfiguration::OnWelcomed(const TreasurePortalCollectWelcomeBonusResponse* response, int resourcesBefore) {
    if (!_exit) return;
    // With 10 before and 15 reported the gift is 5; after two clicks meanwhile, 8 become 13. A
    // failure gives -1, while a gift of 0 is valid.
    const int gift = response && response->Success ? response->CollectedItems - resourcesBefore : -1;
    if (gift < 0) {
        ShowWelcomeScreen = false;
        return engine::LogWarning(response && response->Success
                                      ? "Response from collect welcome bonus was unsecssesful."
                                      : "Response from collect welcome bonus was unsuccessful.");
    }
    if (!ShowWelcomeScreen) return ChangeResources(gift);
    // Added without PlayerResourcesChanged, because the waiting screen shows the gift itself from
    // ResourceRewards.
    _resources += gift;
    ResourceRewards = gift;
}

}  // namespace game::treasureportal
