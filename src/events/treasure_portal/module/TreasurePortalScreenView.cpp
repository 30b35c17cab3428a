/*
 * Connects the portal's state with the screen that plays it. Starting the view initializes the
 * state, whose callback hands it to the screen; a second callback passes the reason for ending to
 * Exit, which switches the screen off before anything else.
 */
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "events/treasure_portal/bridge/TreasurePortalService.h"
#include "events/treasure_portal/module/GameplayScreen.h"
#include "gameflow/ExtraModules.h"
#include "popups/Questions.h"

namespace game {
namespace {

using treasureportal::FeatureConfiguration;
using treasureportal::GameplayScreen;

/// Lets the portal be played as long as its scene is there, and leads back to the lobby.
class TreasurePortalScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewStart() override {
        _portal.Initialize([this] { _gameplayScreen->Init(_portal); });
    }

    void Exit(MinigameExitReason reason) {
        _gameplayScreen->enabled(false);
        // Captures the contexts and not this view, so the popup can call it later without relying
        // on the view.
        const auto leave = [&contexts = C()] { LeaveModule(contexts.gameFlow(), ExtraModule::TreasurePortal); };
        // For these three reasons the player is told first, and leaving waits for the popup's
        // callback. Other reasons lead out at once.
        if (reason != MinigameExitReason::InternalError && reason != MinigameExitReason::BadResponse &&
            reason != MinigameExitReason::ServerTimeout)
            return leave();
        TellPlayer(C().popup(),
                   {.ButtonText = "Leave",
                    .BodyText = "The portal can't be reached just now.\nYour pickaxes and prizes are safe.",
                    .TitleText = "Not just now"},
                   leave);
    }

    engine::Ref<GameplayScreen> _gameplayScreen;
    // Must stay above _portal, which is built from it: members are built in this order and
    // destroyed in reverse.
    TreasurePortalService _service{C()};
    FeatureConfiguration _portal{_service, [this](MinigameExitReason reason) { Exit(reason); }};
};

const engine::ComponentClass TreasurePortalScreenView::type = engine::Describe<TreasurePortalScreenView>(
    "TreasurePortalScreenView", {{"screen", &TreasurePortalScreenView::_gameplayScreen}}, {}, &ViewBase::type);

}  // namespace
}  // namespace game
