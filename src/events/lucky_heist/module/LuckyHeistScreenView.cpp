#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "events/lucky_heist/bridge/LuckyHeistService.h"
#include "events/lucky_heist/module/FlowManager.h"
#include "gameflow/ExtraModules.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "popups/Questions.h"

namespace game {
namespace {

using luckyheist::FlowManager;

/// Lets the heist be played as long as its scene is there, and leads back to the lobby.
class LuckyHeistScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewStart() override { StartRoutine(Begin()); }

    /// The fuse is to be seen from its first spark on.
    engine::Routine Begin() {
        co_await engine::Until([] { return !IsShowingNow(C().popup(), GamePopup::Preloader); });
        _flowManager->Init(_service, [this](MinigameExitReason reason) { Exit(reason); });
    }

    void Exit(MinigameExitReason reason) {
        const auto leave = [&contexts = C()] { LeaveModule(contexts.gameFlow(), ExtraModule::LuckyHeist); };
        if (reason != MinigameExitReason::BadResponse) return leave();
        TellPlayer(C().popup(),
                   {.ButtonText = "Leave",
                    .BodyText = "Something went wrong down here.\nNothing is lost.",
                    .TitleText = "Out of the cellar"},
                   leave);
    }

    engine::Ref<FlowManager> _flowManager;
    LuckyHeistService _service{C()};
};

const engine::ComponentClass LuckyHeistScreenView::type = engine::Describe<LuckyHeistScreenView>(
    "LuckyHeistScreenView", {{"flow", &LuckyHeistScreenView::_flowManager}}, {}, &ViewBase::type);

}  // namespace
}  // namespace game
