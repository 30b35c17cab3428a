#pragma once

#include <span>
#include <vector>

#include "ftue/FtueActionType.h"
#include "popups/PopupAlias.h"

namespace game {

class Contexts;

/// A popup that explains one new thing, when it matters.
struct Hint {
    struct Control {
        int View, Element;
    };

    FtueActionType Type;
    PopupAlias Popup;
    int View;
    /// What it points at. Whoever uses one of them needs the hint no more.
    std::vector<Control> Things;
    /// It comes when this holds, and goes when it doesn't any more.
    bool (*IsItsTime)(Contexts& contexts);
    /// One at each visit to the lobby, and while it shows nothing else can be touched.
    bool IsLesson = false;
};

/// What is explained, and when.
std::span<const Hint> Hints();

}  // namespace game
