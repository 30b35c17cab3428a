/*
 * Dresses the match screen from data: board and room pictures come from the resource context, and
 * cracks from the state of a popup. Each data group calls its own handler and these share only the
 * cracks, which UpdatedStage turns on and UpdatedMatch turns off.
 */
#include "app/DataGroup.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {
namespace {

/// The match as a whole: the table in its room and the felt of its board, which may be broken before the match is over.
class GameplayScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, BoardResourcesComponent> BoardResources{*this, &GameplayScreenView::UpdatedBoard};
    DataGroup<GameResourcesEntity, BoardRoomComponent> BoardRoom{*this, &GameplayScreenView::UpdatedRoom};
    DataGroup<PopupEntity, ShowBenchmarkCompletedPopupComponent> Stage{*this, &GameplayScreenView::UpdatedStage};
    // Listens for removal as well, so that cracks don't outlast their match.
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &GameplayScreenView::UpdatedMatch, AddedOrRemoved};

private:
    void UpdatedBoard() {
        // With no sprite given, the picture already on the board stays; the room does likewise.
        if (BoardResources->Board) _boardImage->sprite(BoardResources->Board);
    }

    void UpdatedRoom() {
        if (BoardRoom->Room) _room->sprite(BoardRoom->Room);
    }

    void UpdatedStage() {
        // Other stages leave the cracks alone, so they remain once the board is broken.
        if (Stage->Status == BreakTheBoardStatus::BreakTheBoard) _cracks->SetActive(true);
    }

    void UpdatedMatch() {
        // Match is tested first, because this also runs after its removal.
        if (!Match || Match->Status == MatchStatus::Started) _cracks->SetActive(false);
    }

    engine::Ref<engine::Image> _boardImage, _room;
    engine::Ref<engine::SceneObject> _cracks;
};

const engine::ComponentClass GameplayScreenView::type =
    engine::Describe<GameplayScreenView>("GameplayScreenView",
                                         {{"board", &GameplayScreenView::_boardImage},
                                          {"room", &GameplayScreenView::_room},
                                          {"cracks", &GameplayScreenView::_cracks}},
                                         {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
