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

namespace game {

const engine::ComponentClass OpponentLeftPopupView::type =
    engine::Describe<OpponentLeftPopupView>("OpponentLeftPopupView",
                                            {{"portrait", &OpponentLeftPopupView::_avatar},
                                             {"find", &OpponentLeftPopupView::_findNewOpponentButton},
                                             {"lobby", &OpponentLeftPopupView::_backToLobbyButton}},
                                            {}, &PopupView::type);

void OpponentLeftPopupView::ViewEnable() {
    UpdatedOpponentData();
    const bool isWithFriend = C().playWithFriends().isPlayWithFriend();
    _findNewOpponentButton->SetActive(!isWithFriend);
    _backToLobbyButton->SetActive(isWithFriend);
}

void OpponentLeftPopupView::UpdatedOpponentData() {
    if (OpponentData && OpponentData->Avatar) _avatar->sprite(OpponentData->Avatar);
}

HandleOpponentLeftPopupViewInputSystem::HandleOpponentLeftPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::OpponentLeftPopupViewName), _contexts(contexts) {
    using namespace ViewsLookup::OpponentLeftPopupView;
    OnClick(FindNewOpponentButton, [this] { FindNewOpponent(); });
    for (const int element : {CloseButton, BackToLobbyButton}) OnClick(element, [this] { Leave(); });
}

void HandleOpponentLeftPopupViewInputSystem::FindNewOpponent() {
    const LevelInfoComponent* level = LevelInfo(_contexts.gameplay());
    if (!level || !IsShowingNow(_contexts.popup(), PopupAlias::OpponentLeftPopup)) return;
    ClosePopup(_contexts.popup(), PopupAlias::OpponentLeftPopup, *this);
    _contexts.gameFlow().ReplaceRestartMatching(level->Index);
    FinishMatchingFlow(_contexts.matching());
}

/// The lobby opens when the popup has closed.
void HandleOpponentLeftPopupViewInputSystem::Leave() {
    if (!IsShowingNow(_contexts.popup(), PopupAlias::OpponentLeftPopup)) return;
    ClosePopup(_contexts.popup(), PopupAlias::OpponentLeftPopup, *this);
    FinishMatchingFlow(_contexts.matching());
    _contexts.popup().ReplaceEndMatchBackToLobbyProcess(false);
}

}  // namespace game
