/*
 * Answers the treasure portal's requests from its own Configuration and Levels, of which the first
 * level is the one being dug. Initialize hands out copies, Dig applies a click to the originals,
 * and Answer delivers the result after Delay seconds. Finished levels are removed, so once none is
 * left Initialize answers without a configuration.
 */
#include "events/MockService.h"

#include <algorithm>

#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalCollectWelcomeBonusResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "engine/Log.h"
#include "engine/scene/Stage.h"
#include "util/Format.h"

namespace game::treasureportal {

template <class TResponse>
void MockService::Answer(const Callback<TResponse>& callback, TResponse response) const {
    engine::Stage::current()
        .After(Delay,
               [callback, response = std::make_shared<const TResponse>(std::move(response))] { callback(response); })
        .Forget();
}

void MockService::Initialize(Callback<TreasurePortalResponse> callback) {
    TreasurePortalResponse response{1, nullptr};
    if (Configuration.Duration > 0 && !Levels.empty()) {
        response.Configuration = std::make_shared<TreasurePortalConfigurationResponse>(Configuration);
        response.Configuration->LevelConfiguration =
            std::make_shared<TreasurePortalLevelConfigurationResponse>(Levels.front());
    }
    // Cleared after the copy was made, so this answer still carries the flags and the next visit's
    // doesn't.
    Configuration.ShowTutorial = Configuration.ShowWelcome = false;
    Answer(callback, response);
}

void MockService::CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) {
    Configuration.CollectedItems += ResourceRewards;
    Answer(callback, {true, Configuration.CollectedItems});
}

void MockService::ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) {
    Answer(callback, Dig(openedPosition));
}

TreasurePortalClickResponse MockService::Dig(const Point& place) {
    // Logs the reason and returns a default response; pickaxes and tiles are untouched.
    const auto refuse = [](const std::string& reason) {
        engine::LogError("Bad request body: " + reason);
        return TreasurePortalClickResponse{};
    };
    if (Levels.empty()) return refuse("there is no level left.");
    auto& level = Levels.front();
    const auto [width, height] = level.GridSize;
    const std::string bounds = Format("must be within the bounds of the grid (({0}, {1})).", width, height);
    if (place.X < 0 || place.X >= width) return refuse(Format("lateral position of tile ({0}) ", place.X) + bounds);
    if (place.Y < 0 || place.Y >= height) return refuse(Format("vertical position of tile ({0}) ", place.Y) + bounds);
    // Tiles lie row by row: in a grid 3 wide, x 1 and y 2 is tile 7.
    PositionData& tile = level.GridData[place.Y * width + place.X];
    if (tile.State != PositionState::Interactable || Configuration.CollectedItems == 0)
        return refuse("nobody can dig there now.");

    --Configuration.CollectedItems;
    if (--tile.HitsLeft == 0) tile.State = PositionState::Opened;
    // Tiles that cover nothing don't matter here: with the points of the elements all open the
    // level is done, even if others are still closed.
    for (const ElementData& element : level.Elements)
        for (const Point& covered : element.Points)
            if (level.GridData[covered.Y * width + covered.X].State != PositionState::Opened) return {true};

    // Levels count from 1 and rewards from 0. This has to come before the erase, after which level
    // no longer means the finished one.
    for (const RewardItem& reward : Configuration.Rewards[level.Level - 1].Rewards)
        if (reward.Type == RewardType::Pickaxes) Configuration.CollectedItems += static_cast<int>(reward.Amount);
    Levels.erase(Levels.begin());
    if (Levels.empty()) return {true, nullptr, true};
    return {true, std::make_shared<TreasurePortalLevelConfigurationResponse>(Levels.front()), false};
}

}  // namespace game::treasureportal
