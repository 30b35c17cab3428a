#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/ChallengeEventSection.h"
#include "backend/records/Json.h"
#include "backend/requests/ChallengeAcknowledgedUpdateRequest.h"
#include "contexts/Challenge.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Notifications.h"
#include "lobby/SpecialSaleNotificationStoreData.h"
#include "popups/Bubbles.h"
#include "util/Enum.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

static void SetNotification(GameInfoContext& gameInfo, NotificationType type, bool isNeeded) {
    if (isNeeded)
        AddNotificationEntity(gameInfo, type);
    else
        RemoveNotificationEntity(gameInfo, type);
}

static bool MayGreet(GameInfoContext& gameInfo, NotificationType type) {
    if (type != NotificationType::SpecialSale) return IsGlimmerbrookFeatureOn(gameInfo);
    return IsGlimmerbrookStoreFeatureOn(gameInfo) && gameInfo.hasStore() && gameInfo.store().IsSale;
}

/// Each notification has its bubble, in the lobby only.
static void NotificationBubblesFeature(ecs::Feature& bubbles, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();

    bubbles.On("ShowNotificationBubbleOnGameStateLobbySystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (IsNotIn(gameFlow, GameState::Lobby)) return;
        for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::Notifications()).entities())
            if (MayGreet(gameInfo, entity.notifications().Type))
                ShowBubble(contexts.popup(), GetBubbleAlias(entity.notifications().Type));
    });
    bubbles.On("ShowNotificationBubbleInTheLobbySystem", gameInfo, {GameInfoMatcher::Notifications()},
               [&](const GameInfoEntity& entity) {
                   if (IsIn(gameFlow, GameState::Lobby))
                       ShowBubble(contexts.popup(), GetBubbleAlias(entity.notifications().Type));
               });
    bubbles.On(
        "CloseNotificationBubbleOnCleanupSystem", contexts.cleanup(), {CleanupMatcher::Notifications()},
        [&](const CleanupEntity& gone) { CloseBubble(contexts.popup(), GetBubbleAlias(gone.notifications().Type)); });
    bubbles.On("HideNotificationBubblesInGameplaySystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (IsIn(gameFlow, GameState::Lobby)) return;
        for (const NotificationType type : ValuesOf<NotificationType>())
            CloseBubble(contexts.popup(), GetBubbleAlias(type));
    });
}

/// Once, also if the game comes into another state in the same frame.
static void OnNewsOrState(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<ecs::Trigger> news,
                          std::function<void()> handler) {
    for (const ecs::Trigger& state : contexts.gameFlow().Triggers({GameFlowMatcher::GameState()}))
        news.push_back(state);
    feature.Add<ecs::Rule>(std::move(name), std::move(news), false, [handler](ecs::Entity*) { handler(); });
}

static bool IsChallengeNew(ChallengeContext& challenge) {
    if (!challenge.hasChallengeConfig() || challenge.challengeConfigEntity()->isAcknowledged()) return false;
    const auto& section = challenge.challengeResponse().ChallengeResponse;
    return section && !section->Description.empty() && !section->Benchmarks.empty() && section->ExpiredIn != 0;
}

/// Until the player has seen the challenge, or it is over.
static void ChallengeNotificationFeature(ecs::Feature& notification, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    ChallengeContext& challenge = contexts.challenge();
    const auto isOn = [&] { return IsChallengeFeatureOn(gameInfo) && IsGlimmerbrookFeatureOn(gameInfo); };
    const auto update = [&, isOn] {
        if (challenge.hasChallengeResponse() && isOn())
            SetNotification(gameInfo, NotificationType::Challenge,
                            IsIn(contexts.gameFlow(), GameState::Lobby) && IsChallengeNew(challenge));
    };

    OnNewsOrState(notification, "AddOrRemoveChallengeNotificationSystem", contexts,
                  challenge.Triggers({ChallengeMatcher::ChallengeConfig()}), update);
    notification.On("ChallengeNotificationUpdateAcknowledgeRequestSystem", challenge,
                    {ChallengeMatcher::OpenChallengeScreen()}, [&, isOn](const ChallengeEntity& screen) {
                        if (screen.openChallengeScreen().State == ChallengeScreenState::DownloadingResources || !isOn())
                            return;
                        const auto onAnswer = [&](const Request<ChallengeAcknowledgedUpdateRequest>& answered) {
                            if (answered.isRefused()) return;
                            RemoveNotificationEntity(gameInfo, NotificationType::Challenge);
                            if (challenge.hasChallengeConfig()) challenge.challengeConfigEntity()->isAcknowledged(true);
                        };
                        IRequestManager& requests = *contexts.dI().requestManager();
                        requests.Send(ChallengeAcknowledgedUpdateRequest()).SwallowError()(onAnswer).Forget();
                    });
    notification.On("ChallengeNotificationRemoveAfterChallengeTimerEndSystem", challenge,
                    {ChallengeMatcher::ChallengeTimer()}, [&](const ChallengeEntity& timer) {
                        if (timer.challengeTimer().RemainingTime < 1)
                            RemoveNotificationEntity(gameInfo, NotificationType::Challenge);
                    });
}

/// The store that the player was last told of, over all starts of the game.
static std::optional<SpecialSaleNotificationStoreData> KnownStore(const IPlayerPrefsService& preferences) try {
    const std::string text = preferences.GetString(PlayerPrefsEnum::SpecialSaleNotificationData);
    return text.empty() ? std::nullopt : std::optional(ReadJson<SpecialSaleNotificationStoreData>(text));
} catch (const std::exception& failure) {
    Log().Warning("What is known of the store can't be read: {0}", failure.what());
    return {};
}

static void KnownStore(IPlayerPrefsService& preferences, const SpecialSaleNotificationStoreData& store) {
    preferences.SetString(PlayerPrefsEnum::SpecialSaleNotificationData, WriteJson(store));
    preferences.Save();
}

/// Until the player has looked into a store that is new or has a sale.
static void SaleNotificationFeature(ecs::Feature& notification, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const auto update = [&] {
        if (!gameInfo.hasStore() || !IsGlimmerbrookStoreFeatureOn(gameInfo)) return;
        const SpecialSaleNotificationStoreData now{gameInfo.store().Id, gameInfo.store().IsSale, false};
        IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
        const auto last = KnownStore(preferences);
        const bool isAnother = !last || last->ID != now.ID;
        const bool isNews = isAnother || (now.IsSale && !(last->IsSale && last->Aknowledged));
        SetNotification(gameInfo, NotificationType::SpecialSale, isNews && IsIn(contexts.gameFlow(), GameState::Lobby));
        if (isAnother || last->IsSale != now.IsSale) KnownStore(preferences, now);
    };

    OnNewsOrState(notification, "AddOrRemoveSpecialSaleNotificationSystem", contexts,
                  gameInfo.Triggers({GameInfoMatcher::Store()}), update);
    notification.On("SpecialSaleRemoveOnCoinsPopupOpenedSystem", gameInfo, {GameInfoMatcher::CoinsStoreOpened()}, [&] {
        RemoveNotificationEntity(gameInfo, NotificationType::SpecialSale);
        IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
        if (auto store = KnownStore(preferences)) {
            store->Aknowledged = true;
            KnownStore(preferences, *store);
        }
    });
}

/// Says in the lobby what is new: a quest, a challenge, or a sale.
void LobbyNotificationsFeature(ecs::Feature& notifications, Contexts& contexts) {
    AddFeatures(notifications, contexts,
                {NotificationBubblesFeature, ChallengeNotificationFeature, SaleNotificationFeature});
}

}  // namespace game
