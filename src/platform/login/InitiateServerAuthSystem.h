#pragma once

#include <string>
#include <vector>

#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"
#include "platform/LoginType.h"

namespace game {

class Contexts;
class PluginsEntity;
struct Login;
struct Profile;
struct ProfileData;

/// Signs in at the server when every provider has answered, or when the player has chosen one of several accounts.
class InitiateServerAuthSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit InitiateServerAuthSystem(Contexts& contexts);

private:
    bool Filter(PluginsEntity&) override { return true; }
    void Execute(const Entities&) override;

    bool IsSignedInWith(const std::vector<LoginType>& types) const;
    void LogInAsGuest();
    void LogInWithProfiles(const std::vector<LoginType>& types);
    /// The last login, if the game has only started over since.
    std::shared_ptr<Login> StoredLogin(const std::vector<LoginType>& types) const;
    void SendProfiles(std::vector<Profile> profiles);
    void OfferAccounts(const std::vector<ProfileData>& accounts);
    void OnProfilesRefused(const std::string& message);
    void OnNoAnswer(std::exception_ptr failure);

    void Succeed(std::shared_ptr<Login> login);
    void Fail(const std::string& message);

    Contexts& _contexts;
    engine::Subscription _patience, _answer;
};

}  // namespace game
