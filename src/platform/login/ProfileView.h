#pragma once

#include <string>

#include "app/ViewBase.h"

namespace engine {
class Text;
}

namespace game {

class UrlImage;
struct ProfileComponent;

/// An account that the player can go on with.
class ProfileView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    /// The current one is that of the last login.
    void Show(const ProfileComponent& profile, bool isCurrent);

private:
    engine::Ref<engine::Text> _title, _name, _level, _coins, _buttonText;
    engine::Ref<UrlImage> _avatar;
};

}  // namespace game
