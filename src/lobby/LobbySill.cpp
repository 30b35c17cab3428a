#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"

namespace game {
namespace {

/// The boards step back while something lies on the sill. In a lobby that is entered they have done so.
class LobbySill final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

    void OnLateFrame() override { Stage().SetBool("Sill", isLaid()); }

private:
    void OnEnabled() override {
        OnLateFrame();
        if (isLaid()) Stage().Play("Laid");
    }

    engine::Animator& Stage() { return *object().GetComponent<engine::Animator>(); }
    bool isLaid() const {
        return std::ranges::any_of(_sill->children(), [](const engine::SceneObject* place) {
            return place->activeSelf() && std::ranges::any_of(place->children(), &engine::SceneObject::activeSelf);
        });
    }

    engine::Ref<engine::SceneObject> _sill;
};

const engine::ComponentClass LobbySill::type = engine::Describe<LobbySill>("LobbySill", {{"sill", &LobbySill::_sill}});

}  // namespace
}  // namespace game
