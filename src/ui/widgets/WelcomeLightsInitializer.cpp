#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace game {
namespace {

/// Of a row of lamps every other one begins dark, so that they take turns.
class WelcomeLightsInitializer final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnEnabled() override {
        for (int i = 0; i < object().childCount(); ++i)
            object().Child(i)->GetComponent<engine::Animator>()->SetBool("Off", i % 2 == 0);
    }
};

const engine::ComponentClass WelcomeLightsInitializer::type =
    engine::Describe<WelcomeLightsInitializer>("WelcomeLightsInitializer");

}  // namespace
}  // namespace game
