#pragma once

#include <functional>

#include "engine/rx/Subscription.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace game {

/// A panel that explains something, or hands out what was won. Code makes it of a template, and its one button ends it.
/// One that only explains needs nothing but that button.
class UIView_InfoPanel final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void InitAsInfo(std::function<void()> confirm = {});
    /// What was won flies to its counter, ten pieces at most.
    void InitAsReward(int reward, engine::Transform& resourceCounter, engine::SpritePtr resource,
                      std::function<void()> confirm = {});

private:
    void Init(const engine::SpritePtr& header, const std::string& text, std::function<void()> confirm);

    engine::Ref<engine::Image> _header, _resourceView;
    engine::SpritePtr _regularHeader, _collectHeader;
    engine::Ref<engine::Button> _confirm;
    engine::Ref<engine::Text> _confirmText;
    /// With a ParticleMagnet.
    engine::Ref<engine::SceneObject> _resourceParticles;
    engine::Subscription _click;
};

}  // namespace game
