#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace engine {
class Image;
}

namespace game {

/// A small picture of a board with its checkers, as they stand when a match begins.
class BoardView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    struct Sprites {
        engine::SpritePtr board, white, black, whiteOut, blackOut;
    };
    void SetSpriteResources(Sprites sprites);

    /// Counts of white checkers, those of black ones below zero.
    struct Position {
        std::vector<int> points;
        int whiteOut = 0, blackOut = 0, whiteBar = 0, blackBar = 0;
    };
    void Show(const Position& position);

private:
    void Place(int point, int count, const engine::SpritePtr& sprite);

    engine::Ref<engine::Image> _boardImage;
    Sprites _sprites;
    std::vector<engine::Ref<engine::Image>> _checkers;
    std::size_t _used = 0;
};

}  // namespace game
