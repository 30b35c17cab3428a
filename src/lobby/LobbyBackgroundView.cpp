#include "lobby/LobbyBackgroundView.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass LobbyBackgroundView::type =
    engine::Describe<LobbyBackgroundView>("LobbyBackgroundView", {}, {}, &ReactiveViewBase::type);
const engine::ComponentClass LobbySpecialBoardsBackgroundView::type =
    engine::Describe<LobbySpecialBoardsBackgroundView>("LobbySpecialBoardsBackgroundView", {}, {},
                                                       &ReactiveViewBase::type);

LobbyBackgroundView::LobbyBackgroundView(LobbyBackgroundType kind)
    : LobbyBackground(*this, &LobbyBackgroundView::UpdatedLobbyBackground, ecs::GroupEvent::Added,
                      [kind](const GameResourcesEntity& background) {
                          return background.lobbyBackground().BackgroundType == kind;
                      }) {}

engine::Image& LobbyBackgroundView::image() const { return *object().GetComponent<engine::Image>(); }

void LobbyBackgroundView::UpdatedLobbyBackground() {
    if (LobbyBackground && LobbyBackground->Background) image().sprite(LobbyBackground->Background);
}

void LobbySpecialBoardsBackgroundView::ViewEnable() {
    LobbyBackgroundView::ViewEnable();
    image().alpha(0);
    UpdatedLobbyBoard();
}

void LobbySpecialBoardsBackgroundView::UpdatedLobbyBoard() {
    const float from = image().alpha(), to = LobbyBoard && LobbyBoard->Type == LobbyBoardsType::SpecialBoards;
    engine::CancelTween(_fade);
    _fade = engine::StartTween(object(),
                               {{.35f, [this, from, to](float share) { image().alpha(from + (to - from) * share); }}});
}

}  // namespace game
