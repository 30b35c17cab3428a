#pragma once

#include "app/ReactiveViewBase.h"

namespace engine {
class Image;
}

namespace game {

/// The cube lies with the side that may double next, in the middle before the first double. It is pale while nobody
/// can.
class DoublingCubeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void Update();

    engine::Ref<engine::Image> _cube;
    float _reach = 300;
};

}  // namespace game
