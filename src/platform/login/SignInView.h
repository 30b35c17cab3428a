#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// Where the player chooses what to sign in with. Only what can be had here is offered.
class SignInView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void CheckVisibility();

    engine::Ref<engine::SceneObject> _container, _facebookSignInButton, _appleSignInButton;
};

}  // namespace game
