/*
 * Declares the view that swaps two buttons as the lobby changes between regular and special
 * boards. Its data group calls UpdatedLobbyBoard, which uses Move for the button that goes and,
 * through the timer, for the one that comes.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"

namespace engine {
class Animator;
class Button;
}  // namespace engine

namespace game {

/// Two buttons by turns: to the special boards, and back.
class SpecialBoardsButtonsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameInfoEntity, SwitchLobbyTypeComponent> LobbyBoard{*this, &SpecialBoardsButtonsView::UpdatedLobbyBoard,
                                                                   ecs::GroupEvent::AddedOrRemoved};

private:
    void UpdatedLobbyBoard();
    void Move(const std::string& button, bool isIn);

    engine::Ref<engine::Button> _specialBoardsButton;
    engine::Ref<engine::Animator> _lobbyAnimator;
    engine::Subscription _timer;
};

}  // namespace game
