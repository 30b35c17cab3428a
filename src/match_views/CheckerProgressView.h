#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"

namespace engine {
class Text;
}  // namespace engine

namespace game {

/// By how many borne-off checkers the player leads, or is behind. It appears with the first lead of a match.
class CheckerProgressView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, MatchComponent> Match{*this, &CheckerProgressView::UpdatedMatch,
                                                    ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, PointComponent, OutComponent> BorneOff{*this, &CheckerProgressView::UpdatedLead};

private:
    void UpdatedMatch();
    void UpdatedLead();

    engine::Ref<engine::SceneObject> _panel;
    engine::Ref<engine::Text> _text;
};

}  // namespace game
