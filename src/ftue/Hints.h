#pragma once

#include <span>
#include <vector>

#include "ftue/FtueActionType.h"
#include "util/WideEnums.h"

namespace game {

class Contexts;

/// A popup that explains one new thing, when it matters. Back from a match, players get one of the lobby at most, and
/// none after a new table.
struct Hint {
    struct Control {
        int View, Element;
    };

    FtueActionType Type;
    PopupAlias Popup;
    int View;
    /// What it points at. Whoever uses one of them needs the hint no more.
    std::vector<Control> Things{};
    /// It comes when this holds, and goes when it doesn't any more.
    bool (*IsItsTime)(Contexts& contexts);
    /// While it shows only boards can be chosen beside it: the next tap ends it.
    bool IsLesson = false;
    /// Otherwise it gives way to any other popup.
    bool IsOnPopup = false;
    /// How long its time must have come. In the lobby it comes before the dark of the last popup has gone.
    float Patience = .2f;
    /// Any tap turns them, and after the last it has been read. Only with that are its things awake.
    int Pages = 1;
};

/// What is explained, and when.
std::span<const Hint> Hints();

}  // namespace game
