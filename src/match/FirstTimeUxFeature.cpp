#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/GameplayConfig.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"

namespace game {

/// Returns the time that it was before.
static TimeSpan SetTimeForMove(GameplayEntity& board, TimeSpan time) {
    LevelInfoComponent info = board.levelInfo();
    const TimeSpan before = std::exchange(info.TimeForMove, time);
    board.Put(info);
    return before;
}

/// In their first match players have as much time for a move as the configuration says.
void FirstTimeUxFeature(ecs::Feature& firstMatch, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Of the board itself.
    auto& timeForMove = firstMatch.Keep<TimeSpan>();

    firstMatch.On(
        "MockMatchTimeForNewPlayerSystem", gameplay, {GameplayMatcher::LevelInfo()}, [&](GameplayEntity& board) {
            const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
            const ConfigSignature* config = FindConfig(contexts.gameInfo());
            if (gameFlow.isLevelTimeMovesMocked() || !player || !player->playerInfo().IsNew || !config ||
                !config->Gameplay || config->Gameplay->FirstMatchTimeToMove <= 0)
                return;
            gameFlow.isLevelTimeMovesMocked(true);
            timeForMove = SetTimeForMove(board, TimeSpan::FromSeconds(config->Gameplay->FirstMatchTimeToMove));
        });
    firstMatch.On("UnmockMatchTimeForNewPlayerSystem", gameplay, {GameplayMatcher::ReadyToShowMatchResult()}, [&] {
        GameplayEntity* board = LevelEntity(gameplay);
        if (!gameFlow.isLevelTimeMovesMocked() || !board) return;
        SetTimeForMove(*board, timeForMove);
        gameFlow.isLevelTimeMovesMocked(false);
    });
    // Whoever is home before the end still has the first match to come.
    firstMatch.On("ForgetMockedTimeSystem", gameplay, {Removed(GameplayMatcher::LevelInfo())}, [&] {
        if (!LevelEntity(gameplay)) gameFlow.isLevelTimeMovesMocked(false);
    });
}

}  // namespace game
