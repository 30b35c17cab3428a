/*
 * Plays nine evenings in a row against one set of preferences and checks on which of them the
 * lobby tells of the store. Contexts and systems are made anew for each evening, so the
 * preferences have to carry over what the player knows already.
 */
#include "Preferences.h"
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/Stepped.h"
#include "gameinfo/Notifications.h"

namespace game {

FeatureRules LobbyNotificationsFeature;

TEST(NotificationTests, TheStoreIsNewsUntilThePlayerHasLookedIn) {
    // Lent to the contexts by pointer, so it has to outlive them.
    Preferences preferences;
    // A store without a sale is news once. A sale stays news until the player looks in, and its
    // end makes room for the next: the seventh evening is news although the fifth, with a sale in
    // the same store, isn't.
    const struct {
        int store;
        bool isSale, looksIn;
        /// The lobby tells of it, before the player looks in.
        bool isNews;
    } evenings[] = {
        {1, false, false, true},                                                    // for whoever has never been here
        {1, false, false, false}, {1, true, false, true},                           // a sale begins,
        {1, true, true, true},                                                      // waits,
        {1, true, false, false},  {1, false, false, false}, {1, true, true, true},  // and another comes
        {2, false, true, true},   {2, false, false, false},
    };
    for (const auto& evening : evenings) {
        Contexts contexts;
        contexts.dI().ReplacePlayerPrefsHolder(&preferences);
        GameInfoContext& gameInfo = contexts.gameInfo();
        auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        config->Ftrs->GlimmerbrookStore.E = true;
        gameInfo.ReplaceConfig(config);
        ecs::Feature systems;
        systems.Add(LobbyNotificationsFeature, contexts);
        const auto isTold = [&] {
            systems.Execute();
            return IsNotificationAlreadyExist(gameInfo, NotificationType::SpecialSale);
        };

        gameInfo.Put(StoreComponent{.Id = evening.store, .IsSale = evening.isSale});
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        EXPECT_EQ(isTold(), evening.isNews) << "store " << evening.store << " at " << (&evening - evenings);
        if (!evening.looksIn) continue;
        // Opening the store has to take the news away within the same evening.
        gameInfo.CreateEntity().isCoinsStoreOpened(true);
        EXPECT_FALSE(isTold());
    }
}

}  // namespace game
