#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"

namespace game {

class Light;

/// One of the 28 places of the board, by its view id: where the player taps, and the brass pip that says what is
/// possible there. It takes its place by itself.
class PointView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    int PointId() const { return _pointId; }

    DataGroup<GameplayEntity, PointHighlightedComponent> Highlighted{*this, &PointView::UpdateMarks,
                                                                     ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, PointGlowedComponent> Glowed{*this, &PointView::UpdateMarks,
                                                           ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, PointHoverComponent> Hover{*this, &PointView::UpdateMarks,
                                                         ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, PassComponent> Passes{*this, &PointView::UpdateMarks, ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewAwake() override;
    void UpdateMarks();
    /// Whether it is lit because a checker may leave it, not because one may come.
    bool IsSource(const GameplayEntity& point) const;
    bool HasMoved() const;

    int _pointId = 0;
    engine::Ref<Light> _highLightSign, _movedSign;
};

}  // namespace game
