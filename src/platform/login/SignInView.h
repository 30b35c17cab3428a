#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"

namespace game {

/// Where the player chooses what to sign in with. Only what can be had here is offered.
class SignInView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &SignInView::CheckVisibility};
    DataGroup<GameFlowEntity, ShowSignInComponent> IsWanted{*this, &SignInView::CheckVisibility,
                                                            ecs::GroupEvent::AddedOrRemoved};
    DataGroup<PluginsEntity, FacebookInitializedComponent> Facebook{*this, &SignInView::CheckVisibility};
    DataGroup<PluginsEntity, applecomponents::AppleInitializedComponent> Apple{*this, &SignInView::CheckVisibility};

private:
    void CheckVisibility();

    engine::Ref<engine::SceneObject> _container, _facebookSignInButton, _appleSignInButton;
};

}  // namespace game
