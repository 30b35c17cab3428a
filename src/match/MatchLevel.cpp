#include "match/MatchLevel.h"

#include <algorithm>

#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "match/Turns.h"

namespace game {

GameplayEntity* LevelEntity(GameplayContext& gameplay) {
    const auto levels = gameplay.GetGroup(GameplayMatcher::LevelInfo()).entities();
    return levels.size() > 0 ? &levels[0] : nullptr;
}

const LevelInfoComponent* LevelInfo(GameplayContext& gameplay) {
    const GameplayEntity* level = LevelEntity(gameplay);
    return level ? &level->levelInfo() : nullptr;
}

bool IsAgainstTheClockLocation(GameplayContext& gameplay) {
    const LevelInfoComponent* level = LevelInfo(gameplay);
    return level && level->AgainstTheClock;
}

bool IsAchievementsLocation(GameplayContext& gameplay) {
    const LevelInfoComponent* level = LevelInfo(gameplay);
    return level && level->IsAchievements;
}

bool IsBreakTheBoardLocation(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    const LevelInfoComponent* level = LevelInfo(contexts.gameplay());
    return level && promotion.hasBoardId() && promotion.boardId().Value == GetRealLevelIndex(*level);
}

bool CanDouble(GameplayContext& gameplay) { return gameplay.hasCanDouble() && gameplay.canDouble().IsAllow; }

std::int64_t CurrentBet(GameplayContext& gameplay) {
    const LevelInfoComponent* level = LevelInfo(gameplay);
    return level && gameplay.hasDoubleInfo() ? std::max(gameplay.doubleInfo().CurrBet, level->Bet) : 0;
}

std::int64_t CalculateMaxBet(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* level = LevelInfo(gameplay);
    if (!level || !gameplay.hasDoubleInfo() || !IsPlayerProfileExist(contexts.playerData()) ||
        !IsOpponentProfileExist(contexts.opponentData()))
        return 0;
    const std::int64_t smallerWallet = std::min(Coins(contexts.playerData()), Coins(contexts.opponentData()));
    return std::min(CurrentBet(gameplay) + smallerWallet, level->MaxBet);
}

std::int64_t PotentialLostValue(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* level = LevelInfo(gameplay);
    const bool isTripled =
        level && gameplay.hasDoubleInfo() && (!level->IsJacobyRule || gameplay.doubleInfo().Step >= 1);
    return std::min(CalculateMaxBet(contexts), CurrentBet(gameplay) * (isTripled ? 3 : 1));
}

int GetDoublesAmount(std::int64_t minBet, std::int64_t maxBet) {
    if (maxBet <= minBet) return 0;
    int factor = 2;
    while (factor < 64 && minBet * factor < maxBet) factor *= 2;
    return factor;
}

bool IsIn(GameplayContext& gameplay, EndMatchState state) {
    return gameplay.hasEndMatchFlow() && gameplay.endMatchFlow().State == state;
}

bool PassedState(GameplayContext& gameplay, EndMatchState state) {
    return gameplay.hasEndMatchFlow() && gameplay.endMatchFlow().State > state;
}

bool IsAllowedToPlayNextRound(GameplayContext& gameplay) {
    const GameplayEntity* level = LevelEntity(gameplay);
    return level && !level->isLevelExpired();
}

bool HasPlayerLeft(Contexts& contexts) {
    return IsNotIn(contexts.gameFlow(), GameState::Gameplay) || contexts.gameFlow().hasRestartMatching() ||
           contexts.popup().hasEndMatchBackToLobbyProcess();
}

bool HasOpponentLeftOutsideMatch(GameplayContext& gameplay) {
    return gameplay.isOpponentLeft() && gameplay.hasMatching() &&
           (!gameplay.hasMatch() || (!MatchIs(gameplay, MatchStatus::Started) && !gameplay.hasMatchResult()));
}

bool HasBreakTheBoardEnded(Contexts& contexts) {
    const GameplayEntity* level = LevelEntity(contexts.gameplay());
    if (!level || !level->isBreakTheBoardLevelOnMatchStart()) return false;
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    return !promotion.hasBoardId() || (promotion.hasCurrentBenchmark() &&
                                       promotion.currentBenchmark().Status == BreakTheBoardStatus::BreakTheBoard);
}

bool ShowPlayAgainButtonInEndGamePopup(Contexts& contexts) {
    const GameplayEntity* level = LevelEntity(contexts.gameplay());
    return level && !level->levelInfo().IsChallenge && !level->isLevelExpired() && !HasBreakTheBoardEnded(contexts) &&
           !contexts.playWithFriends().isPlayWithFriend();
}

}  // namespace game
