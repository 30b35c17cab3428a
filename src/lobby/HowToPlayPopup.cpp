/*
 * Offers the how-to-play popup as the tutorial step of the featured queue. ShowHowToPlay opens it
 * if the welcome configuration is valid; the yes and no buttons then both close it and go on to
 * the first board, while the close button only closes it.
 */
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "lobby/FirstBoard.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/HowToPlayPopupView.h"

namespace game {
namespace {

/// Asks a newcomer whether the game is known. Either way the first match begins.
class HowToPlayPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::HowToPlay; }
};

}  // namespace

const engine::ComponentClass HowToPlayPopupView::type =
    engine::Describe<HowToPlayPopupView>("HowToPlayPopupView", {}, {}, &PopupView::type);

static const ViewInput input(ViewsLookup::HowToPlayPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::HowToPlayPopupView;
    // The match depends on ClosePopup's success, so a click that closes nothing starts nothing.
    const auto play = [&] {
        if (ClosePopup(contexts.popup(), LobbyPopup::HowToPlay)) StartFirstBoard(contexts);
    };
    on.OnClick(YesButton, play);
    on.OnClick(NoButton, play);
    on.OnClick(CloseButton, [&] { CloseByButton(contexts.popup(), LobbyPopup::HowToPlay); });
});

// The popup is opened only for a newcomer, as the second operand isn't evaluated otherwise. If it
// fails to open, the step reports nothing to show, just as for an experienced player.
static FeaturedStepStart ShowHowToPlay(Contexts& contexts) {
    const bool isNewcomer = HasValidWelcomeConfig(contexts.gameInfo());
    return isNewcomer && OpenPopup(contexts.popup(), LobbyPopup::HowToPlay) ? FeaturedStepStart::Shown
                                                                            : FeaturedStepStart::NothingToShow;
}

// Names the same popup that ShowHowToPlay opens; the two must stay in step.
static const FeaturedStep tutorial({.Alias = FeaturedQueueStepAlias::Tutorial,
                                    .Show = ShowHowToPlay,
                                    .EndsWhenAskedToClose = {LobbyPopup::HowToPlay}});

}  // namespace game
