#pragma once

#include <functional>
#include <optional>
#include <string>

namespace game {

struct Share;

/// Somebody as a service knows them.
struct Identity {
    /// By which the game's server recognises the player. It is a secret: it is neither stored nor logged.
    std::string Token;
    std::string Name;
};

/// What the player's friends read, and who of them can be asked. The data come back with whoever follows the
/// invitation.
struct Invitation {
    std::string Message, Title, Filter, Data;
};

/// What the game needs of a service where players have accounts. To connect a real one takes a class like
/// PracticeAccounts.
class IIdentityProvider {
public:
    using Callback = std::function<void(const std::optional<Identity>&)>;

    virtual ~IIdentityProvider() = default;
    virtual bool isAvailable() const = 0;
    /// Who has signed in there, perhaps in an earlier run.
    virtual std::optional<Identity> Current() const = 0;
    /// Asks the service whether that still holds, and forgets who may no longer sign in. Without an answer it holds.
    virtual void Recall(Callback callback) = 0;
    /// Asks the player; empty when they decline, or when the service can't be reached.
    virtual void SignIn(Callback callback) = 0;
    virtual void SignOut() = 0;

    /// Lets the player ask friends from there into the game, and tells which, by their ids between commas.
    virtual void Invite(const Invitation& invitation, std::function<void(const std::string& friends)> callback) = 0;
    /// Where the player's friends see it.
    virtual void Post(const Share& share) = 0;
};

}  // namespace game
