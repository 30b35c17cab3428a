#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Graphic;
}

namespace game {

/// A picture that lights up and goes out softly: pips, rings and marks. It is switched off as long as it is dark, and
/// dark once nobody can see it.
class Light final : public engine::Component, public engine::AnimationHook {
public:
    static const engine::ComponentClass type;

    /// 0 is dark.
    void Shine(float strength);
    bool isShining() const { return _strength > 0; }

    void OnAnimate() override;

private:
    void OnEnabled() override;
    void OnDisabled() override { _strength = 0; }
    engine::Graphic& picture() const;

    float _strength = 0;
};

}  // namespace game
