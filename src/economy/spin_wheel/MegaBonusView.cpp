/*
 * Shows one of three faces of the bonus plate: the wheel, the collect button or the timer. Changes
 * of the bonus, of its readiness or of the wheel's config lead to ShowState, which picks the face
 * anew. A collected bonus starts the button's animation instead, and _isAnimationInProgress holds
 * ShowState back until the animator calls OnHideButtonAnimationComplete. Taps are handled apart
 * from the view: one sends the collect request, the other opens the popup of the wheel.
 */
#include "app/DataGroup.h"
#include "backend/http/RequestBase.h"
#include "backend/reports/ReportEvent.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "contexts/GameInfo.h"
#include "contexts/MegaBonus.h"
#include "contexts/Sound.h"
#include "contexts/WebService.h"
#include "economy/MegaBonusViewState.h"
#include "economy/spin_wheel/SpinWheel.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/WalletHolds.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/CounterView.h"
#include "views/MegaBonusView.h"

namespace game {
namespace {

/// The plate with free coins: when the next ones come, or that they are there. A spin of the wheel goes before them.
class MegaBonusView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<MegaBonusEntity, CurrentBonusComponent> Bonus{*this, &MegaBonusView::ShowState};
    DataGroup<MegaBonusEntity, ReadyToCollectComponent> Ready{*this, &MegaBonusView::ShowState, AddedOrRemoved};
    DataGroup<GameInfoEntity, SpinWheelConfig> Wheel{*this, &MegaBonusView::ShowState, AddedOrRemoved};
    DataGroup<MegaBonusEntity, CollectedComponent> Collected{*this, &MegaBonusView::UpdatedCollected};

    // The animator calls this by the name given in Describe below. ShowState then catches up with
    // whatever changed while it was held back.
    void OnHideButtonAnimationComplete() {
        _isAnimationInProgress = false;
        ShowState();
    }

private:
    void ViewDisable() override {
        // An animation that is cut off here may never tell its end, and a flag left set would keep
        // ShowState from drawing when the view comes back.
        _isAnimationInProgress = false;
        ReleaseWallet(C().gameInfo(), WalletHolder::MegaBonus);
    }

    MegaBonusViewState state() const {
        if (IsReadyToSpinTheWheel(C().gameInfo())) return MegaBonusViewState::SpinWheel;
        return Ready ? MegaBonusViewState::CollectBonus : MegaBonusViewState::Timer;
    }

    void ShowState() {
        if (!Bonus || _isAnimationInProgress) return;
        const MegaBonusViewState now = state();
        const bool isWheel = now == MegaBonusViewState::SpinWheel;
        // The object still has its former state here, so this must come before SetActive: only a
        // real change is reported, not each redraw.
        if (isWheel != _wheel->activeSelf() && C().gameInfo().hasConfig())
            ReportEvent(C().bI(), "spin_wheel_widget", isWheel ? "Show" : "close");
        _wheel->SetActive(isWheel);
        _collect->object().SetActive(now == MegaBonusViewState::CollectBonus);
        _timer->SetActive(now == MegaBonusViewState::Timer);
        _stage->object().SetActive(!isWheel);
        _stage->SetCount(Bonus->Stage);
    }

    /// What comes next shows when the jar is empty.
    void UpdatedCollected() {
        // Only a button that can be seen plays its animation to the end. With the timer or the
        // wheel in its place the flag stays false, or nothing would clear it.
        _isAnimationInProgress = _collect->object().activeInHierarchy();
        _collect->SetTrigger("Collect");
        // One ahead of the stored stage until ShowState next writes Bonus->Stage itself.
        _stage->SetCount(Bonus->Stage + 1);
        object().GetComponent<ParticlesSpawner>()->Spawn();
        C().sound().CreateEntity().AddPlaySound(GameSoundKey::GeneralCollect);
    }

    engine::Ref<engine::SceneObject> _wheel, _timer;
    engine::Ref<engine::Animator> _collect;
    engine::Ref<CounterView> _stage;
    bool _isAnimationInProgress = false;
};

const engine::ComponentClass MegaBonusView::type = engine::Describe<MegaBonusView>(
    "MegaBonusView",
    {{"wheel", &MegaBonusView::_wheel},
     {"collect", &MegaBonusView::_collect},
     {"timer", &MegaBonusView::_timer},
     {"stage", &MegaBonusView::_stage}},
    {{"OnHideButtonAnimationComplete", &MegaBonusView::OnHideButtonAnimationComplete}}, &ReactiveViewBase::type);

/// One at a time: each that arrives is paid.
void Collect(WebServiceContext& service) {
    // Counts pending requests of whatever kind, so a second tap does nothing while one is under
    // way.
    if (service.GetGroup(WebServiceMatcher::Request()).count() > 0) return;
    service.CreateEntity().AddRequest(std::make_shared<Request<CollectMegaBonusRequest>>(CollectMegaBonusRequest()));
}

const ViewInput input(ViewsLookup::MegaBonusViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::MegaBonusView::CollectBonusButton, [&] { Collect(contexts.webService()); });
    on.OnClick(ViewsLookup::MegaBonusView::SpinWheelButton, [&] {
        const auto wheels = contexts.gameInfo().GetGroup(GameInfoMatcher::SpinWheelConfig()).entities();
        if (wheels.size() == 0) return;
        const SpinWheelConfig& wheel = wheels[0].spinWheelConfig();
        // Once the daily spin is used up, the same button leads to the extra wheel.
        OpenSpinWheel(contexts, wheel, !wheel.IsDailySpin);
    });
});

}  // namespace
}  // namespace game
