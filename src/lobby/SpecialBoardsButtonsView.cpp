/*
 * Lets the player change between regular and special boards with two buttons that swap places. A
 * click runs FireEvent, which writes to the game info context and leaves the view alone. The view
 * follows when the lobby board component changes: it sends one button away at once and brings the
 * other in when the timer fires.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/SpecialBoardsButtonsView.h"

namespace game {
namespace {

/// Seconds until the other button comes.
constexpr double TransitionTime = .5;

// Clicks are dropped while special boards are off or a slide is still running.
void FireEvent(GameInfoContext& gameInfo, LobbyBoardsType type) {
    if (!gameInfo.isSpecialBoardsEnabled() || gameInfo.isSlideAnimationInProgress()) return;
    const bool isSpecial = type == LobbyBoardsType::SpecialBoards;
    const auto favorites = gameInfo.GetGroup(GameInfoMatcher::FavoriteBoard()).entities();
    const bool hasFavorite = std::ranges::any_of(
        favorites, [](const GameInfoEntity& board) { return board.hasLevelInfo() && board.levelInfo().IsSpecial; });
    // Special boards with no favorite among them are opened directly, with the current highlight
    // carried over if there is a lobby board. In the other cases the highlight is reckoned anew,
    // and the flag tells which kind of board is wanted.
    if (isSpecial && !hasFavorite)
        gameInfo.ReplaceLobbyBoard(type, gameInfo.hasLobbyBoard() ? gameInfo.lobbyBoard().HighlightBoardId : "", true);
    else
        gameInfo.ReplaceRecalculateHighlight(true, isSpecial);
}

/// Two buttons by turns: to the special boards, and back.
class SpecialBoardsButtonsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Removal calls the handler too, so it has to check that the component is there before reading
    // its type.
    DataGroup<GameInfoEntity, SwitchLobbyTypeComponent> LobbyBoard{*this, &SpecialBoardsButtonsView::UpdatedLobbyBoard,
                                                                   AddedOrRemoved};

private:
    void UpdatedLobbyBoard() {
        const bool isEnabled = C().gameInfo().isSpecialBoardsEnabled();
        // With the feature off or no lobby board, the regular boards are assumed, so "Back" goes
        // and "Button" comes.
        const bool isSpecial = isEnabled && LobbyBoard && LobbyBoard->Type == LobbyBoardsType::SpecialBoards;
        const std::string going = isSpecial ? "Button" : "Back", coming = isSpecial ? "Back" : "Button";
        _specialBoardsButton->interactable(isEnabled);
        Move(going, false);
        // The name is captured by value because the local string is gone when the timer fires.
        _timer = engine::Stage::current().After(TransitionTime, [this, coming] { Move(coming, true); });
    }

    // Sets both flags of a button so that they never agree: Move("Back", true) makes ShowBack true
    // and HideBack false.
    void Move(const std::string& button, bool isIn) {
        _lobbyAnimator->SetBool("Show" + button, isIn);
        _lobbyAnimator->SetBool("Hide" + button, !isIn);
    }

    engine::Ref<engine::Button> _specialBoardsButton;
    engine::Ref<engine::Animator> _lobbyAnimator;
    engine::Subscription _timer;
};

const engine::ComponentClass SpecialBoardsButtonsView::type =
    engine::Describe<SpecialBoardsButtonsView>("SpecialBoardsButtonsView",
                                               {{"special", &SpecialBoardsButtonsView::_specialBoardsButton},
                                                {"buttons", &SpecialBoardsButtonsView::_lobbyAnimator}},
                                               {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::SpecialBoardsButtonsViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::SpecialBoardsButtonsView::RegularBoars,
               [&] { FireEvent(contexts.gameInfo(), LobbyBoardsType::RegularBoards); });
    on.OnClick(ViewsLookup::SpecialBoardsButtonsView::SpecialBoards,
               [&] { FireEvent(contexts.gameInfo(), LobbyBoardsType::SpecialBoards); });
});

}  // namespace
}  // namespace game
