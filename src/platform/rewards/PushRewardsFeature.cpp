/*
 * Tells the notification service who the player is and keeps four attributes up to date: name,
 * level, wallet and average bet. Identification follows the config. Each attribute goes through
 * Attribute, which sends it once both the registration and the data are there, whichever comes
 * first, and again when the data changes.
 */
#include "app/Features.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "platform/notifications/INotificationService.h"

namespace game {

/// A name that was made up for the player says nothing to anybody.
static std::string NameOf(const PlayerDataEntity& player) {
    const std::string& name = player.name().Value;
    // A name holding the player's own id counts as made up, such as Guest4711 for id 4711.
    const bool isMadeUp =
        name.find(std::to_string(player.id().Value)) != name.npos || name.find("Apple New") != name.npos;
    return isMadeUp ? "Vudoriruro vezod" : name;
}

/// Told when the player has answered the device, and again at each change.
static void Attribute(ecs::Feature& rewards, Contexts& contexts, std::string name,
                      const ecs::MatcherOf<PlayerDataEntity>& value,
                      std::function<void(INotificationService& service)> tell) {
    // Shared by both systems below, since either event may be the later one. The group check also
    // makes sure that tell finds the components it reads.
    const auto tellIfRegistered = [&contexts, value, tell = std::move(tell)] {
        if (contexts.plugins().isPushNotificationsRegistered() && contexts.playerData().GetGroup(value).count() > 0)
            tell(*contexts.plugins().notificationService());
    };
    rewards.On(name + "OnValueUpdateSystem", contexts.playerData(), {value}, tellIfRegistered);
    rewards.On(name + "OnNotificationsInitSystem", contexts.plugins(), {PluginsMatcher::PushNotificationsRegistered()},
               tellIfRegistered);
}

/// Presents by message go to players by what they are like.
void PushRewardsFeature(ecs::Feature& rewards, Contexts& contexts) {
    using Is = PlayerDataMatcher;
    PlayerDataContext& player = contexts.playerData();

    OnConfig(rewards, "PushRewardsIdentifyUserSystem", contexts, [&](const ConfigSignature&) {
        // The config may come where there is no service, so the pointer is checked here; the
        // attributes rely on the registration instead.
        if (INotificationService* service = contexts.plugins().notificationService()) service->IdentifyUser();
    });
    Attribute(rewards, contexts, "PushRewardsSetNickName", Is::AllOf({Is::Id(), Is::Name()}),
              [&](auto& service) { service.SetStringAttribute("player_name", NameOf(PlayerProfile(player))); });
    Attribute(rewards, contexts, "PushRewardsSetLevel", Is::AllOf({Is::Id(), Is::Level()}),
              [&](auto& service) { service.SetNumericAttribute("player_level", PlayerProfile(player).level().Value); });
    Attribute(rewards, contexts, "PushRewardsSetWallet", Is::AllOf({Is::Id(), Is::Wallet()}),
              [&](auto& service) { service.SetNumericAttribute("player_wallet", static_cast<double>(Coins(player))); });
    // Read from the context itself rather than the player's profile, so no id is asked for.
    Attribute(rewards, contexts, "PushRewardsSetAvgBet", Is::BetInfo(), [&](auto& service) {
        service.SetNumericAttribute("player_avg_bet", static_cast<double>(player.betInfo().AverageBet));
    });
}

}  // namespace game
