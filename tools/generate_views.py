#!/usr/bin/env python3
"""Writes the ids of views and their elements from the table ViewsLookup.views:

    AnnouncementPopupView: ActionButton CloseButton OpenUrlButton

Names are numbered in the order in which they first appear; an element has one id in all views.
"""

import re
import sys
from pathlib import Path

from schemas import fail, fill, write_if_changed, write_source

HEADER = """\
#pragma once

#include <string_view>

/// The ids by which input events name views and their elements.
namespace game::ViewsLookup {

inline constexpr int UnknownAliasId = -1;

int GetIdByElement(std::string_view name);
/// Empty for an unknown id.
std::string_view GetElementNameById(int id);

}  // namespace game::ViewsLookup
"""

VIEW = """\
#pragma once

namespace game::ViewsLookup {

inline constexpr int ${view}Name = $id;

namespace $view {
$elements}

}  // namespace game::ViewsLookup
"""

SOURCE = """\
#include "app/ViewsLookup.h"

#include <algorithm>
#include <iterator>

namespace game::ViewsLookup {

static constexpr std::string_view names[] = {$names};

int GetIdByElement(std::string_view name) {
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? UnknownAliasId : static_cast<int>(found - names);
}

std::string_view GetElementNameById(int id) {
    return id < 0 || id >= static_cast<int>(std::size(names)) ? std::string_view() : names[id];
}

}  // namespace game::ViewsLookup
"""


def read_views(table):
    """The elements of each view. A long line goes on in the next one, which is indented."""
    views, elements = {}, []
    for number, line in enumerate(table.read_text().splitlines(), 1):
        view, colon, names = re.sub(r"#.*", "", line).rpartition(":")
        if view in views:
            fail(f"{table}:{number}", f"there is another '{view}'")
        if colon:
            elements = views[view] = []
        elif names and not names[0].isspace():
            fail(f"{table}:{number}", f"a view's name ends with a colon: '{names}'")
        elements += names.split()
    return views


def main(source_directory, output_directory):
    source, output = Path(source_directory), Path(output_directory)
    views = read_views(source / "app/ViewsLookup.views")
    ids = {}
    for view, elements in views.items():
        for name in [view, *elements]:
            ids.setdefault(name, len(ids))

    write_if_changed(output / "app/ViewsLookup.h", HEADER)
    for view, elements in views.items():
        write_if_changed(output / f"views/{view}.h", fill(VIEW, view=view, id=ids[view], elements="".join(
            f"inline constexpr int {element} = {ids[element]};\n" for element in elements)))
    write_source(output / "app/ViewsLookup.cpp", fill(SOURCE, names=", ".join(f'"{name}"' for name in ids)))


if __name__ == "__main__":
    main(*sys.argv[1:])
