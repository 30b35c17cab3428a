#pragma once

#include "backend/hubs/SignalrManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "ecs/Systems.h"

namespace game {

/// A rule for what the server tells the player at any time, by the name of its message:
///
///     OnMessage<VaultProgressUpdate>(progress, contexts, "UpdateVaultProgress", [&](const auto& vault) { … });
template <class T>
void OnMessage(ecs::Feature& feature, Contexts& contexts, const std::string& message,
               std::function<void(const T&)> rule) {
    auto& heard = feature.Keep<engine::Subscription>();
    feature.AtStart("PlayerHubInputSystem", [&heard, &contexts, message, rule = std::move(rule)] {
        heard = contexts.dI().signalRManager()->playerHub.On<T>(message, rule);
    });
}

}  // namespace game
