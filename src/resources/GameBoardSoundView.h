#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// The dice and checkers of a match as they sound on its board. It belongs to the board's view.
class GameBoardSoundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;

    /// A checker that was dragged is there at once; others land when their way is over.
    void DragChange();
    void TurnCompleted();

    /// Checkers on their way. Below 0 they are on their way back.
    int _tweenStartedCount = 0;
    /// Since a checker was taken up or put down, for a moment.
    engine::Subscription _pointDragged;
};

}  // namespace game
