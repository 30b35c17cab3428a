#include <algorithm>

#include "ui/input/HandleViewInputSystem.h"

namespace game {

/// What the elements of all views are for.
void InputFeature(ecs::Feature& inputs, Contexts& contexts) {
    std::vector<const ViewInput*> all = ViewInput::all();
    std::ranges::sort(all, {}, &ViewInput::view);
    for (const ViewInput* input : all)
        input->describe(contexts, inputs.Add<HandleViewInputSystem>(contexts, input->view));
}

}  // namespace game
