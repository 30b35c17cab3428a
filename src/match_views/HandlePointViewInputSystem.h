#pragma once

#include "ui/input/HandleViewInputSystem.h"

namespace game {

class GameplayContext;

/// The player's hand on the board: a tap moves a checker by itself, a drag takes it where it is dropped. What is
/// possible is known to the logic; this only asks.
class HandlePointViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandlePointViewInputSystem(Contexts& contexts);

private:
    void OnPress(int point);
    void OnClick(int point);
    void OnBeginDrag(int point);
    void OnDrag(int point);
    void OnDrop(int point);
    void OnEndDrag(int point);

    bool IsMyMove() const;
    void NoAvailablePasses(int point);

    Contexts& _contexts;
    GameplayContext& _gameplay;
};

}  // namespace game
