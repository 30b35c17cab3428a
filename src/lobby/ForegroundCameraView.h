#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// Spares the drawing of its canvas while a blurred picture stands in front of it.
class ForegroundCameraView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override;
};

}  // namespace game
