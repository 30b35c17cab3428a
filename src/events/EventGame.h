#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/TimerName.h"
#include "backend/LocationType.h"
#include "contexts/GameInfo.h"
#include "events/EventRequest.h"
#include "gameflow/ExtraModule.h"
#include "gameflow/FeaturedQueueStepAlias.h"
#include "gameflow/GameState.h"
#include "gameinfo/LevelInfos.h"
#include "util/Logger.h"
#include "util/WideEnums.h"

namespace ecs {
class Feature;
}

namespace game {

/// An event with a scene of its own, as lobby and match know it. EventGameFeature does what is the same for each:
///
///     static const EventGame portal{.Name = "TreasurePortal", …};
///
///     void TreasurePortalFeature(ecs::Feature& features, Contexts& contexts) {
///         features.Add(EventGameFeature, contexts, portal);
struct EventGame {
    /// Begins the names of its rules.
    std::string Name;
    ExtraModule Module;
    /// While the player is in it.
    GameState State;
    /// Runs as long as the event does.
    TimerName Timer;
    PopupAlias IsUpPopup;
    FeaturedQueueStepAlias IsUpStep;

    /// Asks the server how the event stands. Whoever waits for that, see ExtraModules.h, is told when it is over.
    void (*Update)(Contexts& contexts, const std::function<void()>& ifUnanswered);
    /// The level that opens it. None without an event.
    std::optional<int> (*LevelToUnlock)(Contexts& contexts);
    /// Whether it is open to the player.
    void (*MakeAvailable)(Contexts& contexts, bool isAvailable);
    /// Asks for the boards that have something for it.
    void (*MarkBoards)(Contexts& contexts);
};

void EventGameFeature(ecs::Feature& feature, Contexts& contexts, const EventGame& game);

/// The timer of an event starts again with what is left. Without time left there is none.
void StartEventTimer(Contexts& contexts, TimerName type, std::int64_t secondsLeft);

/// Puts what a match brings on the boards that the server names.
template <class TInfo, class TRequest>
void MarkBoardsWith(Contexts& contexts, const EventRequestFaults& faults, const char* unknownBoard) {
    AskForEvent(contexts, TRequest(), faults, [&contexts, unknownBoard](const auto& answer) {
        if (!answer) return;
        for (const auto& location : answer->Locations) {
            const bool isOfChallenge = location.LocationType == LocationType::Challenge;
            const std::string& index = isOfChallenge ? location.AlternateLocationId : location.LocationId;
            if (GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index))
                board->Put(TInfo{location.Multiplier, location.ItemsPerMatch});
            else
                Log().Error(unknownBoard, location.LocationId);
        }
    });
}

}  // namespace game
