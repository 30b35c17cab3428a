#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// Shows an item for each entity of a group. Items are made once from a template and used again, whatever they show;
/// each has an operation Updated(TEntity*), for which null is an empty place. Its file says so:
///
///     <XListView template="Item" root="Items"/>
template <class TEntity, class TItem>
class ComponentListView : public ReactiveViewBase {
public:
    /// Those shown now, in their order.
    const std::vector<TItem*>& Items() const { return _usingItems; }

protected:
    void Show(const ecs::GroupOf<TEntity>& group) {
        std::vector<TEntity*> entities;
        for (TEntity& entity : group.entities()) entities.push_back(&entity);
        entities = OnSort(std::move(entities));
        SetPoolSize(entities.size());
        for (std::size_t i = 0; i < entities.size(); ++i) _usingItems[i]->Updated(entities[i]);
    }

    /// Null leaves a place empty.
    virtual std::vector<TEntity*> OnSort(std::vector<TEntity*> entities) { return entities; }
    /// Called when it appears, not again while it stays.
    virtual void OnItemEnabled(TItem&) {}
    virtual void OnItemDisabled(TItem&) {}

    engine::Ref<engine::SceneObject> _itemTemplate, _itemsRoot;

private:
    void SetPoolSize(std::size_t size) {
        while (_itemsPool.size() < size) InstantiateItem();
        while (_usingItems.size() > size) {
            TItem& item = *_usingItems.back();
            _usingItems.pop_back();
            item.object().SetActive(false);
            OnItemDisabled(item);
        }
        while (_usingItems.size() < size) {
            TItem& item = *_itemsPool[_usingItems.size()];
            _usingItems.push_back(&item);
            item.object().SetActive(true);
            OnItemEnabled(item);
        }
    }

    void InstantiateItem() {
        engine::SceneObject& object = _itemTemplate->Copy(_itemsRoot.get());
        object.SetActive(false);
        _itemsPool.push_back(object.GetComponent<TItem>());
    }

    std::vector<TItem*> _itemsPool, _usingItems;
};

}  // namespace game
