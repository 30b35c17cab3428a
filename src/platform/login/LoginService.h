#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/LoginType.h"

namespace game {

class Contexts;
class IPlayerPrefsService;

/// Every login begins here. It becomes a RequestProfileLogin entity for each provider; when all have answered, the
/// game signs in at the server.
class LoginService {
public:
    explicit LoginService(Contexts& contexts) : _contexts(contexts) {}

    /// What the next start shall sign in with, whatever it would do otherwise.
    std::optional<LoginType> preferredLoginType() const;
    void preferredLoginType(std::optional<LoginType> type);
    /// What the player signed in with last.
    std::vector<LoginType> activeProfiles() const;
    void activeProfiles(const std::vector<LoginType>& profiles);

    /// As the server allows.
    void SetAllowedLoginTypes(std::vector<LoginType> types) { _allowedLoginTypes = std::move(types); }
    /// With force a provider asks the player, even if it could do without.
    void InitiateLogin(const std::vector<LoginType>& platforms, bool force = false);
    void LogOut(LoginType profile, bool triggerRestart);
    /// Logs out of all others.
    void KeepProfiles(const std::vector<LoginType>& profiles);
    /// One of the accounts that the server has offered.
    void ChooseAccount(const std::string& userId);

    /// Whether the player is signed in with it.
    bool HasProfile(LoginType type) const;

private:
    IPlayerPrefsService& preferences() const;

    Contexts& _contexts;
    std::vector<LoginType> _allowedLoginTypes;
};

/// "Guest,Facebook", for the log.
std::string ToText(const std::vector<LoginType>& types);

}  // namespace game
