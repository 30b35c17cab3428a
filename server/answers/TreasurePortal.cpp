/*
 * Lets players dig for treasures on a grid, with a new portal each week. PortalOf gives the stored
 * portal and resets it when the week has changed; MakeGround lays out a level and Bury places its
 * treasures. A click costs a pickaxe and wears down a tile, and once all treasure tiles are open
 * it pays the level's reward and makes the next ground. A level number of 0 stands for a portal
 * that is finished, and both Show and the click handler test for it.
 */
#include <algorithm>

#include "backend/records/TreasurePortalLocations.h"
#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalCollectWelcomeBonusResponse.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "backend/requests/GetTreasurePortalConfigRequest.h"
#include "backend/requests/TreasurePortalClickBackedRequest.h"
#include "backend/requests/TreasurePortalCollectWelcomeBonusRequest.h"
#include "backend/requests/TreasurePortalGetLocationsRequest.h"
#include "practice/Portal.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/EventItems.h"
#include "server/answers/Wallet.h"

namespace game::practice {

using namespace treasureportal;
using Ground = TreasurePortalLevelConfigurationResponse;

namespace {

// One level of the portal: its ground and what finishing it brings.
struct Dig {
    // No level may be narrower or lower than the one before, since the place opened last there is
    // locked at the same coordinates here.
    GridSize size;
    /// How many places each covers, lying.
    std::vector<GridSize> treasures;
    std::int64_t coins;
    // Added to what the player has left when the level is finished; with 0, Show leaves them out
    // of the reward.
    int pickaxes;
    /// Tiles with a stone in them, which take a second hit.
    int stones;
    const char* theme;
};

}  // namespace

// Level 1 is at index 0. The treasures of a level must fit beside the locked tile in whatever way
// the earlier ones fall, because Bury tries until it finds room; the larger ones come first.
static const std::vector<Dig> digs{
    {{4, 4}, {{3, 1}, {2, 1}}, 500, 2, 0, "vale"},
    {{5, 4}, {{3, 1}, {2, 1}, {2, 1}}, 1'000, 3, 1, "vale"},
    {{5, 5}, {{2, 2}, {3, 1}, {2, 1}}, 2'000, 4, 2, "harvest"},
    {{6, 5}, {{2, 2}, {3, 1}, {3, 1}, {2, 1}}, 4'000, 5, 3, "harvest"},
    {{6, 6}, {{5, 1}, {2, 2}, {3, 1}, {2, 1}}, 10'000, 0, 4, "frost"},
};
// The first number is given anew each week, the second once on top when the welcome is collected:
// 6 and 4 make 10.
constexpr int pickaxesAtFirst = 6, pickaxesOfWelcome = 4;
/// Of the player.
constexpr int levelToUnlock = 3;

// Tiles lie row by row: on a ground 5 wide, X 2 and Y 3 give index 17. The index isn't checked, so
// ask IsInside first for a point from outside.
static PositionData& TileAt(Ground& ground, const Point& point) {
    return ground.GridData[point.Y * ground.GridSize.Width + point.X];
}

static bool IsInside(const Ground& ground, const Point& point) {
    return point.X >= 0 && point.Y >= 0 && point.X < ground.GridSize.Width && point.Y < ground.GridSize.Height;
}

// The test for the inside must come first, because TileAt would otherwise read past the grid.
static bool IsFree(Ground& ground, const Point& point) {
    if (!IsInside(ground, point) || TileAt(ground, point).State == PositionState::Locked) return false;
    for (const ElementData& element : ground.Elements)
        for (const Point& taken : element.Points)
            if (taken.X == point.X && taken.Y == point.Y) return false;
    return true;
}

/// Puts a treasure where there is room for it.
static void Bury(Ground& ground, Chance& chance, GridSize size) {
    ElementData element;
    element.Id = static_cast<int>(ground.Elements.size()) + 1;
    do {
        // Each try picks direction and start anew. A treasure of 3 by 1 covers three tiles along X
        // when lying and three along Y when upright.
        const bool isUpright = chance.Below(2);
        const auto [width, height] = isUpright ? GridSize{size.Height, size.Width} : size;
        const Point start{chance.Below(ground.GridSize.Width), chance.Below(ground.GridSize.Height)};
        element.Points.clear();
        // Walks the rectangle row by row: for width 2 and height 2 the offsets are 0,0, 1,0, 0,1
        // and 1,1. Points may fall outside here; IsFree rejects them below.
        for (int i = 0; i < width * height; ++i) element.Points.push_back({start.X + i % width, start.Y + i / width});
        element.Rotation = isUpright ? Rotation::Rotate0 : Rotation::Rotate90;
    } while (!std::ranges::all_of(element.Points, [&](const Point& point) { return IsFree(ground, point); }));
    ground.Elements.push_back(std::move(element));
}

/// The place that was opened last is locked, so that a click that comes again finds no other treasure.
static Ground MakeGround(int level, const Point& last) {
    // Past the last level the ground is empty and its level 0, which marks the portal as finished.
    if (level > static_cast<int>(digs.size())) return {};
    const Dig& dig = digs[level - 1];
    Ground ground;
    ground.Level = level;
    ground.Theme = dig.theme;
    ground.GridSize = dig.size;
    ground.GridData.assign(dig.size.Width * dig.size.Height, {1, PositionState::Interactable});
    // Must happen before the treasures are buried, so that IsFree keeps them off this tile. Level
    // 1 has no earlier place and ignores the argument.
    if (level > 1) TileAt(ground, last) = {0, PositionState::Locked};
    // Nobody at a table rolls other dice because somebody digs.
    Chance chance;
    for (const GridSize& treasure : dig.treasures) Bury(ground, chance, treasure);
    // The same tile may be drawn twice and the locked one is skipped, so a level can have fewer
    // stones than its number says.
    for (int i = 0; i < dig.stones; ++i)
        if (PositionData& tile = ground.GridData[chance.Below(static_cast<int>(ground.GridData.size()))]; tile.HitsLeft)
            tile.HitsLeft = 2;
    return ground;
}

/// This week's portal.
static practice::Portal& PortalOf(Player& player) {
    auto& portal = player.Get<practice::Portal>();
    // The reset happens at the first access in a new week. Pickaxes and level start over, but a
    // tutorial once seen isn't shown again.
    if (portal.Week != ThisWeek()) {
        const bool isTutorialShown = portal.IsTutorialShown;
        portal = {};
        portal.Week = ThisWeek();
        portal.Items = pickaxesAtFirst;
        portal.IsTutorialShown = isTutorialShown;
        portal.Level = MakeGround(1, {});
    }
    return portal;
}

static std::shared_ptr<TreasurePortalConfigurationResponse> Show(const practice::Portal& portal) {
    // A finished portal has no configuration to show until the next week.
    if (!portal.Level.Level) return nullptr;
    auto shown = std::make_shared<TreasurePortalConfigurationResponse>();
    shown->Id = static_cast<int>(portal.Week);
    shown->Theme = "vale";
    shown->ShowTutorial = !portal.IsTutorialShown && portal.Level.Level == 1;
    shown->ShowWelcome = !portal.IsWelcomed;
    shown->Duration = SecondsLeftThisWeek();
    shown->CriticalDuration = 3600;
    shown->CollectedItems = portal.Items;
    shown->TotalLevelsAmount = static_cast<int>(digs.size());
    for (const Dig& dig : digs) {
        // Reward ids start at 1 and so match the level numbers.
        RewardData reward{static_cast<int>(shown->Rewards.size()) + 1, {{"coins", dig.coins, RewardType::Coins}}};
        if (dig.pickaxes) reward.Rewards.push_back({"pickaxes", dig.pickaxes, RewardType::Pickaxes});
        shown->Rewards.push_back(std::move(reward));
    }
    shown->LevelConfiguration = std::make_shared<Ground>(portal.Level);
    return shown;
}

static const Answer<GetTreasurePortalConfigRequest> get([](Call& call, const GetTreasurePortalConfigRequest&) {
    return TreasurePortalResponse{levelToUnlock, Show(PortalOf(*call.player))};
});

// Asks only for the tiles under treasures; the others may stay closed.
static bool IsFound(Ground& ground) {
    for (const ElementData& element : ground.Elements)
        for (const Point& point : element.Points)
            if (TileAt(ground, point).State != PositionState::Opened) return false;
    return true;
}

static const Answer<TreasurePortalClickBackedRequest> click([](Call& call,
                                                               const TreasurePortalClickBackedRequest& request) {
    practice::Portal& portal = PortalOf(*call.player);
    const Point& place = request.OpenedPosition;
    TreasurePortalClickResponse response{true, nullptr, false};
    // Comes before the test of the place, as a finished portal has no ground to click on. It also
    // answers a repeated last click with the completed game.
    if (!portal.Level.Level) {
        response.GameCompleted = true;
        return response;
    }
    if (!IsInside(portal.Level, place)) throw Refusal(400);
    PositionData& tile = TileAt(portal.Level, place);
    // It has been opened, and the client has missed the answer: perhaps with a new level.
    if (tile.State == PositionState::Locked) response.LevelConfiguration = std::make_shared<Ground>(portal.Level);
    // Opened and locked tiles cost nothing, so a repeated click on them doesn't take a pickaxe.
    if (tile.State != PositionState::Interactable) return response;
    if (!portal.Items) throw Refusal(402);

    --portal.Items;
    portal.IsTutorialShown = true;
    // One that comes again counts as the next hit, but no tile costs more than its hits.
    if (--tile.HitsLeft > 0) return response;
    // Reached when no hits are left: a plain tile opens at once, while one with a stone goes from
    // 2 to 1 and returns above.
    tile = {0, PositionState::Opened};
    if (!IsFound(portal.Level)) return response;
    // Read the reward before the level is replaced below, since it is looked up by the current
    // level number.
    const Dig& dig = digs[portal.Level.Level - 1];
    MoveCoins(*call.player, dig.coins);
    portal.Items += dig.pickaxes;
    // The tile reference points into the old grid and must not be used from here on.
    portal.Level = MakeGround(portal.Level.Level + 1, place);
    response.GameCompleted = !portal.Level.Level;
    if (!response.GameCompleted) response.LevelConfiguration = std::make_shared<Ground>(portal.Level);
    return response;
});

static const Answer<TreasurePortalCollectWelcomeBonusRequest> welcome(
    [](Call& call, const TreasurePortalCollectWelcomeBonusRequest&) {
        practice::Portal& portal = PortalOf(*call.player);
        // A repeated request adds nothing but still answers with the current number.
        if (!portal.IsWelcomed) portal.Items += pickaxesOfWelcome;
        portal.IsWelcomed = true;
        return TreasurePortalCollectWelcomeBonusResponse{true, portal.Items};
    });

static const Answer<TreasurePortalGetLocationsRequest> locations([](Call&, const TreasurePortalGetLocationsRequest&) {
    return TreasurePortalLocations{LocationsWithItems<TreasurePortalLocationData>()};
});

// Hands out a reference to the stored number, after PortalOf has renewed a portal from an earlier
// week.
static const ItemGame pickaxes("treasureportal", "TreasurePortal", levelToUnlock,
                               [](PracticeServer&, Player& player) -> int& { return PortalOf(player).Items; });

static const Command dig("ground {\"level\":1,…}", "the level of the portal that is dug in now, as the client hears it",
                         [](PracticeServer&, Player& player, const Command::Words& words) {
                             // Replaces the whole ground as given. Its level should be 1 to 5,
                             // because the click handler looks up the reward with it, and the
                             // tiles must match the size of the grid.
                             PortalOf(player).Level = ReadJson<Ground>(Command::Join(words));
                         });

}  // namespace game::practice
