/*
 * Fills a slider with the player's share of the dynamites for the next door, and enters the heist
 * on a click. A new configuration response leads to UpdateProgress; the click goes to
 * EnterLuckyHeist, which checks for itself whether the heist can be entered.
 */
#include "app/DataGroup.h"
#include "contexts/Heist.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Slider.h"
#include "events/lucky_heist/LuckyHeist.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/HeistButtonView.h"

namespace game {
namespace {

/// The way to the heist. The fuse is lit as soon as there is enough dynamite.
class HeistButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<HeistEntity, ConfigResponseComponent> Config{*this, &HeistButtonView::UpdateProgress};

private:
    void UpdateProgress() {
        const float share = ShareOfDynamites(*Config->Value);
        _fill->value(share);
        // With 30 of 40 dynamites the share is 0.75 and the notification stays off; 40 or 45 of 40
        // switch it on, as the share isn't capped at 1.
        _notification->SetActive(share >= 1);
    }

    engine::Ref<engine::Slider> _fill;
    engine::Ref<engine::SceneObject> _notification;
};

const engine::ComponentClass HeistButtonView::type = engine::Describe<HeistButtonView>(
    "HeistButtonView", {{"fill", &HeistButtonView::_fill}, {"notification", &HeistButtonView::_notification}}, {},
    &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::HeistButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::HeistButtonView::HeistButton,
               [&] { EnterLuckyHeist(contexts, ActionSource::DirectButton); });
});

}  // namespace
}  // namespace game
