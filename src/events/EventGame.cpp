/*
 * Runs the life of a timed event, whose own parts come from an EventGame. One feature switches it
 * on and off by level and timer, one tells the player that it is over, and one asks for the next.
 * The timer joins them: while it runs the event can be available, and its end sets off both the
 * message and the next request.
 */
#include "events/EventGame.h"

#include "app/Timers.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/ExtraModules.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "popups/AfterPopups.h"
#include "popups/PopupRequests.h"

namespace game {

void StartEventTimer(Contexts& contexts, TimerName type, std::int64_t secondsLeft) {
    // The old timer goes first, so a new time replaces it, and 0 or less just leaves it stopped.
    CancelTimer(contexts.timers(), type);
    if (secondsLeft <= 0) return;
    StartTimer(contexts.timers(), type, TimeSpan::FromSeconds(static_cast<double>(secondsLeft)),
               TimeSpan::FromSeconds(1));
}

static bool HasLevel(Contexts& contexts, const EventGame& game) {
    // An event without a level stays closed. The profile's existence is tested before its level is
    // read.
    const std::optional<int> level = game.LevelToUnlock(contexts);
    return level && IsPlayerProfileExist(contexts.playerData()) &&
           PlayerProfile(contexts.playerData()).level().Value >= *level;
}

static void EventAvailabilityFeature(ecs::Feature& availability, Contexts& contexts, const EventGame& game) {
    // Kept by the feature because the handlers outlive this call. They hold contexts and game by
    // reference, so both must live as long.
    auto& isAvailable = availability.Keep<bool>();

    const auto update = [&] {
        const bool wasAvailable = isAvailable;
        isAvailable = HasLevel(contexts, game) && IsTimerRunning(contexts.timers(), game.Timer);
        // Level and timer changes come often; MakeAvailable is called only when the answer flips.
        if (isAvailable == wasAvailable) return;
        game.MakeAvailable(contexts, isAvailable);
        if (isAvailable) game.MarkBoards(contexts);
    };
    OnConfig(availability, game.Name + "InitiateConfigSystem", contexts,
             [&](const ConfigSignature&) { game.Update(contexts, [] {}); });
    OnModuleRefresh(availability, game.Name + "DataPreparationSystem", contexts.gameFlow(), game.Module,
                    [&] { game.Update(contexts, [] {}); });
    availability.On(game.Name + "EnableSystem", contexts.playerData(), {PlayerDataMatcher::Level()}, update);
    availability.On(game.Name + "EnableSystem", contexts.timers(), {AddedOrRemoved(TimersMatcher::TimerState())},
                    update);
    // New level infos need their marks again, though the availability itself hasn't changed.
    availability.On(game.Name + "UpdateLocationsSystem", contexts.gameInfo(),
                    {Removed(GameInfoMatcher::UpdateLevelInfos())}, [&] {
                        if (isAvailable) game.MarkBoards(contexts);
                    });
}

/// Tells that the event is over: to a busy player later, and to one who hasn't seen the event not at all.
static void EventIsUpFeature(ecs::Feature& end, Contexts& contexts, const EventGame& game) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    auto& isPending = end.Keep<bool>();

    // Decided at the moment the timer ends; elsewhere than in these three states nothing is left
    // to tell.
    OnTimer(end, game.Name + "IsUpSystem", contexts, game.Timer, [&] {
        isPending = HasLevel(contexts, game) && (IsIn(gameFlow, GameState::Lobby) ||
                                                 IsIn(gameFlow, GameState::Gameplay) || IsIn(gameFlow, game.State));
    });
    // std::exchange stands last, so the flag is cleared only by a finished step that is still to
    // do. Then the lobby's popup below won't tell it a second time.
    end.On(game.Name + "IsUpInBackToLobbyFlowSystem", contexts.featured(), {FeaturedMatcher::QueueItem()},
           [&](const FeaturedEntity& item) {
               if (item.queueItem().StepAlias == FeaturedQueueStepAlias::Finished &&
                   item.operationStatus().Value == OperationState::Todo && std::exchange(isPending, false))
                   Enqueue(contexts.featured(), game.IsUpStep);
           });
    InQuietLobby(
        end, game.Name + "IsUpInLobbySystem", contexts, [&] { return isPending; },
        [&] {
            isPending = false;
            OpenPopup(contexts.popup(), game.IsUpPopup);
        });
}

/// Who is still in the old one may finish it first. Without an answer the lobby would have none until after a match.
static void AskForNext(Contexts& contexts, const EventGame& game, engine::Subscription& pause) {
    // Tested again on each try, so the retries stop once a timer runs or the player enters the
    // event.
    if (IsIn(contexts.gameFlow(), game.State) || IsTimerRunning(contexts.timers(), game.Timer)) return;
    game.Update(contexts, [&] {
        pause = engine::Stage::current().After(SecondsToNextTry, [&] { AskForNext(contexts, game, pause); });
    });
}

/// The server has the next event as soon as one is over.
static void NextEventFeature(ecs::Feature& next, Contexts& contexts, const EventGame& game) {
    constexpr double secondsBetweenEvents = 5;
    auto& pause = next.Keep<engine::Subscription>();

    const auto ask = [&] { AskForNext(contexts, game, pause); };
    // ask is a local of this function and has to be copied, as the handler runs after it has
    // returned.
    OnTimer(next, game.Name + "NextSystem", contexts, game.Timer,
            [&, ask] { pause = engine::Stage::current().After(secondsBetweenEvents, ask); });
    // Also serves who was inside the event when its timer ended: AskForNext gave up then, without
    // planning another try.
    OnGameState(next, game.Name + "NextInLobbySystem", contexts, GameState::Lobby, ask);
}

void EventGameFeature(ecs::Feature& features, Contexts& contexts, const EventGame& game) {
    features.Add(EventAvailabilityFeature, contexts, game);
    features.Add(EventIsUpFeature, contexts, game);
    features.Add(NextEventFeature, contexts, game);
}

}  // namespace game
