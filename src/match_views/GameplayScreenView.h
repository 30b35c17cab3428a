#pragma once

#include "app/DataGroup.h"
#include "contexts/GameResources.h"

namespace engine {
class Image;
}

namespace game {

/// The match as a whole: the table in its room and the felt of its board.
class GameplayScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, BoardResourcesComponent> BoardResources{*this, &GameplayScreenView::UpdatedBoard};
    DataGroup<GameResourcesEntity, BoardRoomComponent> BoardRoom{*this, &GameplayScreenView::UpdatedRoom};

private:
    void UpdatedBoard();
    void UpdatedRoom();

    engine::Ref<engine::Image> _boardImage, _room;
};

}  // namespace game
