/*
 * Runs the move clocks. Start sets up a side's GameTimer when a turn begins, and Update rewrites
 * it from the server's clock whenever the game time changes. Each rewrite in turn triggers the two
 * sound systems, which tick only for the player's own running time. A timer has to be started
 * before Update will touch it.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Sound.h"
#include "gameflow/GameStates.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

// Null means that the side has no timer yet. Start then creates one and reuses it on later turns,
// which keeps it to one per side.
static GameplayEntity* FindTimer(GameplayContext& gameplay, GameplayPlayerType player) {
    for (GameplayEntity& timer : gameplay.GetGroup(GameplayMatcher::GameTimer()).entities())
        if (timer.gameTimer().PlayerType == player) return &timer;
    return nullptr;
}

/// Milliseconds that the turn has left.
static std::int64_t TimeLeft(Contexts& contexts) {
    return GetTimerTime(contexts.gameplay(), contexts.gameFlow().gameServerTime().CurrentTime);
}

static void Start(Contexts& contexts, const TurnStartComponent& turn) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasMoveOrder()) return Log().Warning("Turn has been started but move order is missing!");
    const LevelInfoComponent* board = LevelInfo(gameplay);
    if (!board) return Log().Warning("GameTimerStartSystem: cannot find location");
    // A turn that is already over by the server's clock starts no timer. Exactly 0 still passes.
    if (TimeLeft(contexts) < 0) return Log().Warning("Time left is 0");
    const GameplayPlayerType player = gameplay.moveOrder().Player;
    // Against the clock, the time comes with the turn. On other boards it is the level's time for
    // a move, which FirstTimeUxFeature may have replaced for a first match.
    const std::int64_t time = board->AgainstTheClock ? turn.MillisecondsRemaining : board->TimeForMove.milliseconds;
    GameplayEntity* timer = FindTimer(gameplay, player);
    (timer ? *timer : gameplay.CreateEntity()).ReplaceGameTimer(player, 0, time, true);
}

static void Update(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const auto [player, number] = gameplay.moveOrder();
    const std::int64_t left = TimeLeft(contexts);
    // Only the turn start with the current move number counts, as another would give a wrong
    // total. With 30,000 remaining at its start and 12,000 left now, 18,000 are spent. Below zero,
    // Started turns false and updates stop until Start sets it again.
    for (const GameplayEntity& turn : gameplay.GetGroup(GameplayMatcher::TurnStart()).entities())
        if (turn.turnStart().MoveOrder == number)
            FindTimer(gameplay, player)
                ->ReplaceGameTimer(player, turn.turnStart().MillisecondsRemaining - left, left, left >= 0);
}

/// An offer to double isn't the player's move.
static bool IsPlayersTimeRunning(GameplayContext& gameplay, const GameTimerComponent& timer) {
    // Without DoubleInfo the time counts as not running, so there is no ticking either.
    return timer.Started && timer.PlayerType == GameplayPlayerType::Player && gameplay.hasDoubleInfo() &&
           gameplay.doubleInfo().Status != DoubleStatus::Recieved;
}

static void PlayTick(SoundContext& sounds, bool& isTac) {
    sounds.CreateEntity().AddPlaySound(isTac ? GameSoundKey::TimerTac : GameSoundKey::TimerTic);
    isTac = !isTac;
}

/// Shows how much time the side that moves has left by the server's clock, and ticks when it gets short.
void GameTimerFeature(ecs::Feature& gameTimer, Contexts& contexts) {
    static constexpr int CriticalTimerTimeThreshold = 11'000;
    static constexpr int CriticalTimerTimeLeftThreshold = 31'000, CriticalTimerTimeSpentThreshold = 29'000;
    GameplayContext& gameplay = contexts.gameplay();

    gameTimer.On("GameTimerStartSystem", gameplay, {GameplayMatcher::TurnStart()},
                 [&](const GameplayEntity& turn) { Start(contexts, turn.turnStart()); });
    gameTimer.On("GameTimerUpdateSystem", contexts.gameFlow(), {GameFlowMatcher::GameTime()}, [&] {
        const GameplayEntity* timer = FindTimer(gameplay, GetMoveOrderPlayerType(gameplay));
        if (IsIn(contexts.gameFlow(), GameState::Gameplay) && MatchIs(gameplay, MatchStatus::Started) && timer &&
            timer->gameTimer().Started && HasTurnStart(gameplay))
            Update(contexts);
    });
    // The handlers run after this function has returned, so the feature keeps the flag for them.
    // Both sound systems share it, and tic and tac go on alternating.
    auto& isTac = gameTimer.Keep<bool>();
    gameTimer.On("PlayEmergencyTimerSoundSystem", gameplay, {GameplayMatcher::GameTimer()},
                 [&](const GameplayEntity& entity) {
                     const GameTimerComponent& timer = entity.gameTimer();
                     // This system and the next split the work by kind of location, so one timer
                     // change gives at most one sound. Here 10,999 ticks and 11,000 doesn't.
                     if (LevelInfo(gameplay) && !IsAgainstTheClockLocation(gameplay) &&
                         IsPlayersTimeRunning(gameplay, timer) && timer.TimeLeft < CriticalTimerTimeThreshold)
                         PlayTick(contexts.sound(), isTac);
                 });
    gameTimer.On(
        "AgainstTheClockPlayEmergencyTimerSoundSystem", gameplay, {GameplayMatcher::GameTimer()},
        [&](const GameplayEntity& entity) {
            const GameTimerComponent& timer = entity.gameTimer();
            // Either limit is enough: with 60,000 left in all, a turn that has already taken
            // 29,500 still ticks.
            if (IsAgainstTheClockLocation(gameplay) && IsPlayersTimeRunning(gameplay, timer) &&
                (timer.TimeLeft < CriticalTimerTimeLeftThreshold || timer.TimeSpent > CriticalTimerTimeSpentThreshold))
                PlayTick(contexts.sound(), isTac);
        });
}

}  // namespace game
