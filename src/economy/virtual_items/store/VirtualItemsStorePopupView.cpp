/*
 * Draws the store as one strip of items, divided by headings into categories, and keeps tabs and
 * strip in step both ways. A tap on a tab writes the selected category to the shared context, and
 * the strip glides there; scrolling works out which category is in front and lights its tab.
 * Either way the category in front is published, and new items are acknowledged from that. The
 * strip is filled again when the sorted items or the icons change. A tap on an item closes the
 * drawer first and then goes to the item actions.
 */
#include <cmath>
#include <set>

#include "app/DataGroup.h"
#include "app/DesignPlatformManager.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "economy/virtual_items/store/ItemActions.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollOptimizeView.h"
#include "engine/ui/ScrollSnap.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/VirtualItemsStoreListViewItemView.h"
#include "views/VirtualItemsStorePopupView.h"
#include "views/VirtualItemsStoreTabView.h"

namespace game {
namespace {

using ObjectRef = engine::Ref<engine::SceneObject>;
using TextRef = engine::Ref<engine::Text>;

// What one card needs, gathered from the sorted list, the catalogue, the loaded icons and the ids
// of new items.
struct InventoryItemInfo {
    StoreItemInfo item;
    Categories category;
    int neededLevel;
    bool isNew;
    /// Null while it loads.
    engine::SpritePtr icon;
};

/// A thing in the drawer; its ViewId is the item's id.
class VirtualItemsStoreListViewItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    // Sets both sides of each choice, so a card that is filled again keeps nothing of what it
    // showed before.
    void UpdateInfo(const InventoryItemInfo& info) {
        const StoreItemInfo& item = info.item;
        ViewId = std::to_string(item.Id);
        _name->text(item.Name);
        _count->text(ToUsesFormat(item.Counter));
        // Rounded in the same way as in BuyItem, so the amount formatted here is the amount
        // checked there.
        _price->text(ToPriceFormat(std::llround(item.Price), 9999));
        _neededLevel->text(Format("Level {0}", info.neededLevel));
        _counter->SetActive(!item.IsPermanent);
        _endless->SetActive(item.IsPermanent);
        _loading->object().SetActive(!info.icon);
        // Needs a sprite at the index of each category that can be listed.
        _loading->sprite(_kinds[static_cast<int>(info.category)]);
        for (const auto& picture : _pictures) {
            picture->enabled(info.icon != nullptr);
            picture->sprite(info.icon);
        }
        // New isn't passed to the animator as a state: such an item is drawn as equipped or ready
        // to use, and its newness shows through Notification. A new item in use becomes Equipped,
        // while a locked one stays Locked.
        const ItemState usable = item.IsInUse ? ItemState::Equipped : ItemState::ReadyToUse;
        auto& animator = *object().GetComponent<engine::Animator>();
        animator.SetInt("ItemState", static_cast<int>(item.State == ItemState::New ? usable : item.State));
        animator.SetBool("Notification", info.isNew);
    }

private:
    TextRef _name, _count, _price, _neededLevel;
    ObjectRef _counter, _endless;
    engine::Ref<engine::Image> _loading;
    /// Of a locked one only the shadow shows.
    std::vector<engine::Ref<engine::Image>> _pictures;
    /// What stands in for a picture, in the order of Categories.
    std::vector<engine::SpritePtr> _kinds;
};

/// Where another kind of things begins.
class TextSeparatorView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Initialize(Categories category) {
        // Indexed by the value of the category, so the names have to follow the order of the enum,
        // and a category beyond the four has no name here.
        static constexpr const char* names[] = {"Dice", "Shakers", "Mascots", "Blessings"};
        _name->text(names[static_cast<int>(category)]);
    }

private:
    TextRef _name;
};

/// Leads to a kind of things, and tells how many of them the player has.
class VirtualItemsStoreTabView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    Categories category() const { return _category; }
    void Light() { object().GetComponent<engine::Toggle>()->isOn(true); }

private:
    void UpdatedItems() {
        const auto found = Items->SortedItems.find(_category);
        // A tab without items is hidden, and returns when its category gets some.
        object().SetActive(found != Items->SortedItems.end());
        if (found == Items->SortedItems.end()) return;
        // Relies on the order of ItemState: values from ReadyToUse upwards count as owned. With 3
        // owned out of 7 the label reads 3/7.
        const auto isOwned = [](const StoreItemInfo& item) { return item.State >= ItemState::ReadyToUse; };
        const std::string count =
            Format("{0}/{1}", std::ranges::count_if(found->second, isOwned), found->second.size());
        for (const TextRef& label : _counts) label->text(count);
    }

    DataGroup<VirtualItemsEntity, SortedItemsToShowComponent> Items{*this, &VirtualItemsStoreTabView::UpdatedItems};

    Categories _category{};
    std::vector<TextRef> _counts;
};

/// A long drawer with one strip of things. The tab of the kind in front is lit.
class VirtualItemsStorePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::VirtualItemsStore; }

    /// A tap beside the drawer.
    void Close() { ClosePopup(C().popup(), GetPopupAlias(), *this); }

private:
    void ViewEnable() override {
        _events += _scroll->changed([this](engine::Vector2) { UpdateCurrentCategory(); });
        // Fingers need none.
        _snap->hasButtons = DesignPlatformManager::IsWeb();
        // When the snap reports its choice the tab stops leading, and scrolling decides again
        // which category is in front.
        _events += _snap->chosen([this](int) { _isLed = false; });
    }
    void ViewDisable() override {
        _events.End();
        // The choice of a tab belongs to this opening of the drawer and must not stay behind in
        // the shared context.
        if (Selected) C().virtualItems().RemoveSelectedInventoryCategory();
    }

    void UpdatedItems() {
        // An arriving icon calls this too, possibly before there is a list.
        if (!Items) return;
        // They are new for as long as the drawer is open.
        for (const VirtualItemsEntity& mark :
             C().virtualItems().GetGroup(VirtualItemsMatcher::NewVirtualItem()).entities())
            _newItems.insert(mark.newVirtualItem().Id);
        // Filled in the order of the map. ArrangeStrip walks the same map in the same way, and its
        // holder numbers fit the items only because of that.
        std::vector<InventoryItemInfo> infos;
        for (const auto& [category, items] : Items->SortedItems)
            for (const StoreItemInfo& item : items) {
                const VirtualItemComponent* known = FindVirtualItem(C().gameInfo(), item.Id);
                const VirtualStoreItemResourceComponent* icon = FindItemIcon(C().gameResources(), item.Id);
                // An item the catalogue doesn't know gets level 0, and one without an icon a null
                // sprite, which the card draws as loading.
                infos.push_back({item, category, known ? known->MinXpLevel : 0, _newItems.contains(item.Id),
                                 icon ? icon->Icon : nullptr});
            }
        // Has to come before ArrangeStrip, which moves the holders of these items.
        _strip->InitScrollItems<VirtualItemsStoreListViewItemView>(std::move(infos));
        ArrangeStrip();
        // Picks the first category only while none is in front, so a later filling, such as after
        // an icon came in, doesn't move the player to another tab.
        if (!_category && !Items->SortedItems.empty()) ActiveCategoryTab(Items->SortedItems.begin()->first);
    }

    void ArrangeStrip() {
        // Hidden first and shown again one by one, so the heading of a category that has become
        // empty disappears.
        for (const auto& [category, separator] : _separators) separator->object().SetActive(false);
        // place counts everything in the strip, number only the item holders. With 2 dice and 1
        // mascot the headings take places 0 and 3, holders 0 and 1 take places 1 and 2, and holder
        // 2 takes place 4.
        int place = 0, number = 0;
        for (const auto& [category, items] : Items->SortedItems) {
            engine::SceneObject& separator = GetSeparator(category).object();
            separator.SetActive(true);
            separator.siblingIndex(place++);
            for (std::size_t i = 0; i < items.size(); ++i) _strip->Holder(number++).siblingIndex(place++);
        }
    }

    TextSeparatorView& GetSeparator(Categories category) {
        // A reference into the map: a missing entry starts as null, and the copy made below is
        // stored under its category for the next call.
        TextSeparatorView*& separator = _separators[category];
        if (!separator) {
            separator = _separatorTemplate->Copy(&_strip->object()).GetComponent<TextSeparatorView>();
            separator->Initialize(category);
        }
        return *separator;
    }

    void UpdatedSelected() {
        const auto found = _separators.find(Selected->Value);
        // A category that was never listed has no heading to glide to.
        if (found == _separators.end()) return;
        // The heading's place among its siblings serves as the target, so ArrangeStrip must have
        // numbered the strip before.
        _snap->GlideTo(found->second->object().siblingIndex());
        // While this is set, the glide doesn't light the tabs it passes on its way.
        _isLed = true;
        ActiveCategoryTab(Selected->Value);
    }

    /// A kind is in front when its beginning has passed the mark, and the last one also when the strip is at its end.
    void UpdateCurrentCategory() {
        // Movement led by a tab is ignored, unless the player takes hold of the strip.
        if ((_isLed && !_snap->isHeld()) || !Items || Items->SortedItems.empty()) return;
        // A strip that fits its window whole is never at its end; otherwise its last category
        // would be lit from the start.
        const bool isAtEnd = _scroll->visibleShare().x < 1 && _scroll->normalizedPosition().x > .999f;
        Categories current = Items->SortedItems.begin()->first;
        // Each heading left of the indicator overwrites the one before, so the last to pass wins:
        // with headings at 10, 40 and 90 and the indicator at 50 it is the second. At the end of
        // the strip the test holds each time, which leaves the last category. The headings must
        // have been made by ArrangeStrip.
        for (const auto& [category, items] : Items->SortedItems)
            if (isAtEnd || _separators[category]->transform().position().x < _indicator->transform().position().x)
                current = category;
        ActiveCategoryTab(current);
    }

    void ActiveCategoryTab(Categories category) {
        // Stores the new category and compares the old one in a single step. Without the return,
        // each movement of the strip would publish the same category again.
        if (std::exchange(_category, category) == category) return;
        for (const auto& tab : _tabs)
            if (tab->category() == category) tab->Light();
        C().virtualItems().ReplaceCurrentInventoryCategory(category);
    }

    DataGroup<VirtualItemsEntity, SortedItemsToShowComponent> Items{*this, &VirtualItemsStorePopupView::UpdatedItems};
    DataGroup<GameResourcesEntity, VirtualStoreItemResourceComponent> Icons{*this,
                                                                            &VirtualItemsStorePopupView::UpdatedItems};
    DataGroup<VirtualItemsEntity, SelectedInventoryCategoryComponent> Selected{
        *this, &VirtualItemsStorePopupView::UpdatedSelected};

    engine::Ref<engine::ScrollView> _scroll;
    engine::Ref<engine::ScrollSnap> _snap;
    engine::Ref<engine::ScrollOptimizeView> _strip;
    ObjectRef _separatorTemplate, _indicator;
    std::vector<engine::Ref<VirtualItemsStoreTabView>> _tabs;

    // Made when a category is first met, and kept while hidden.
    std::map<Categories, TextSeparatorView*> _separators;
    // Ids stay here after their marks are destroyed, which an acknowledgement does while the
    // player may still be looking at the items.
    std::set<int> _newItems;
    // Empty until a category has come to the front for the first time.
    std::optional<Categories> _category;
    /// A tab leads the strip, and not the other way round.
    bool _isLed = false;
    engine::Subscriptions _events;
};

const engine::ComponentClass VirtualItemsStoreListViewItemView::type =
    engine::Describe<VirtualItemsStoreListViewItemView>(
        "VirtualItemsStoreListViewItemView",
        {{"item-name", &VirtualItemsStoreListViewItemView::_name},
         {"count", &VirtualItemsStoreListViewItemView::_count},
         {"price", &VirtualItemsStoreListViewItemView::_price},
         {"needed-level", &VirtualItemsStoreListViewItemView::_neededLevel},
         {"counter", &VirtualItemsStoreListViewItemView::_counter},
         {"endless", &VirtualItemsStoreListViewItemView::_endless},
         {"pictures", &VirtualItemsStoreListViewItemView::_pictures},
         {"loading", &VirtualItemsStoreListViewItemView::_loading},
         {"kinds", &VirtualItemsStoreListViewItemView::_kinds}},
        {}, &ViewBase::type);
const engine::ComponentClass TextSeparatorView::type =
    engine::Describe<TextSeparatorView>("TextSeparatorView", {{"kind", &TextSeparatorView::_name}});
const engine::ComponentClass VirtualItemsStoreTabView::type = engine::Describe<VirtualItemsStoreTabView>(
    "VirtualItemsStoreTabView",
    {{"kind", &VirtualItemsStoreTabView::_category}, {"counts", &VirtualItemsStoreTabView::_counts}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass VirtualItemsStorePopupView::type =
    engine::Describe<VirtualItemsStorePopupView>("VirtualItemsStorePopupView",
                                                 {{"scroll", &VirtualItemsStorePopupView::_scroll},
                                                  {"snap", &VirtualItemsStorePopupView::_snap},
                                                  {"strip", &VirtualItemsStorePopupView::_strip},
                                                  {"separator", &VirtualItemsStorePopupView::_separatorTemplate},
                                                  {"indicator", &VirtualItemsStorePopupView::_indicator},
                                                  {"tabs", &VirtualItemsStorePopupView::_tabs}},
                                                 {{"Close", &VirtualItemsStorePopupView::Close}}, &PopupView::type);

const ViewInput popupInput(ViewsLookup::VirtualItemsStorePopupViewName,
                           [](Contexts& contexts, HandleViewInputSystem& on) {
                               on.OnClick(ViewsLookup::VirtualItemsStorePopupView::Close,
                                          [&] { CloseByButton(contexts.popup(), EconomyPopup::VirtualItemsStore); });
                           });

const ViewInput tabInput(ViewsLookup::VirtualItemsStoreTabViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::VirtualItemsStoreTabView;
    // The handlers only write the selection, and UpdatedSelected does the gliding. Each keeps its
    // own copy of the category, as the loop's variable is gone by the time of a click.
    for (const auto& [element, category] : {std::pair(Dice, Categories::Dice),
                                            {Shakers, Categories::Cups},
                                            {Mascots, Categories::Mascots},
                                            {Blessings, Categories::Blessings}})
        on.OnClick(element,
                   [&, category = category] { contexts.virtualItems().ReplaceSelectedInventoryCategory(category); });
});

const ViewInput itemInput(ViewsLookup::VirtualItemsStoreListViewItemViewName, [](Contexts& contexts,
                                                                                 HandleViewInputSystem& on) {
    /// The drawer shuts before anything is done.
    const auto onItem = [&](int element, auto action) {
        // The action is copied, since the click comes after onItem has returned.
        on.OnClick(element, [&, action](const InputEventComponent& touch) {
            // A card that was never filled has no id, and stoi would throw on empty text. The
            // second test drops a tap that comes when the drawer no longer shows, such as the
            // second of two quick ones.
            if (touch.ViewId.empty() || !IsShowingNow(contexts.popup(), EconomyPopup::VirtualItemsStore)) return;
            ClosePopup(contexts.popup(), EconomyPopup::VirtualItemsStore);
            action(std::stoi(touch.ViewId));
        });
    };
    onItem(ViewsLookup::VirtualItemsStoreListViewItemView::Buy, [&](int id) { BuyItem(contexts, id); });
    // True asks for the item's own popup once the backend has agreed, as the drawer is closed by
    // then.
    onItem(ViewsLookup::VirtualItemsStoreListViewItemView::Use, [&](int id) { UseItem(contexts, id, true); });
    onItem(ViewsLookup::VirtualItemsStoreListViewItemView::UnUse, [&](int id) { PutAwayItem(contexts, id); });
});

}  // namespace
}  // namespace game
