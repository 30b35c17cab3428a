/*
 * Assembles the rules that fill and maintain the game info context. Three small ones are defined
 * here: they create the entity for player data, ask for the contact address once a configuration
 * is there, and register the cleanup. The others are only declared here, and GameInfoFeatures
 * hands them all to AddFeatures in one list.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/GetContactUsURL.h"
#include "contexts/GameFlow.h"
#include "gameinfo/OnConfig.h"

namespace game {

/// Matchmaking puts the opponent there.
static void InitGameInfoFeature(ecs::Feature& start, Contexts& contexts) {
    // The entity exists from the start, but its data is null at first, so readers have to test it.
    start.AtStart("InitGameInfoSystem", [&] { contexts.gameInfo().CreateEntity().AddPlayerData(nullptr); });
}

static void SettingsFeature(ecs::Feature& settings, Contexts& contexts) {
    // Holds the subscription beyond this function, since the callback below assigns to it later.
    auto& question = settings.Keep<engine::Subscription>();
    OnConfig(settings, "SettingsGetContactUsUrlSystem", contexts, [&](const ConfigSignature&) {
        // A later configuration asks again, and its subscription takes the place of the earlier
        // one.
        question = AskPatiently(contexts, GetContactUsURL(), [&](const ContactUsUrl& answer) {
            contexts.gameFlow().ReplaceSettingsContactUs(answer.URL);
        });
    });
}

static void GameInfoCleanupFeature(ecs::Feature& cleanup, Contexts& contexts) {
    // Picks entities by the ReadyToDestroy component, in this context only.
    cleanup.Add<ecs::NextFrameCleanupSystem>(contexts.gameInfo(), GameInfoMatcher::ReadyToDestroy());
}

// FeatureRules is a function type, so this declares functions and not variables. Each needs a
// definition that takes the feature and the contexts, or the program won't link.
FeatureRules HoldConnectionFeature, SignalRInfoFeature, GameConfigFeature, LevelInfosFeature, PlayerInfoFeature,
    WalletFeature, ExperienceFeature, PlayerDetailsFeature, PingBackendFeature, UserCoinsFeature,
    LevelsLockUpdatingFeature, VirtualItemsStoreFeature, StoreFeature, SpecialSaleFeature, SpinWheelFeature,
    PurchaseFeature, PreloaderFeature, AnnouncementsFeature, FBAnalyticFeature, VaultFeature, QuestNotificationFeature,
    LobbyNotificationsFeature;

/// Everything that the game knows of the player, the boards and the server's configuration.
void GameInfoFeatures(ecs::Feature& gameInfo, Contexts& contexts) {
    // A declaration above isn't enough: a feature that is missing from this list isn't added.
    AddFeatures(gameInfo, contexts,
                {
                    InitGameInfoFeature,       HoldConnectionFeature, SignalRInfoFeature,     GameConfigFeature,
                    LevelInfosFeature,         PlayerInfoFeature,     WalletFeature,          ExperienceFeature,
                    PlayerDetailsFeature,      PingBackendFeature,    UserCoinsFeature,       LevelsLockUpdatingFeature,
                    VirtualItemsStoreFeature,  StoreFeature,          SpecialSaleFeature,     SpinWheelFeature,
                    PurchaseFeature,           SettingsFeature,       PreloaderFeature,       AnnouncementsFeature,
                    FBAnalyticFeature,         VaultFeature,          GameInfoCleanupFeature, QuestNotificationFeature,
                    LobbyNotificationsFeature,
                });
}

}  // namespace game
