#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"

namespace engine {
class Image;
}

namespace game {

/// The cube lies with the side that may double next, in the middle before the first double. It is pale while nobody
/// can.
class DoublingCubeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayerDataEntity, WalletComponent> PlayerWallet{*this, &DoublingCubeView::Update};
    DataGroup<OpponentDataEntity, WalletComponent> OpponentWallet{*this, &DoublingCubeView::Update};
    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &DoublingCubeView::Update};
    DataGroup<GameplayEntity, DoubleInfoComponent> DoubleInfo{*this, &DoublingCubeView::Update,
                                                              ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewAwake() override;
    void Update();

    engine::Ref<engine::Image> _cube;
    float _reach = 300;
    /// Where it goes, and how it looks there.
    float _place = 0, _alpha = 1;
    engine::SpritePtr _face;
    int _order = 0;
};

}  // namespace game
