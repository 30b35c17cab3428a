#include <algorithm>

#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"

namespace game {

/// The light at the end of a progress bar. It fades where the bar begins and ends.
class ProgressEdge final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnCreated() override {
        _bar = object().GetComponentInParent<engine::Slider>();
        _light = object().GetComponent<engine::CanvasGroup>();
    }

    void OnLateFrame() override {
        constexpr float fade = .1f;
        if (_bar->largest() <= _bar->smallest()) return;
        const float share = (_bar->value() - _bar->smallest()) / (_bar->largest() - _bar->smallest());
        _light->alpha = std::clamp(std::min(share, 1 - share) / fade, 0.f, 1.f);
    }

    engine::Ref<engine::Slider> _bar;
    engine::Ref<engine::CanvasGroup> _light;
};

const engine::ComponentClass ProgressEdge::type = engine::Describe<ProgressEdge>("ProgressEdge");

}  // namespace game
