#pragma once

#include <functional>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

/// A list of plain records, as long as it likes: every record has a place in the layout of its object, but only those
/// in sight have an item, a copy of the template. Without a scroll view above all are in sight.
///
///     _quests->InitScrollItems<QuestItemView>(quests);  // calls UpdateInfo(quest) of each item
class ScrollOptimizeView final : public Component, public LateFrameHook {
public:
    static const ComponentClass type;

    /// Items appear before this frame is drawn.
    template <class TItem, class TInfo>
    void InitScrollItems(std::vector<TInfo> infos) {
        const int count = static_cast<int>(infos.size());
        Init(count, [infos = std::move(infos)](SceneObject& item, int index) {
            item.GetComponent<TItem>()->UpdateInfo(infos[index]);
        });
    }

    int count() const { return static_cast<int>(_slots.size()); }
    /// The place of a record. Other things may stand between two.
    SceneObject& Holder(int index) const { return *_slots[index].place; }
    /// Null while it is out of sight.
    SceneObject* Item(int index) const { return _slots[index].item; }

    void OnLateFrame() override;

private:
    struct Slot {
        SceneObject* place;
        SceneObject* item = nullptr;
        /// As large as its item was last.
        Vector2 size;
    };

    void Init(int count, std::function<void(SceneObject& item, int index)> update);
    void Show(int index);
    void Hide(int index);

    Ref<SceneObject> _template;
    std::function<void(SceneObject& item, int index)> _update;
    std::vector<Slot> _slots;
    std::vector<SceneObject*> _pool;
};

}  // namespace engine
