/*
 * Keeps track of what the player should be told and greets the player in the lobby with a bubble
 * for it. The challenge and sale parts add or remove notification entities as their data or the
 * game state changes. The bubble part looks at those entities, shows the next one in turn after a
 * quiet spell, and closes a bubble when its notification goes. The parts don't call each other, so
 * another type needs its entity and a bubble alias to take part.
 */
#include <algorithm>

#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/ChallengeEventSection.h"
#include "backend/records/Json.h"
#include "backend/requests/ChallengeAcknowledgedUpdateRequest.h"
#include "contexts/Challenge.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Ftue.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Notifications.h"
#include "gameinfo/PlayerInfos.h"
#include "lobby/SpecialSaleNotificationStoreData.h"
#include "popups/Bubbles.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

// Serves both directions, so callers only work out the condition, and one that has turned false
// takes the notification away.
static void SetNotification(GameInfoContext& gameInfo, NotificationType type, bool isNeeded) {
    if (isNeeded)
        AddNotificationEntity(gameInfo, type);
    else
        RemoveNotificationEntity(gameInfo, type);
}

/// Back from a match, players get one hint at most. Those that explain something come first.
static bool HasTimeForGreeting(Contexts& contexts) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    // The flag for an interruption is also set by the bubble system below after each greeting.
    // That is what holds back a second one until the flag is cleared.
    return player && !player->playerInfo().IsNew && IsLobbyQuiet(contexts.gameFlow()) &&
           !contexts.ftue().isInterruptedByPlayer() && !IsShowingNowOrPending(contexts.popup(), GamePopup::Any);
}

/// They take turns.
static std::optional<NotificationType> NextGreeting(GameInfoContext& gameInfo, NotificationType last) {
    std::vector<NotificationType> types = ValuesOf<NotificationType>();
    // Moves the type after the last one to the front and the last one to the end. With A, B, C and
    // last B the order becomes C, A, B, so B comes again only if neither of the others has news.
    // The last type must be among the values, since there is no position after the end to rotate
    // to.
    std::ranges::rotate(types, std::ranges::find(types, last) + 1);
    // A sale needs only its notification, while the other types also need the feature switch.
    const auto isNews = [&](NotificationType type) {
        return IsNotificationAlreadyExist(gameInfo, type) &&
               (type == NotificationType::SpecialSale || IsGlimmerbrookFeatureOn(gameInfo));
    };
    const auto next = std::ranges::find_if(types, isNews);
    return next == types.end() ? std::nullopt : std::optional(*next);
}

/// Each notification has its bubble, in the lobby only. It stays until the player does something.
static void NotificationBubblesFeature(ecs::Feature& bubbles, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();

    struct Greeting {
        float Waited = 0;
        // Starting from the sale puts it at the end of the first round.
        NotificationType Last = NotificationType::SpecialSale;
    };
    // The feature keeps this state, because the handler below refers to it long after this
    // function has returned.
    auto& greeting = bubbles.Keep<Greeting>();
    bubbles.EachFrame("ShowNotificationBubbleInTheLobbySystem", [&] {
        constexpr float patience = 1.5f, forever = 2147483648;
        // Time adds up only while the conditions hold, and a single frame without them sets it
        // back to 0. With frames of 0.5 seconds it reaches 1.5 in the third, which is no longer
        // below the patience.
        greeting.Waited =
            HasTimeForGreeting(contexts) ? greeting.Waited + engine::Stage::current().clock().deltaTime() : 0;
        if (greeting.Waited < patience) return;
        const auto next = NextGreeting(gameInfo, greeting.Last);
        // The time waited isn't reset here, so news that arrives after a long quiet spell is shown
        // without a further wait.
        if (!next) return;
        greeting.Last = *next;
        // While this flag is set, HasTimeForGreeting fails, which also brings the time waited back
        // to 0 in the next frame.
        contexts.ftue().isInterruptedByPlayer(true);
        ShowBubble(contexts.popup(), GetBubbleAlias(*next)).AddBubbleDuration(forever);
    });
    bubbles.On(
        "CloseNotificationBubbleOnCleanupSystem", contexts.cleanup(), {CleanupMatcher::Notifications()},
        [&](const CleanupEntity& gone) { CloseBubble(contexts.popup(), GetBubbleAlias(gone.notifications().Type)); });
    bubbles.On("HideNotificationBubblesInGameplaySystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        // Outside the lobby the bubbles of all types are closed, as nothing here records which of
        // them is open.
        if (IsIn(gameFlow, GameState::Lobby)) return;
        for (const NotificationType type : ValuesOf<NotificationType>())
            CloseBubble(contexts.popup(), GetBubbleAlias(type));
    });
}

/// Once, also if the game comes into another state in the same frame.
static void OnNewsOrState(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<ecs::Trigger> news,
                          std::function<void()> handler) {
    // The state triggers join the others in one rule. Two separate rules would run the handler
    // twice when both things happen in one frame.
    for (const ecs::Trigger& state : contexts.gameFlow().Triggers({GameFlowMatcher::GameState()}))
        news.push_back(state);
    // The handler gets no entity, since the triggers come from different contexts and the entity
    // could be of either kind.
    feature.Add<ecs::Rule>(std::move(name), std::move(news), false, [handler](ecs::Entity*) { handler(); });
}

static bool IsChallengeNew(ChallengeContext& challenge) {
    // The config is checked first because its entity is used without a null check. The response
    // below isn't checked, so callers must make sure that it exists.
    if (!challenge.hasChallengeConfig() || challenge.challengeConfigEntity()->isAcknowledged()) return false;
    const auto& section = challenge.challengeResponse().ChallengeResponse;
    return section && !section->Description.empty() && !section->Benchmarks.empty() && section->ExpiredIn != 0;
}

/// Until the player has seen the challenge, or it is over.
static void ChallengeNotificationFeature(ecs::Feature& notification, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    ChallengeContext& challenge = contexts.challenge();
    // The handlers copy this lambda, as the local one is gone when they run. What it refers to is
    // the context, which has to outlive them.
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
                        // A screen that is still downloading doesn't count as seen.
                        if (screen.openChallengeScreen().State == ChallengeScreenState::DownloadingResources || !isOn())
                            return;
                        // Notification and acknowledgement change only once the server has
                        // confirmed. After a failure both stay as they were, so the next opening
                        // of the screen asks again. The config is checked once more because it may
                        // have gone while the answer was under way.
                        AskAndWait(contexts, ChallengeAcknowledgedUpdateRequest(), [&](bool isDone) {
                            if (!isDone) return;
                            RemoveNotificationEntity(gameInfo, NotificationType::Challenge);
                            if (challenge.hasChallengeConfig()) challenge.challengeConfigEntity()->isAcknowledged(true);
                        });
                    });
    notification.On("ChallengeNotificationRemoveAfterChallengeTimerEndSystem", challenge,
                    {ChallengeMatcher::ChallengeTimer()}, [&](const ChallengeEntity& timer) {
                        // A remaining time of 1 still keeps the notification, and 0 removes it.
                        if (timer.challengeTimer().RemainingTime < 1)
                            RemoveNotificationEntity(gameInfo, NotificationType::Challenge);
                    });
}

/// The store that the player was last told of, over all starts of the game.
static std::optional<SpecialSaleNotificationStoreData> KnownStore(const IPlayerPrefsService& preferences) try {
    const std::string text = preferences.GetString(PlayerPrefsEnum::SpecialSaleNotificationData);
    return text.empty() ? std::nullopt : std::optional(ReadJson<SpecialSaleNotificationStoreData>(text));
} catch (const std::exception& failure) {
    // Data that can't be read counts as no known store, so the present store is treated as another
    // one.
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
        // The last field starts as false, so a record written from this value has yet to be
        // acknowledged.
        const SpecialSaleNotificationStoreData now{gameInfo.store().Id, gameInfo.store().IsSale, false};
        IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
        const auto last = KnownStore(preferences);
        const bool isAnother = !last || last->ID != now.ID;
        // For another store the first half decides, and the second, which needs a known store,
        // isn't evaluated. For the same store a sale stays news until it is acknowledged: known as
        // on sale but not acknowledged is news, acknowledged is not.
        const bool isNews = isAnother || (now.IsSale && !(last->IsSale && last->Aknowledged));
        SetNotification(gameInfo, NotificationType::SpecialSale, isNews && IsIn(contexts.gameFlow(), GameState::Lobby));
        // Writing on every update would wipe the acknowledgement, as the new record has none. When
        // a sale starts in a known store, that reset is wanted: an earlier visit then doesn't
        // count for the sale.
        if (isAnother || last->IsSale != now.IsSale) KnownStore(preferences, now);
    };

    OnNewsOrState(notification, "AddOrRemoveSpecialSaleNotificationSystem", contexts,
                  gameInfo.Triggers({GameInfoMatcher::Store()}), update);
    notification.On("SpecialSaleRemoveOnCoinsPopupOpenedSystem", gameInfo, {GameInfoMatcher::CoinsStoreOpened()}, [&] {
        RemoveNotificationEntity(gameInfo, NotificationType::SpecialSale);
        IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
        // Changes the stored record and keeps its id and sale flag. If nothing is stored, there is
        // nothing to acknowledge.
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
