#include <algorithm>

#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"

namespace game {

/// The light at the end of a progress bar. It fades where the bar begins and ends.
class ProgressEdge final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnCreated() override { _light = object().GetComponent<engine::CanvasGroup>(); }

    void OnLateFrame() override {
        constexpr float fade = .1f;
        const float share = object().parent()->transform().anchorMax().x;
        _light->alpha = std::clamp(std::min(share, 1 - share) / fade, 0.f, 1.f);
    }

    engine::Ref<engine::CanvasGroup> _light;
};

const engine::ComponentClass ProgressEdge::type = engine::Describe<ProgressEdge>("ProgressEdge");

}  // namespace game
