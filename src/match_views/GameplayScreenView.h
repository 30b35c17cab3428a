#pragma once

#include "app/DataGroup.h"
#include "contexts/GameResources.h"
#include "ui/IAbstractListener.h"
#include "ui/IEventInjectable.h"

namespace engine {
class Image;
}

namespace game {

struct GameStateComponent;

/// The match as a whole: the table in its room and the felt of its board, there while one is played.
class GameplayScreenView final : public ReactiveViewBase,
                                 public IEventInjectable,
                                 public IAbstractListener<GameStateComponent> {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;
    void Updated(const GameStateComponent& state) override;

    DataGroup<GameResourcesEntity, BoardResourcesComponent> BoardResources{*this,
                                                                           &GameplayScreenView::UpdatedResources};
    DataGroup<GameResourcesEntity, BoardRoomComponent> BoardRoom{*this, &GameplayScreenView::UpdatedResources};

private:
    void ViewEnable() override { UpdatedResources(); }
    void UpdatedResources();

    engine::Ref<engine::Image> _boardImage, _room;
};

}  // namespace game
