#include "match_views/OpponentLeftPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "match/MatchLevel.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {

const engine::ComponentClass OpponentLeftPopupView::type =
    engine::Describe<OpponentLeftPopupView>("OpponentLeftPopupView",
                                            {{"portrait", &OpponentLeftPopupView::_avatar},
                                             {"find", &OpponentLeftPopupView::_findNewOpponentButton},
                                             {"lobby", &OpponentLeftPopupView::_backToLobbyButton}},
                                            {}, &PopupView::type);

void OpponentLeftPopupView::ViewEnable() {
    const bool isWithFriend = C().playWithFriends().isPlayWithFriend();
    _findNewOpponentButton->SetActive(!isWithFriend);
    _backToLobbyButton->SetActive(isWithFriend);
}

void OpponentLeftPopupView::UpdatedOpponentData() {
    if (OpponentData->Avatar) _avatar->sprite(OpponentData->Avatar);
}

static void FindNewOpponent(Contexts& contexts) {
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    if (!board || !IsShowingNow(contexts.popup(), PopupAlias::OpponentLeftPopup)) return;
    ClosePopup(contexts.popup(), PopupAlias::OpponentLeftPopup);
    contexts.gameFlow().ReplaceRestartMatching(board->Index);
    FinishMatchingFlow(contexts.matching());
}

/// The lobby opens when the popup has closed.
static void Leave(Contexts& contexts) {
    if (!IsShowingNow(contexts.popup(), PopupAlias::OpponentLeftPopup)) return;
    ClosePopup(contexts.popup(), PopupAlias::OpponentLeftPopup);
    FinishMatchingFlow(contexts.matching());
    contexts.popup().ReplaceEndMatchBackToLobbyProcess(false);
}

static const ViewInput input(ViewsLookup::OpponentLeftPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::OpponentLeftPopupView;
    on.OnClick(FindNewOpponentButton, [&] { FindNewOpponent(contexts); });
    for (const int element : {CloseButton, BackToLobbyButton}) on.OnClick(element, [&] { Leave(contexts); });
});

}  // namespace game
