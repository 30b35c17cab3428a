#pragma once

#include <string_view>

namespace game {

/// How many frames all input stops after a tap on the element: 0 for most.
int FramesToBlockAfter(std::string_view element);

/// What the element of a view reports, a bit for each InputEventType: clicks, unless it needs others. The numbers are
/// those of ViewsLookup.
int EventsMaskOf(int view, int element);

}  // namespace game
