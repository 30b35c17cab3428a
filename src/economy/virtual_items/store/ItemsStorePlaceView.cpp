/*
 * Keeps a store button and its badge in step with the item data, and turns a click on the button,
 * in either of two views, into the same toggle. The sorted list decides whether the button is
 * there, and the marks of new items decide the badge and its number. Both are only read here.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/store/ItemActions.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/PlayerProfileView.h"
#include "views/TopBarPanelView.h"

namespace game {
namespace {

/// The way to the store of items, with the number of new ones: in the top bar, and on the player's panel in a match.
class ItemsStorePlaceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // An empty list hides the button, so it doesn't lead into an empty drawer.
    void UpdatedItems() { _store->SetActive(!Items->SortedItems.empty()); }
    void UpdatedNewItems() {
        const int count = C().virtualItems().GetGroup(VirtualItemsMatcher::NewVirtualItem()).count();
        // With three marks the badge reads 3. At zero it is hidden, though the text is still set.
        _badge->SetActive(count > 0);
        _count->text(std::to_string(count));
    }

    DataGroup<VirtualItemsEntity, SortedItemsToShowComponent> Items{*this, &ItemsStorePlaceView::UpdatedItems};
    // Removal has to count as well: acknowledging new items destroys their marks, and the number
    // must fall then.
    DataGroup<VirtualItemsEntity, NewVirtualItemComponent> NewItems{*this, &ItemsStorePlaceView::UpdatedNewItems,
                                                                    AddedOrRemoved};

    engine::Ref<engine::SceneObject> _store, _badge;
    engine::Ref<engine::Text> _count;
};

const engine::ComponentClass ItemsStorePlaceView::type =
    engine::Describe<ItemsStorePlaceView>("ItemsStorePlaceView",
                                          {{"store", &ItemsStorePlaceView::_store},
                                           {"badge", &ItemsStorePlaceView::_badge},
                                           {"count", &ItemsStorePlaceView::_count}},
                                          {}, &ReactiveViewBase::type);

const ViewInput inMatch(ViewsLookup::PlayerProfileViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::PlayerProfileView::StoreButton, [&] { ToggleItemsStore(contexts); });
});

const ViewInput inTopBar(ViewsLookup::TopBarPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TopBarPanelView::ItemsStoreButton, [&] { ToggleItemsStore(contexts); });
});

}  // namespace
}  // namespace game
