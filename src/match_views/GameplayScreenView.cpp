#include "match_views/GameplayScreenView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass GameplayScreenView::type =
    engine::Describe<GameplayScreenView>("GameplayScreenView",
                                         {{"board", &GameplayScreenView::_boardImage},
                                          {"room", &GameplayScreenView::_room},
                                          {"cracks", &GameplayScreenView::_cracks}},
                                         {}, &ReactiveViewBase::type);

void GameplayScreenView::UpdatedBoard() {
    if (BoardResources->Board) _boardImage->sprite(BoardResources->Board);
}

void GameplayScreenView::UpdatedRoom() {
    if (BoardRoom->Room) _room->sprite(BoardRoom->Room);
}

void GameplayScreenView::UpdatedStage() {
    if (Stage->Status == BreakTheBoardStatus::BreakTheBoard) _cracks->SetActive(true);
}

void GameplayScreenView::UpdatedMatch() {
    if (!Match || Match->Status == MatchStatus::Started) _cracks->SetActive(false);
}

}  // namespace game
