/*
 * Shows the entries for playing with friends and for inviting them in the top bar, as far as the
 * config allows, and handles clicks on them. The view does nothing but follow the config. The
 * clicks only leave a wish in the input or game flow context, and the rules that watch those
 * contexts do the rest.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/TopBarPanelView.h"

namespace game {
namespace {

/// The keys to friends in the top bar.
class FriendsPlaceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &FriendsPlaceView::UpdatedConfig};

private:
    void UpdatedConfig() {
        const bool canPlay = IsPlayWithFriendsFeatureOn(C().gameInfo());
        const bool canInvite = IsEarnCoinsFeatureOn(C().gameInfo());
        // The plate carries both keys, so it goes only when neither is allowed.
        _plate->SetActive(canPlay || canInvite);
        _play->SetActive(canPlay);
        _invite->SetActive(canInvite);
        // The rule divides the two keys, so it needs both: with only one of them shown it would
        // stand beside nothing.
        _rule->SetActive(canPlay && canInvite);
    }

    engine::Ref<engine::SceneObject> _plate, _play, _invite, _rule;
};

}  // namespace

const engine::ComponentClass FriendsPlaceView::type =
    engine::Describe<FriendsPlaceView>("FriendsPlaceView",
                                       {{"plate", &FriendsPlaceView::_plate},
                                        {"play", &FriendsPlaceView::_play},
                                        {"invite", &FriendsPlaceView::_invite},
                                        {"rule", &FriendsPlaceView::_rule}},
                                       {}, &ReactiveViewBase::type);

static const ViewInput input(ViewsLookup::TopBarPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TopBarPanelView::PlayWithFriendButton, [&] {
        // A popup that is still waiting its turn counts too; otherwise a second click could ask
        // for the same table twice.
        if (!IsShowingNowOrPending(contexts.popup(), MultiplayerPopup::PvFBoardDescriptionPopup))
            contexts.input().CreateEntity().isOpenPvFPregame(true);
    });
    on.OnClick(ViewsLookup::TopBarPanelView::FreeCoinsButton, [&] {
        contexts.gameFlow().isOpenInviteFriendsPopup(true);
        contexts.gameFlow().ReplaceControlFullscreen(false);
    });
});

}  // namespace game
