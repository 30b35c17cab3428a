/*
 * Shows the signs of two events and stirs them in turn. The data groups call UpdateWidgets when
 * availability comes or goes, which switches the signs on or off. Apart from that, PlayIdle runs
 * as a chain of timers from enabling to disabling, and each turn looks afresh at which signs are
 * active.
 */
#include "app/DataGroup.h"
#include "contexts/Heist.h"
#include "contexts/TreasurePortal.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "events/lucky_heist/LuckyHeist.h"

namespace game {
namespace {

/// The signs of what passes. Now and then one of them stirs, each in its turn.
class LeftSideScrollView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { PlayIdle(0); }
    // The pending timer holds a bare this, so it must not outlast the enabled view.
    void ViewDisable() override { _next.End(); }

    void UpdateWidgets() {
        _heist->SetActive(bool{Heist});
        _treasurePortal->SetActive(bool{TreasurePortal});
    }

    // With both signs active, turn 0 stirs the portal, turn 1 the heist and turn 2 the portal
    // again. With one active, it stirs each time.
    void PlayIdle(std::size_t turn) {
        constexpr double Delay = 4.5;
        std::vector<engine::SceneObject*> signs;
        for (engine::SceneObject* sign : {_treasurePortal.get(), _heist.get()})
            if (sign->activeSelf()) signs.push_back(sign);
        // The check also keeps the remainder from dividing by zero.
        if (!signs.empty()) Stir(*signs[turn % signs.size()]);
        // Scheduled even when no sign is active, so one that appears later gets its turn without a
        // new start.
        _next = engine::Stage::current().After(Delay, [this, turn] { PlayIdle(turn + 1); });
    }

    /// A fuse that burns is seen anyway. The sign of an event that has just ended is empty.
    void Stir(engine::SceneObject& sign) {
        // The order matters: the response is read only for the heist's sign and only once it is
        // there.
        const bool isLit = &sign == _heist.get() && C().heist().hasConfigResponse() &&
                           ShareOfDynamites(*C().heist().configResponse().Value) >= 1;
        auto* thing = sign.GetComponentInChildren<engine::Animator>();
        if (thing && !isLit) thing->SetTrigger("idle");
    }

    DataGroup<HeistEntity, FeatureAvailableForUserComponent> Heist{*this, &LeftSideScrollView::UpdateWidgets,
                                                                   AddedOrRemoved};
    DataGroup<TreasurePortalEntity, FeatureAvailableForUserComponent> TreasurePortal{
        *this, &LeftSideScrollView::UpdateWidgets, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _heist, _treasurePortal;
    engine::Subscription _next;
};

const engine::ComponentClass LeftSideScrollView::type = engine::Describe<LeftSideScrollView>(
    "LeftSideScrollView",
    {{"heist", &LeftSideScrollView::_heist}, {"treasure-portal", &LeftSideScrollView::_treasurePortal}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
