/*
 * Gives each record a lasting holder, and lends items to the holders in sight. Init matches the
 * number of holders to the records and refreshes the items already lent; the late frame then hides
 * and shows the rest. Hidden items wait in a pool and are reused before the template is copied
 * again, so an item can carry one record after another and its update has to set all that differs.
 */
#include "engine/ui/ScrollOptimizeView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/ScrollView.h"

namespace engine {

const ComponentClass ScrollOptimizeView::type =
    Describe<ScrollOptimizeView>("ScrollOptimizeView", {{"template", &ScrollOptimizeView::_template}});

void ScrollOptimizeView::Init(int count, std::function<void(SceneObject& item, int index)> update) {
    _update = std::move(update);
    // Hide comes first: it moves the item out of the holder and into the pool before the holder is
    // destroyed.
    while (this->count() > count) {
        Hide(this->count() - 1);
        _slots.back().place->Destroy();
        _slots.pop_back();
    }
    while (this->count() < count) {
        SceneObject& place = SceneObject::Create("Holder", &object());
        place.transform().size(_template->transform().size());
        _slots.push_back({&place, nullptr, place.transform().size()});
    }
    // Show returns early for a slot that has an item, so these would otherwise keep their old
    // records.
    for (int i = 0; i < count; ++i)
        if (_slots[i].item) _update(*_slots[i].item, i);
}

void ScrollOptimizeView::Show(int index) {
    Slot& slot = _slots[index];
    if (slot.item) return;
    if (_pool.empty()) {
        slot.item = &_template->Copy(slot.place);
    } else {
        slot.item = _pool.back();
        _pool.pop_back();
        slot.item->parent(slot.place);
    }
    slot.item->SetActive(true);
    _update(*slot.item, index);
}

void ScrollOptimizeView::Hide(int index) {
    SceneObject* item = std::exchange(_slots[index].item, nullptr);
    if (!item) return;
    item->SetActive(false);
    item->parent(_template->parent());
    _pool.push_back(item);
}

static bool Overlap(const Rectangle& a, const Rectangle& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top();
}

void ScrollOptimizeView::OnLateFrame() {
    const auto* scroll = object().GetComponentInParent<ScrollView>();
    const auto isInSight = [scroll](const Slot& slot) {
        if (!scroll) return true;
        // The view may still move in this frame.
        const Rectangle place = slot.place->transform().worldRectangle();
        // The place is doubled about its middle: one 100 high counts as in sight until it is 50
        // beyond the view.
        return Overlap(scroll->transform().worldRectangle(),
                       {place.x - place.width / 2, place.y - place.height / 2, 2 * place.width, 2 * place.height});
    };
    // Those that leave make room for those that come.
    for (int i = 0; i < count(); ++i)
        if (!isInSight(_slots[i])) Hide(i);
    for (int i = 0; i < count(); ++i) {
        if (!isInSight(_slots[i])) continue;
        Show(i);
        const Vector2 size = _slots[i].item->transform().size();
        // The holder takes on its item's size and keeps it when the item leaves, so the layout
        // doesn't shift. It is written only on a change.
        if (std::exchange(_slots[i].size, size) != size) _slots[i].place->transform().size(size);
    }
}

}  // namespace engine
