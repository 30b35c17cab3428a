#pragma once

#include <array>

#include "engine/Math.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Component.h"

namespace game {

/// Two dice that are thrown together.
class DiceView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// How they look; without a design they are the inn's.
    engine::AssetBundlePtr design;

    /// So that the first throw needn't wait for its pictures.
    static void Prepare(const engine::AssetBundlePtr& design);
    /// Until they lie still.
    engine::Routine Throw(std::array<int, 2> values, engine::Vector2 from, engine::Vector2 to);
    /// Until then they can still be read.
    engine::Routine Leave(float seconds);
    /// The lights are the moves that a double still has; a die without moves is dark.
    void ShowMoves(int number, int lights, int moves);

private:
    engine::SceneObject& Die(int number) const { return number == 0 ? *_firstDie : *_secondDie; }

    engine::Ref<engine::SceneObject> _firstDie, _secondDie;
};

}  // namespace game
