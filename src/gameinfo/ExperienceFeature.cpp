/*
 * Keeps the experience rules up to date and follows the player's progress. Rules are asked for
 * when the configuration or the level changes, and an answer replaces the old set. When the
 * XpProgress flag is raised, two questions go out: one brings messages about a new level or an
 * unlocked board, the other the current experience. A change of XP in the player data is then
 * compared with the last one seen and stored as a delta, and a waiting message becomes a bubble or
 * is dropped.
 */
#include "app/Features.h"
#include "backend/Ask.h"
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
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "util/Logger.h"

namespace game {

// An empty answer keeps the rules that are there. Otherwise the old ones go before the new ones
// are created, so no rule exists twice.
static void ReplaceRules(GameInfoContext& gameInfo, const std::vector<XpRuleTemplate>& rules) {
    if (rules.empty()) return;
    for (GameInfoEntity& old : gameInfo.GetGroup(GameInfoMatcher::UserXpRule()).entities()) old.Destroy();
    for (const XpRuleTemplate& rule : rules) gameInfo.CreateEntity().AddUserXpRule(rule.Id, rule.Name, rule.Amount);
}

/// Knows what each action is worth, and tells when the player has reached a new level.
void ExperienceFeature(ecs::Feature& experience, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const auto onRules = [&](const auto& rules) { ReplaceRules(gameInfo, rules); };
    // Both rule systems below share this one place, so a later question takes over from an earlier
    // one.
    auto& question = experience.Keep<engine::Subscription>();

    // The feature switch decides which of the two systems asks, so they never both do so for the
    // same state. The handler is captured by copy because it is local to this function, while the
    // systems live on after it returns.
    OnConfig(experience, "UserExperienceRulesSystem", contexts, [&, onRules](const ConfigSignature& config) {
        if (!IsSegmentedXpActionFeatureOn(gameInfo) && !config.XpRulesInc.empty())
            question = AskPatiently(contexts, GetXpRules(), onRules, config.XpRulesInc);
    });
    // Where the rules depend on the player, each level has its own.
    experience.On("UserExperienceRulesSegmentedSystem", gameInfo,
                  {GameInfoMatcher::Config(), GameInfoMatcher::PlayerLevelProgress()}, [&, onRules] {
                      if (IsSegmentedXpActionFeatureOn(gameInfo))
                          question = AskPatiently(contexts, GetSegmentedXpRules(), onRules);
                  });
    // Set by OnMessages when a "LevelUp" message arrives. The same change makes the segmented
    // system above ask for the rules of the new level.
    experience.On("PlayerLevelProgressSystem", gameInfo, {GameInfoMatcher::PlayerLevelProgress()}, [&] {
        const PlayerLevelProgressComponent& progress = gameInfo.playerLevelProgress();
        contexts.gameFlow().CreateEntity().AddShowLevelUp(progress.Level, progress.Bonus);
    });
}

static void OnMessages(const ResponseSignature& answer, Contexts& contexts) {
    static const Logger logger("game::UserXpProgressSystem");
    // Unknown types are only logged; the two known ones are still looked up and handled below.
    for (const XPMessage& message : answer.Messages)
        if (message.Category == "XPMessage" && message.Type != "LevelUp" && message.Type != "LevelUnlock")
            logger.Error("Can't parse XPMessage with type {0}", message.Type);
    const XPMessage* levelUp = FindXpMessage(answer, "LevelUp");
    logger.Debug("GetXPMessages response: LevelUp data received is {0}", levelUp != nullptr);
    if (levelUp)
        contexts.gameInfo().ReplacePlayerLevelProgress(levelUp->Bonus, levelUp->Xp, levelUp->Level,
                                                       levelUp->NextLevelXp);
    const XPMessage* unlock = FindXpMessage(answer, "LevelUnlock");
    // An unlocked board is announced only if its level is known here; otherwise the message is
    // passed over.
    if (unlock && GetLevelInfo(contexts.gameInfo(), unlock->LevelId))
        contexts.gameFlow().CreateEntity().AddBoardUnlocked(unlock->LevelId, unlock->IsFirstLevel);
}

/// A new level is told also when its news come late.
static void AskForProgress(Contexts& contexts, engine::Subscriptions& questions) {
    PlayerDataContext& player = contexts.playerData();
    if (!IsPlayerProfileExist(player)) return;
    // The flag is lowered at once, so that it can be raised again for the next gain. The level is
    // remembered before the questions go out, because the second answer may change it.
    contexts.gameInfo().isXpProgress(false);
    contexts.gameInfo().ReplacePlayerPreviousLevel(PlayerProfile(player).level().Value);
    // Both questions are added to the same collection, so neither replaces the other, and their
    // answers may come in either order.
    questions +=
        AskPatiently(contexts, GetXPMessages(), [&](const ResponseSignature& answer) { OnMessages(answer, contexts); });
    questions += AskPatiently(contexts, GetXPRequest(), [&](const XPData& data) {
        UpdateExperience(player, data.PlayerLevel, data.XPAmount, data.NextLevelXPAmount);
    });
}

// Looks at the data that still waits to be shown as well as at the popups, so the gap between the
// two counts as being in the way too.
static bool IsPromotionInTheWay(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    return promotion.GetGroup(BreakTheBoardMatcher::ScoreProgress()).count() > 0 ||
           contexts.backend().GetGroup(BackendMatcher::UpdateBreakTheBoardData()).count() > 0 ||
           IsShowingNowOrPending(contexts.popup(), EventsPopup::BtbBenchmarkCompleted) ||
           IsShowingNowOrPending(contexts.popup(), EventsPopup::BreakTheBoardProgress);
}

static bool IsAchievementInTheWay(Contexts& contexts) {
    return contexts.achievements().GetGroup(AchievementsMatcher::AchievementsScoreProgress()).count() > 0 ||
           IsShowingNowOrPending(contexts.popup(), ProgressionPopup::AchievementProgress);
}

static void ShowOrDropMessage(Contexts& contexts) {
    // Deals with one message per call: the first that has no bubble yet is shown or destroyed, and
    // the loop ends there. Those that already have a bubble are left alone.
    for (PopupEntity& message : contexts.popup().GetGroup(PopupMatcher::XpMessageInfo()).entities()) {
        if (message.hasShowBubble()) continue;
        if (IsPromotionInTheWay(contexts) || IsAchievementInTheWay(contexts))
            message.Destroy();
        else
            message.AddShowBubble(BubbleAlias::XpAdded);
        return;
    }
}

static void ShowProgress(const PlayerDataEntity& profile, Contexts& contexts) {
    if (!profile.hasLevel() || !profile.hasNextLevelXpAmount()) return;
    GameInfoContext& gameInfo = contexts.gameInfo();
    PlayerXpDeltaComponent now{.NewXp = profile.xP().Value,
                               .NewLevel = profile.level().Value,
                               .NewNextLevelXp = profile.nextLevelXpAmount().Value};
    // The first time there is nothing to compare with, so the previous values equal the new ones
    // and the delta is zero. Later, going from 120 to 150 XP gives a PreviousXp of 120 and a NewXp
    // of 150.
    const PlayerXpDeltaComponent previous = gameInfo.hasPlayerXpDelta() ? gameInfo.playerXpDelta() : now;
    // Drops updates that change neither the XP nor the level. The first update has to be let
    // through although it equals itself, or no delta would ever be stored to compare with.
    if (gameInfo.hasPlayerXpDelta() && previous.NewXp == now.NewXp && previous.NewLevel == now.NewLevel) return;
    now.PreviousXp = previous.NewXp;
    now.PreviousLevel = previous.NewLevel;
    now.PreviousNextLevelXp = previous.NewNextLevelXp;
    ShowOrDropMessage(contexts);
    gameInfo.Put(now);
}

/// Asks what the player has gained when the server says so, and shows it in a bubble. Comes last in a match.
void XpProgressFeature(ecs::Feature& progress, Contexts& contexts) {
    auto& questions = progress.Keep<engine::Subscriptions>();
    progress.On("UserXpProgressSystem", contexts.gameInfo(), {GameInfoMatcher::XpProgress()},
                [&] { AskForProgress(contexts, questions); });
    // Tells the progress bars what has changed, and the player too unless greater news are on their way.
    progress.On("ShowXpProgressBubbleSystem", contexts.playerData(), {PlayerDataMatcher::XP()},
                [&](const PlayerDataEntity& profile) { ShowProgress(profile, contexts); });
}

}  // namespace game
