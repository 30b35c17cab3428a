#include "gameinfo/LevelInfos.h"

#include "backend/records/CustomSetting.h"
#include "backend/records/Level.h"
#include "contexts/Achievements.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/Logger.h"

namespace game {

static auto Levels(GameInfoContext& gameInfo) { return gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities(); }

static void RemoveOldLevels(GameInfoContext& gameInfo, const std::vector<Level>& levels) {
    for (GameInfoEntity& entity : Levels(gameInfo)) {
        const LevelInfoComponent& info = entity.levelInfo();
        const auto isSame = [&](const Level& level) { return std::to_string(level.LevelId) == info.Index; };
        if (!info.IsChallenge && std::ranges::none_of(levels, isSame)) entity.Destroy();
    }
}

void UpdateCustomSettings(GameInfoEntity& entity, const CustomSetting* settings) {
    static const Logger logger("LevelInfos");
    if (settings && settings->Points.size() != 24) {
        logger.Warning("Board {0} has a position of {1} points", entity.levelInfo().Index, settings->Points.size());
        settings = nullptr;
    }
    if (settings)
        entity.ReplaceLevelInfoCustomSettings(settings->Points, settings->Bar.Black, settings->Bar.White,
                                              settings->Off.Black, settings->Off.White);
    else if (entity.hasLevelInfoCustomSettings())
        entity.RemoveLevelInfoCustomSettings();
}

void UpdateLevelInfos(GameInfoContext& gameInfo, const std::vector<Level>& levels) {
    RemoveOldLevels(gameInfo, levels);
    int order = 0;
    for (const Level& level : levels) {
        const std::string index = std::to_string(level.LevelId);
        GameInfoEntity* known = GetLevelInfo(gameInfo, index);
        GameInfoEntity& entity = known ? *known : gameInfo.CreateEntity();
        entity.ReplaceLevelInfo(index, level.LevelName, level.Description, level.Icon, level.BoardAssetUrl,
                                level.SoundTrack, level.Badge, level.MinBet, level.MaxBet, level.MinXpLevel,
                                level.DecksAmount, TimeSpan::FromSeconds(level.SecondsPerMove), level.IsSpecial,
                                level.Invite, level.JacobyRule, ++order, level.Type, level.ExtraVaultPercentage, false,
                                !level.PodiumIndication.empty(), 0, level.AgainstTheClock, level.SecondsPerMatch);
        UpdateCustomSettings(entity, level.CustomSettingsData.get());
    }
}

void UpdateLevelInfos(AchievementsContext& achievements, const std::vector<Level>& levels) {
    for (AchievementsEntity& entity : achievements.GetGroup(AchievementsMatcher::PodiumIndication()).entities())
        entity.Destroy();
    for (const Level& level : levels)
        for (const PodiumIndicationData& indication : level.PodiumIndication)
            achievements.CreateEntity().AddPodiumIndication(
                std::to_string(level.LevelId), static_cast<UserVIType>(indication.Type), indication.Achieved);
}

GameInfoEntity* GetLevelInfo(GameInfoContext& gameInfo, std::string_view index) {
    for (GameInfoEntity& level : Levels(gameInfo))
        if (level.levelInfo().Index == index) return &level;
    return nullptr;
}

int GetDefaultBoardsAmount(GameInfoContext& gameInfo) {
    int count = 1;
    for (const GameInfoEntity& level : Levels(gameInfo)) {
        const LevelInfoComponent& info = level.levelInfo();
        if (!info.IsSpecial && !info.Invite && !info.IsChallenge) ++count;
    }
    return count;
}

bool IsLevelUnlocked(const GameInfoEntity& level, int playerLevel) {
    return playerLevel >= level.levelInfo().MinXPLevel;
}

bool IsLevelValidForIncreaseBet(Contexts& contexts, std::string_view index) {
    const GameInfoEntity* level = GetLevelInfo(contexts.gameInfo(), index);
    if (!level) return false;
    const LevelInfoComponent& info = level->levelInfo();
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    const bool isPromoted = promotion.hasBoardId() && promotion.boardId().Value == GetRealLevelIndex(info);
    return !(info.Invite && IsPlayWithFriendsFeatureOn(contexts.gameInfo())) && !info.IsChallenge && !info.IsSpecial &&
           !info.AgainstTheClock && !isPromoted && !level->hasLevelInfoCustomSettings() &&
           info.Type != LocationTypeEnum::BlackJack;
}

std::string GetRealLevelIndex(const LevelInfoComponent& level) {
    return level.IsChallenge ? level.Index.substr(0, level.Index.find('_')) : level.Index;
}

bool IsQuestLevel(const LevelInfoComponent& level) {
    return !level.Invite && !level.IsChallenge && level.Type == LocationTypeEnum::Backgammon;
}

static GameInfoEntity* FindQuestLevel(GameInfoContext& gameInfo, std::int64_t minBet, std::int64_t preferredBet,
                                      int playerLevel, bool withSpecialBoards) {
    std::vector<GameInfoEntity*> candidates;
    for (GameInfoEntity& level : Levels(gameInfo)) {
        const LevelInfoComponent& info = level.levelInfo();
        if (IsQuestLevel(info) && info.Bet >= minBet && (withSpecialBoards || !info.IsSpecial) &&
            IsLevelUnlocked(level, playerLevel))
            candidates.push_back(&level);
    }
    const auto betOf = [](const GameInfoEntity* level) { return level->levelInfo().Bet; };
    std::ranges::stable_sort(candidates, {}, betOf);
    for (GameInfoEntity* level : candidates)
        if (betOf(level) >= preferredBet) return level;
    return candidates.empty() ? nullptr : candidates.back();
}

GameInfoEntity* GetQuestPreferredLevel(GameInfoContext& gameInfo, std::int64_t questMinBet,
                                       std::int64_t questPreferredBet, int playerLevel) {
    return FindQuestLevel(gameInfo, questMinBet, questPreferredBet, playerLevel, false);
}

GameInfoEntity* GetTimedQuestPreferredLevel(GameInfoContext& gameInfo, std::int64_t questMinBet,
                                            std::int64_t questPreferredBet, int playerLevel) {
    return FindQuestLevel(gameInfo, questMinBet, questPreferredBet, playerLevel, true);
}

}  // namespace game
