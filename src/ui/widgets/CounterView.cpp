/*
 * Switches a row of lights to match a count.
 */
#include "ui/widgets/CounterView.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass CounterView::type = engine::Describe<CounterView>("CounterView", {});

void CounterView::SetCount(int count) {
    int place = 0;
    // Children without objects take no place; a count of 1 or less lights nothing.
    for (engine::SceneObject* child : object().children())
        if (child->childCount() > 0) child->Child(0)->SetActive(++place < count);
}

}  // namespace game
