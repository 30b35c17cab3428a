/*
 * Handles a match whose opponent has gone: the popup itself and what its buttons do. The view
 * shows one of two sets of words and buttons, for a stranger or for a friend, and the opponent's
 * portrait. Clicks don't pass through the view; the input object at the end binds them to two
 * functions, which close the popup, end the matching flow and ask either for a new match or for
 * the way back to the lobby.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "gameflow/MatchingFlow.h"
#include "match/GameplayPlayerType.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/OpponentLeftPopupView.h"

namespace game {
namespace {

// Does nothing without a board, whose index the new search needs, or when the popup isn't showing.
// Both are checked before anything changes, so the popup never closes without a new search being
// requested.
void FindNewOpponent(Contexts& contexts) {
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    if (!board || !IsShowingNow(contexts.popup(), MatchPopup::OpponentLeftPopup)) return;
    ClosePopup(contexts.popup(), MatchPopup::OpponentLeftPopup);
    // The new search is for the same board as the match that was left.
    contexts.gameFlow().ReplaceRestartMatching(board->Index);
    FinishMatchingFlow(contexts.matching());
}

/// The lobby opens when the popup has closed.
void Leave(Contexts& contexts) {
    // A click that comes when the popup isn't showing must not start the way to the lobby.
    if (!IsShowingNow(contexts.popup(), MatchPopup::OpponentLeftPopup)) return;
    ClosePopup(contexts.popup(), MatchPopup::OpponentLeftPopup);
    FinishMatchingFlow(contexts.matching());
    contexts.popup().ReplaceEndMatchBackToLobbyProcess(false);
}

/// The opponent has gone before there was a result.
class OpponentLeftPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::OpponentLeftPopup; }

    // The filter lets only the opponent's entity in, so the handler can read the group without
    // asking whose data it is.
    DataGroup<GameInfoEntity, PlayerInfoComponent> OpponentData{
        *this, &OpponentLeftPopupView::UpdatedOpponentData, ecs::GroupEvent::Added,
        [](const GameInfoEntity& entity) { return entity.playerInfo().Type == GameplayPlayerType::Opponent; }};

private:
    // Exactly one of the two sets is active, chosen afresh each time the view is enabled.
    void ViewEnable() override {
        const bool isWithFriend = C().playWithFriends().isPlayWithFriend();
        _toStranger->SetActive(!isWithFriend);
        _toFriend->SetActive(isWithFriend);
    }

    void UpdatedOpponentData() {
        // An opponent without an avatar leaves the sprite as it is.
        if (OpponentData->Avatar) _avatar->sprite(OpponentData->Avatar);
    }

    engine::Ref<engine::Image> _avatar;
    /// Words and buttons for a match with a stranger, and for one with a friend.
    engine::Ref<engine::SceneObject> _toStranger, _toFriend;
};

const engine::ComponentClass OpponentLeftPopupView::type =
    engine::Describe<OpponentLeftPopupView>("OpponentLeftPopupView",
                                            {{"portrait", &OpponentLeftPopupView::_avatar},
                                             {"stranger", &OpponentLeftPopupView::_toStranger},
                                             {"friend", &OpponentLeftPopupView::_toFriend}},
                                            {}, &PopupView::type);

// Constructing this object at program start hands over the bindings for the popup's view name. The
// handlers hold the contexts by reference, so these must outlive them.
const ViewInput input(ViewsLookup::OpponentLeftPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::OpponentLeftPopupView;
    on.OnClick(FindNewOpponentButton, [&] { FindNewOpponent(contexts); });
    // Closing the popup counts as leaving: it does the same as the button to the lobby.
    for (const int element : {CloseButton, BackToLobbyButton}) on.OnClick(element, [&] { Leave(contexts); });
});

}  // namespace
}  // namespace game
