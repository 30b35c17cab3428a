/*
 * Keeps the game's copy of the quests fresh and tells the server what the player has seen. Whoever
 * wants new data creates an entity with RequestTQUpdate; one system turns these into a question,
 * and the answer is taken unless another has overtaken it. Each section that arrives starts a
 * countdown, and its end asks again. The feature is also locked by the player's level here, and
 * card icons are loaded ahead.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/Ask.h"
#include "backend/records/TimedQuestScreenData.h"
#include "backend/requests/GetTimedQuestsRequest.h"
#include "backend/requests/SetTimedQuestAcknowledgedRequest.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Quests.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/timed_quests/TimedQuests.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

static void AskAgainFeature(ecs::Feature& data, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    // The system below holds this by reference, so it must outlive the function; the feature keeps
    // it.
    auto& question = data.Keep<engine::Subscription>();

    data.On("TQSendUpdateRequestSystem", quests, {QuestsMatcher::RequestTQUpdate()}, [&] {
        // However many requests are waiting, they are used up together and lead to one question.
        for (QuestsEntity& request : quests.GetGroup(QuestsMatcher::RequestTQUpdate()).entities()) request.Destroy();
        // TakeUnlessOvertaken notes the revision at this moment, so it has to be called for each
        // question anew.
        question = AskPatiently(contexts, GetTimedQuestsRequest(), TakeUnlessOvertaken(quests));
    });
    data.On("TQInitiateSendRequestOnConfigSystem", contexts.gameInfo(), {GameInfoMatcher::Config()}, [&] {
        // With the feature switched off, the configuration leads to no question.
        if (IsTimedQuestsFeatureOn(contexts.gameInfo())) quests.CreateEntity().isRequestTQUpdate(true);
    });
    // What was to be collected is gone.
    for (const TimerName section : {TimerName::TQWeeklyQuest, TimerName::TQDailyQuest})
        OnTimer(data, "TQInitiateSendRequestOnTimerResetSystem", contexts, section, [&] {
            quests.CreateEntity().isRequestTQUpdate(true);
            ClosePopup(contexts.popup(), ProgressionPopup::TimedQuestsCollectPopup);
        });
    data.On("TQStartTimersSystem", quests, {QuestsMatcher::Section()}, [&](const QuestsEntity& section) {
        // A server that says 0 isn't asked again at once.
        constexpr std::int64_t shortest = 5;
        const TimerName timer = TimerOf(section.section().Section);
        // A ResetTime of 3600 is used as it is, while 0 or a negative one becomes 5.
        const auto left = static_cast<double>(std::max(section.section().ResetTime, shortest));
        // A section is replaced with each answer, so a countdown from the last one may still be
        // running.
        CancelTimer(contexts.timers(), timer);
        StartTimer(contexts.timers(), timer, TimeSpan::FromSeconds(left), TimeSpan::FromSeconds(1));
    });
}

/// They are there when the player opens the screen.
static void LoadIcon(Contexts& contexts, const std::string& url) {
    const auto onFailure = [url](std::exception_ptr) {
        Log().Error("Failed to load quest card icon with url {0}.", url);
    };
    // The sprite is ignored here, as loading it early is all that is wanted. A failure is only
    // logged.
    contexts.dI().spriteLoader()->LoadFromUrl(url, {})([](const auto&) {}, onFailure).Forget();
}

static void LockFeature(ecs::Feature& lock, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    // The profile and the unlock level may come in either order, so both systems below run this
    // and the later one sets the lock. With an unlock level of 5, a player of level 4 is locked
    // out and one of level 5 is not.
    const auto update = [&] {
        if (IsPlayerProfileExist(contexts.playerData()) && quests.hasLevelToUnlockFeature())
            quests.isFeaturedLocked(PlayerProfile(contexts.playerData()).level().Value <
                                    quests.levelToUnlockFeature().Value);
    };

    lock.On("TQUpdateBottomBarLockSystem", quests, {QuestsMatcher::LevelToUnlockFeature()}, update);
    lock.On("TQUpdateBottomBarLockOnLevelUpSystem", contexts.playerData(), {PlayerDataMatcher::Level()}, update);
}

/// The server remembers what the player has seen.
static void AcknowledgeFeature(ecs::Feature& seen, Contexts& contexts) {
    QuestsContext& quests = contexts.quests();
    const auto tell = [&](TimedQuestSection section, QuestAcknowledgeType type) {
        Tell(contexts, SetTimedQuestAcknowledgedRequest{.Acks = {{section, type}}},
             "$[TQ] TimedQuestsAcknowledgeRequest wasn't sent! Error message: {0} !");
    };

    // Also what comes into the open section at midnight.
    seen.On("TQSendAcknowledgeSystem", quests, {QuestsMatcher::ActiveTab(), QuestsMatcher::Section()}, [&, tell] {
        // The tab may be closed or its section not yet known; then there is nothing to report.
        QuestsEntity* section = quests.hasActiveTab() ? GetSection(quests, quests.activeTab().Type) : nullptr;
        if (!section || section->isAcknowledged()) return;
        tell(section->section().Section, QuestAcknowledgeType::Quests);
        // Set without waiting for the server, so that the next change of tab or section doesn't
        // report it again. The next answer overwrites it with the server's own value.
        section->isAcknowledged(true);
    });
    seen.On("TQSendInfoAcknowledgeSystem", quests, {QuestsMatcher::CurrentlyViewedInfo()}, [&, tell] {
        QuestsEntity* section =
            quests.hasCurrentlyViewedInfo() ? GetSection(quests, quests.currentlyViewedInfo().Type) : nullptr;
        // This flag is separate from the one above: having seen the quests doesn't count as having
        // seen their explanation.
        if (!section || section->isInfoAcknowledged()) return;
        tell(section->section().Section, QuestAcknowledgeType::Info);
        section->isInfoAcknowledged(true);
    });
}

/// Fetched with the configuration, when a section begins anew and when a quest is done.
void TimedQuestDataFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts, {AskAgainFeature, LockFeature, AcknowledgeFeature});
    features.On("TQLoadIconsSystem", contexts.quests(), {QuestsMatcher::Card()}, [&](const QuestsEntity& card) {
        // A card may come without an icon, and then nothing is loaded.
        if (!card.card().IconUrl.empty()) LoadIcon(contexts, card.card().IconUrl);
    });
}

}  // namespace game
