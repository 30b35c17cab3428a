#pragma once

#include "ecs/Systems.h"
#include "ecs/Typed.h"
#include "platform/LoginType.h"

/// What signs a player in: the device itself for guests, or a service where the player has an account.
namespace game {

class Contexts;
class PluginsEntity;

/// Asks the provider of each RequestProfileLogin.
class ProviderRequestsFeature : public ecs::Feature {
public:
    explicit ProviderRequestsFeature(Contexts& contexts);
};

/// Turns the providers' flags into entities with LoggedInSocialProfile or LoggedInSocialProfileFailed.
class ProviderAnswersFeature : public ecs::Feature {
public:
    explicit ProviderAnswersFeature(Contexts& contexts);

private:
    using Flag = ecs::MatcherOf<PluginsEntity>;

    void AddService(Contexts& contexts, LoginType type, const Flag& loggedIn, const Flag& failedToLogIn);
};

}  // namespace game
