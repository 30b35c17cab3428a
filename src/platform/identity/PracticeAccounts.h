#pragma once

#include "platform/LoginType.h"
#include "platform/identity/IIdentityProvider.h"

namespace game {

class Contexts;

/// Stands for a service that can't be reached here: the practice server has a few people, and the player says who of
/// them to be. Their ids are their tokens, so there is no secret to keep.
class PracticeAccounts final : public IIdentityProvider {
public:
    PracticeAccounts(Contexts& contexts, LoginType type) : _contexts(contexts), _type(type) {}

    bool isAvailable() const override;
    std::optional<Identity> Current() const override;
    void Recall(Callback callback) override;
    void SignIn(Callback callback) override;
    void SignOut() override;
    void Invite(const Invitation& invitation, std::function<void(const std::string& friends)> callback) override;
    void Post(const Share& share) override;

private:
    std::string Key(const char* what) const;

    Contexts& _contexts;
    const LoginType _type;
};

}  // namespace game
