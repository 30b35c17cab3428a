#pragma once

#include "app/DataGroup.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"

namespace engine {
class Image;
}

namespace game {

/// The match as a whole: the table in its room and the felt of its board, which may be broken before the match is over.
class GameplayScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, BoardResourcesComponent> BoardResources{*this, &GameplayScreenView::UpdatedBoard};
    DataGroup<GameResourcesEntity, BoardRoomComponent> BoardRoom{*this, &GameplayScreenView::UpdatedRoom};
    DataGroup<PopupEntity, ShowBenchmarkCompletedPopupComponent> Stage{*this, &GameplayScreenView::UpdatedStage};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &GameplayScreenView::UpdatedMatch,
                                                    ecs::GroupEvent::AddedOrRemoved};

private:
    void UpdatedBoard();
    void UpdatedRoom();
    void UpdatedStage();
    void UpdatedMatch();

    engine::Ref<engine::Image> _boardImage, _room;
    engine::Ref<engine::SceneObject> _cracks;
};

}  // namespace game
