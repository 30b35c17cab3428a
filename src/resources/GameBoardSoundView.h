#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// Dice sound on the board when they are thrown, checkers when they land. It belongs to the board's view.
class GameBoardSoundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
};

}  // namespace game
