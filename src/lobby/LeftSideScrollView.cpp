#include "app/DataGroup.h"
#include "contexts/Heist.h"
#include "contexts/TreasurePortal.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace game {
namespace {

/// The signs of what passes. Now and then one of them stirs, each in its turn.
class LeftSideScrollView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { PlayIdle(0); }
    void ViewDisable() override { _next.End(); }

    void UpdateWidgets() {
        _heist->SetActive(bool{Heist});
        _treasurePortal->SetActive(bool{TreasurePortal});
    }

    void PlayIdle(std::size_t turn) {
        constexpr double Delay = 4.5;
        const auto signs = object().GetComponentsInChildren<engine::Animator>();
        if (!signs.empty()) signs[turn % signs.size()]->SetTrigger("idle");
        _next = engine::Stage::current().After(Delay, [this, turn] { PlayIdle(turn + 1); });
    }

    DataGroup<HeistEntity, FeatureAvailableForUserComponent> Heist{*this, &LeftSideScrollView::UpdateWidgets,
                                                                   ecs::GroupEvent::AddedOrRemoved};
    DataGroup<TreasurePortalEntity, FeatureAvailableForUserComponent> TreasurePortal{
        *this, &LeftSideScrollView::UpdateWidgets, ecs::GroupEvent::AddedOrRemoved};

    engine::Ref<engine::SceneObject> _heist, _treasurePortal;
    engine::Subscription _next;
};

const engine::ComponentClass LeftSideScrollView::type = engine::Describe<LeftSideScrollView>(
    "LeftSideScrollView",
    {{"heist", &LeftSideScrollView::_heist}, {"treasure-portal", &LeftSideScrollView::_treasurePortal}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
