/*
 * Shows one item in a popup, either as an offer to use what was just bought or as a short notice
 * that it is in use, which closes itself after a fixed time. The details and the icon come on the
 * popup's entity, and the view fills itself from them when the request says to show. The button
 * handlers read the item's id back from the same entity. The pending close is held in one
 * subscription, which ends with each new request and when the view is disabled.
 */
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Popup.h"
#include "economy/virtual_items/VirtualItems.h"
#include "economy/virtual_items/store/ItemActions.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/UseVirtualItemPopupView.h"

namespace game {
namespace {

/// An item that was bought can be used at once. One that is in use only shows itself for a moment.
class UseVirtualItemPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::UseVirtualItem; }

private:
    static constexpr double UseItemAnimationDuration = 3;

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // A timer left from an earlier showing has to end first, or it would close the popup that
        // is being shown now.
        _closing.End();
        if (request.Show && popup.hasUseViPopupInfo()) {
            // ShowItem puts the icon on the entity before the details, so an entity that got its
            // details there has its icon too.
            Show(popup.useViPopupInfo(), popup.virtualStoreItemResource().Icon);
            C().dI().soundManager()->PlayOnce(SoundsEnum::UseVirtualItem, SoundGroup::SoundEffect);
        }
        // Comes last, so the fields are filled before the base class handles the request.
        PopupView::PopupUpdated(request, popup);
    }

    // The timer's callback holds this view, so it must not fire once the view is disabled.
    void ViewDisable() override { _closing.End(); }

    void Show(const UseViPopupInfoComponent& info, const engine::SpritePtr& icon) {
        _picture->sprite(icon);
        _name->text(info.ItemName);
        // The count is written for a permanent item too, but its counter is hidden then and the
        // endless sign stands in its place.
        _count->text(ToUsesFormat(info.Count));
        _counter->SetActive(!info.IsPermanent);
        _endless->SetActive(info.IsPermanent);
        // The offer and the timer exclude each other: a bought item waits for the player's choice,
        // one in use has no offer and closes by itself.
        for (const auto& part : _offer) part->SetActive(!info.ItemUsedState);
        if (info.ItemUsedState)
            _closing = engine::Stage::current().After(UseItemAnimationDuration,
                                                      [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
    }

    engine::Ref<engine::Image> _picture;
    engine::Ref<engine::Text> _name, _count;
    engine::Ref<engine::SceneObject> _counter, _endless;
    /// To use it now, or not.
    std::vector<engine::Ref<engine::SceneObject>> _offer;
    // Holds the pending close of an item in use; an offer leaves it empty.
    engine::Subscription _closing;
};

const engine::ComponentClass UseVirtualItemPopupView::type =
    engine::Describe<UseVirtualItemPopupView>("UseVirtualItemPopupView",
                                              {{"picture", &UseVirtualItemPopupView::_picture},
                                               {"item-name", &UseVirtualItemPopupView::_name},
                                               {"count", &UseVirtualItemPopupView::_count},
                                               {"counter", &UseVirtualItemPopupView::_counter},
                                               {"endless", &UseVirtualItemPopupView::_endless},
                                               {"offer", &UseVirtualItemPopupView::_offer}},
                                              {}, &PopupView::type);

const ViewInput input(ViewsLookup::UseVirtualItemPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::UseVirtualItemPopupView;
    PopupContext& popups = contexts.popup();
    on.OnClick(ContinueBtn, [&] { ClosePopup(popups, EconomyPopup::UseVirtualItem); });
    on.OnClick(UseNowBtn, [&] {
        const PopupEntity* popup = GetPopupShowingEntity(popups, EconomyPopup::UseVirtualItem);
        if (!popup) return;
        // Copied before closing, since the details belong to the popup's entity and may go with
        // it.
        const int id = popup->useViPopupInfo().ItemId;
        ClosePopup(popups, EconomyPopup::UseVirtualItem);
        // False keeps the item from being shown again in the popup the player has just answered.
        UseItem(contexts, id, false);
    });
});

}  // namespace
}  // namespace game
