/*
 * Turns the server's list of boards into entities and answers questions about them. A board is
 * known by its LevelId written as text, and that index ties together its LevelInfo entity, its
 * podium entries in the achievements context and the lookups by other code. An update first
 * removes boards that have gone, then refills or creates the rest. The functions for quests and
 * bets only read what the update has stored.
 */
#include "gameinfo/LevelInfos.h"

#include "backend/records/CustomSetting.h"
#include "backend/records/Level.h"
#include "contexts/Achievements.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "events/break_the_board/Promotion.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/Logger.h"

namespace game {

static auto Boards(GameInfoContext& gameInfo) { return gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities(); }

static void RemoveOldBoards(GameInfoContext& gameInfo, const std::vector<Level>& boards) {
    for (GameInfoEntity& entity : Boards(gameInfo)) {
        const LevelInfoComponent& info = entity.levelInfo();
        const auto isSame = [&](const Level& board) { return std::to_string(board.LevelId) == info.Index; };
        // Challenges must be spared here: the list doesn't contain them, so each update would
        // destroy them. An empty list removes all other boards.
        if (!info.IsChallenge && std::ranges::none_of(boards, isSame)) entity.Destroy();
    }
}

void UpdateCustomSettings(GameInfoEntity& entity, const CustomSetting* settings) {
    static const Logger logger("LevelInfos");
    // Anything but exactly 24 points is treated like no settings: with 23, a warning is logged and
    // an earlier custom position is removed as well. The entity must already have its LevelInfo,
    // because the warning reads the index from it.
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

void UpdateLevelInfos(GameInfoContext& gameInfo, const std::vector<Level>& boards) {
    RemoveOldBoards(gameInfo, boards);
    // Counts up before use, so the first board in the server's list gets 1 and the third gets 3.
    int order = 0;
    for (const Level& board : boards) {
        const std::string index = std::to_string(board.LevelId);
        GameInfoEntity* known = GetLevelInfo(gameInfo, index);
        GameInfoEntity& entity = known ? *known : gameInfo.CreateEntity();
        // Replaces the whole component, including the fields given as false and 0 here, so
        // whatever a kept entity had in those is reset by each update.
        entity.ReplaceLevelInfo(index, board.LevelName, board.Description, board.Icon, board.BoardAssetUrl,
                                board.SoundTrack, board.Badge, board.MinBet, board.MaxBet, board.MinXpLevel,
                                board.DecksAmount, TimeSpan::FromSeconds(board.SecondsPerMove), board.IsSpecial,
                                board.Invite, board.JacobyRule, ++order, board.Type, board.ExtraVaultPercentage, false,
                                !board.PodiumIndication.empty(), 0, board.AgainstTheClock, board.SecondsPerMatch);
        // Comes after ReplaceLevelInfo, whose index it may log. Null settings take away a custom
        // position from an earlier update.
        UpdateCustomSettings(entity, board.CustomSettingsData.get());
    }
}

void UpdateLevelInfos(AchievementsContext& achievements, const std::vector<Level>& boards) {
    // Clears the entries of all boards first. UpdatePodium clears only those of the board it is
    // given, so entries of boards that have left the list would otherwise remain.
    for (AchievementsEntity& entity : achievements.GetGroup(AchievementsMatcher::PodiumIndication()).entities())
        entity.Destroy();
    for (const Level& board : boards) UpdatePodium(achievements, std::to_string(board.LevelId), board.PodiumIndication);
}

void UpdatePodium(AchievementsContext& achievements, const std::string& index,
                  const std::vector<PodiumIndicationData>& podium) {
    // The old entries go first, so that a repeated call doesn't double them. With an empty podium
    // the board simply ends up without any.
    for (AchievementsEntity& entity : achievements.GetGroup(AchievementsMatcher::PodiumIndication()).entities())
        if (entity.podiumIndication().LevelId == index) entity.Destroy();
    for (const PodiumIndicationData& indication : podium)
        achievements.CreateEntity().AddPodiumIndication(index, static_cast<UserVIType>(indication.Type),
                                                        indication.Achieved);
}

// The pointer is good only as long as the entity lives, so look it up again after an update of the
// boards.
GameInfoEntity* GetLevelInfo(GameInfoContext& gameInfo, std::string_view index) {
    for (GameInfoEntity& board : Boards(gameInfo))
        if (board.levelInfo().Index == index) return &board;
    return nullptr;
}

int GetDefaultBoardsAmount(GameInfoContext& gameInfo) {
    // Starts at 1 to match the order numbers, which also start at 1: after five ordinary boards
    // the result is 6, the number that the next board in the list gets.
    int count = 1;
    for (const GameInfoEntity& board : Boards(gameInfo)) {
        const LevelInfoComponent& info = board.levelInfo();
        if (!info.IsSpecial && !info.Invite && !info.IsChallenge) ++count;
    }
    return count;
}

bool IsLevelUnlocked(const GameInfoEntity& board, int playerLevel) {
    // The required level itself is enough: a board with MinXPLevel 5 opens at level 5.
    return playerLevel >= board.levelInfo().MinXPLevel;
}

bool IsLevelValidForIncreaseBet(Contexts& contexts, std::string_view index) {
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
    if (!board) return false;
    const LevelInfoComponent& info = board->levelInfo();
    // Invite boards are excluded only while playing with friends is on; the other conditions hold
    // regardless of that switch. A custom position excludes a board too, so UpdateCustomSettings
    // affects this answer.
    return !(info.Invite && IsPlayWithFriendsFeatureOn(contexts.gameInfo())) && !info.IsChallenge && !info.IsSpecial &&
           !info.AgainstTheClock && !IsBtb(contexts.breakTheBoard(), info) && !board->hasLevelInfoCustomSettings() &&
           info.Type != LocationTypeEnum::BlackJack;
}

std::string GetRealLevelIndex(const LevelInfoComponent& board) {
    // A challenge's index is cut at the first underscore: "12_7" gives "12". Without an
    // underscore, find returns npos and substr keeps the whole text.
    return board.IsChallenge ? board.Index.substr(0, board.Index.find('_')) : board.Index;
}

bool IsQuestLevel(const LevelInfoComponent& board) {
    // Special boards pass here; whether they are wanted is decided separately in FindQuestLevel.
    return !board.Invite && !board.IsChallenge && board.Type == LocationTypeEnum::Backgammon;
}

// Collects unlocked boards at or above minBet, then looks upwards for preferredBet. With bets of
// 100, 500 and 2000 and a minimum of 200, the candidates are 500 and 2000: a preferred bet of 400
// gives 500, one of 1000 gives 2000, and one of 5000 falls back to 2000, the last.
static GameInfoEntity* FindQuestLevel(GameInfoContext& gameInfo, std::int64_t minBet, std::int64_t preferredBet,
                                      int playerLevel, bool withSpecialBoards) {
    std::vector<GameInfoEntity*> candidates;
    for (GameInfoEntity& board : Boards(gameInfo)) {
        const LevelInfoComponent& info = board.levelInfo();
        if (IsQuestLevel(info) && info.Bet >= minBet && (withSpecialBoards || !info.IsSpecial) &&
            IsLevelUnlocked(board, playerLevel))
            candidates.push_back(&board);
    }
    const auto betOf = [](const GameInfoEntity* board) { return board->levelInfo().Bet; };
    // The search below relies on ascending bets. Being stable, the sort leaves boards with equal
    // bets in the order in which they were found.
    std::ranges::stable_sort(candidates, {}, betOf);
    for (GameInfoEntity* board : candidates)
        if (betOf(board) >= preferredBet) return board;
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
