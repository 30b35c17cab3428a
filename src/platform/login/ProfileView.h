#pragma once

#include <string>

#include "app/ViewBase.h"
#include "engine/assets/Assets.h"
#include "engine/rx/Subscription.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct ProfileComponent;

/// An account that the player can go on with.
class ProfileView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    /// The current one is that of the last login.
    void Show(const ProfileComponent& profile, bool isCurrent);

private:
    void ShowAvatar(const std::string& url);

    engine::Ref<engine::Text> _title, _name, _level, _coins, _buttonText;
    engine::Ref<engine::Image> _avatar;
    engine::SpritePtr _defaultAvatar;
    engine::Subscription _loading;
};

}  // namespace game
