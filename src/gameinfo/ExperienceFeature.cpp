#include "gameinfo/ExperienceFeature.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/RecordValues.h"
#include "backend/requests/GetSegmentedXpRules.h"
#include "backend/requests/GetXPMessages.h"
#include "backend/requests/GetXPRequest.h"
#include "backend/requests/GetXpRules.h"
#include "contexts/Achievements.h"
#include "contexts/Backend.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/Ask.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

void ReplaceRules(GameInfoContext& gameInfo, const std::vector<XpRuleTemplate>& rules) {
    if (rules.empty()) return;
    for (GameInfoEntity& old : gameInfo.GetGroup(GameInfoMatcher::UserXpRule()).entities()) old.Destroy();
    for (const XpRuleTemplate& rule : rules) gameInfo.CreateEntity().AddUserXpRule(rule.Id, rule.Name, rule.Amount);
}

class UserExperienceRulesSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        if (IsSegmentedXpActionFeatureOn(gameInfo)) return;
        const auto onRules = [&gameInfo](const auto& rules) { ReplaceRules(gameInfo, rules); };
        Ask(_contexts, GetXpRules(), onRules, config.XpRulesInc);
    }
};

/// Where the rules depend on the player, each level has its own.
class UserExperienceRulesSegmentedSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UserExperienceRulesSegmentedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::Config(), GameInfoMatcher::PlayerLevelProgress()}),
          _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity&) override { return IsSegmentedXpActionFeatureOn(_contexts.gameInfo()); }

    void Execute(const Entities&) override {
        Ask(_contexts, GetSegmentedXpRules(),
            [&gameInfo = _contexts.gameInfo()](const auto& rules) { ReplaceRules(gameInfo, rules); });
    }

    Contexts& _contexts;
};

class PlayerLevelProgressSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit PlayerLevelProgressSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::PlayerLevelProgress()}),
          _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasPlayerLevelProgress(); }

    void Execute(const Entities& entities) override {
        const PlayerLevelProgressComponent& progress = entities[0].playerLevelProgress();
        _gameFlow.CreateEntity().AddShowLevelUp(progress.Level, progress.Bonus);
    }

    GameFlowContext& _gameFlow;
};

class UserXpProgressSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UserXpProgressSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::XpProgress()}), _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity& entity) override {
        return entity.isXpProgress() && IsPlayerProfileExist(_contexts.playerData());
    }

    void Execute(const Entities&) override {
        _contexts.gameInfo().isXpProgress(false);
        _contexts.gameInfo().ReplacePlayerPreviousLevel(PlayerProfile(_contexts.playerData()).level().Value);
        Ask(_contexts, GetXPMessages(),
            [&contexts = _contexts](const ResponseSignature& answer) { OnMessages(answer, contexts); });
        Ask(_contexts, GetXPRequest(), [&player = _contexts.playerData()](const XPData& data) {
            if (!IsPlayerProfileExist(player)) return;
            PlayerDataEntity& profile = PlayerProfile(player);
            profile.ReplaceLevel(data.PlayerLevel);
            profile.ReplaceXP(data.XPAmount);
            profile.ReplaceNextLevelXpAmount(data.NextLevelXPAmount);
        });
    }

    static void OnMessages(const ResponseSignature& answer, Contexts& contexts) {
        static const Logger logger(typeid(UserXpProgressSystem));
        const XPMessage* levelUp = FindXpMessage(answer, "LevelUp");
        logger.Debug("GetXPMessages response: LevelUp data received is {0}", levelUp != nullptr);
        if (levelUp)
            contexts.gameInfo().ReplacePlayerLevelProgress(levelUp->Bonus, levelUp->Xp, levelUp->Level,
                                                           levelUp->NextLevelXp);
        const XPMessage* unlock = FindXpMessage(answer, "LevelUnlock");
        if (unlock && GetLevelInfo(contexts.gameInfo(), unlock->LevelId))
            contexts.gameFlow().CreateEntity().AddBoardUnlocked(unlock->LevelId, unlock->IsFirstLevel);
    }

    Contexts& _contexts;
};

/// Tells the progress bars what has changed, and the player too unless greater news are on their way.
class ShowXpProgressBubbleSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit ShowXpProgressBubbleSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(), {PlayerDataMatcher::XP()}), _contexts(contexts) {}

private:
    bool Filter(PlayerDataEntity& entity) override {
        return entity.hasXP() && entity.hasLevel() && entity.hasNextLevelXpAmount();
    }

    void Execute(const Entities& entities) override {
        const PlayerDataEntity& profile = entities[0];
        GameInfoContext& gameInfo = _contexts.gameInfo();
        const int xp = profile.xP().Value, level = profile.level().Value,
                  nextLevelXp = profile.nextLevelXpAmount().Value;
        PlayerXpDeltaComponent previous{.NewXp = xp, .NewLevel = level, .NewNextLevelXp = nextLevelXp};
        if (gameInfo.hasPlayerXpDelta()) {
            previous = gameInfo.playerXpDelta();
            if (previous.NewXp == xp && previous.NewLevel == level) return;
        }
        ShowOrDropMessage();
        gameInfo.ReplacePlayerXpDelta(previous.NewXp, previous.NewLevel, previous.NewNextLevelXp, xp, level,
                                      nextLevelXp);
    }

    void ShowOrDropMessage() {
        for (PopupEntity& message : _contexts.popup().GetGroup(PopupMatcher::XpMessageInfo()).entities()) {
            if (message.hasShowBubble()) continue;
            if (IsPromotionInTheWay() || IsAchievementInTheWay())
                message.Destroy();
            else
                message.AddShowBubble(BubbleAlias::XpAdded);
            return;
        }
    }

    bool IsPromotionInTheWay() {
        BreakTheBoardContext& promotion = _contexts.breakTheBoard();
        return promotion.GetGroup(BreakTheBoardMatcher::ShowBenchmarkCompletedPopup()).count() > 0 ||
               promotion.GetGroup(BreakTheBoardMatcher::ScoreProgress()).count() > 0 ||
               _contexts.backend().GetGroup(BackendMatcher::UpdateBreakTheBoardData()).count() > 0 ||
               IsShowingNowOrPending(_contexts.popup(), PopupAlias::BtbBenchmarkCompleted) ||
               IsShowingNowOrPending(_contexts.popup(), PopupAlias::BreakTheBoardProgress);
    }

    bool IsAchievementInTheWay() {
        return _contexts.achievements().GetGroup(AchievementsMatcher::AchievementsScoreProgress()).count() > 0 ||
               IsShowingNowOrPending(_contexts.popup(), PopupAlias::AchievementProgress);
    }

    Contexts& _contexts;
};

}  // namespace

ExperienceFeature::ExperienceFeature(Contexts& contexts) {
    Add<UserExperienceRulesSystem>(contexts);
    Add<UserExperienceRulesSegmentedSystem>(contexts);
    Add<PlayerLevelProgressSystem>(contexts);
}

XpProgressFeature::XpProgressFeature(Contexts& contexts) {
    Add<UserXpProgressSystem>(contexts);
    Add<ShowXpProgressBubbleSystem>(contexts);
}

}  // namespace game
