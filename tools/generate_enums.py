#!/usr/bin/env python3
"""Writes the C++ enumerations, with their names, from the tables <Folder>.enums:

    enum GameState { Initialising = 0, SignIn, CustomPreloader }
    enum CouponType { None = 0, CoinsItem = 1 "item", Location = 2 "location" }
    flags TextureFlags { None = 0, Flipped = 1, Scaled = 2 }
    enum MatchPopup of PopupAlias { Resign, YouLost }

A text after a value is its form on the wire, where that isn't the name. A dot in a name is a namespace.

An enumeration "of" another one is a part of it, with a header of its own: MatchPopup::Resign is a PopupAlias. So a new
value compiles only the files that know its part.
"""

import re
import sys
from collections import Counter
from dataclasses import dataclass
from pathlib import Path

from schemas import fail, fill, split_commas, write_if_changed, write_source

ENUM = re.compile(r"^(enum|flags) ([\w.]+)(?: of (\w+))? \{([^}]*)\}", re.MULTILINE)
PART_SIZE = 100  # A part may grow by so much without moving the numbers of the next one.
MEMBER = re.compile(r'(\w+)(?: = (-?\d+))?(?: "(.*)")?')

HEADER = """\
#pragma once

#include "util/Enum.h"

namespace $namespace {

enum class $name { $members };

const game::EnumType& EnumTypeOf($name);
$operators
}  // namespace $namespace
"""

OPERATORS = """
constexpr $name operator|($name a, $name b) { return $name(int(a) | int(b)); }
constexpr $name operator&($name a, $name b) { return $name(int(a) & int(b)); }
constexpr $name operator~($name a) { return $name(~int(a)); }
"""

PART_HEADER = """\
#pragma once

#include "util/WideEnums.h"

namespace $namespace::$name {
inline constexpr $whole $members;
}  // namespace $namespace::$name
"""

SOURCE = """\
$includes
$definitions"""

DEFINITION = """\
namespace $namespace {
static constexpr game::EnumType::Member ${name}Members[] = {$members};
const game::EnumType& EnumTypeOf($name) {
    static constexpr game::EnumType type{${name}Members, $is_flags};
    return type;
}
}  // namespace $namespace
"""


@dataclass
class Enum:
    path: str
    is_flags: bool
    members: list  # of (name, value, text)
    whole: str = ""  # the enumeration that this is a part of

    def fill(self, template, **values):
        *scopes, name = self.path.split(".")
        return fill(template, namespace="::".join(["game", *scopes]), name=name, **values)

    def header(self):
        if self.whole:
            return self.fill(PART_HEADER, whole=self.whole,
                             members=", ".join(f"{name}{{{value}}}" for name, value, _ in self.members))
        return self.fill(HEADER, members=", ".join(f"{name} = {value}" for name, value, _ in self.members),
                         operators=self.fill(OPERATORS) if self.is_flags else "")

    def definition(self):
        return self.fill(DEFINITION, is_flags=str(self.is_flags).lower(),
                         members=", ".join(f'{{{value}, "{name}", "{text}"}}' for name, value, text in self.members))


def read_enums(table):
    text = re.sub(r"#.*", "", table.read_text())
    enums, parts = [], Counter()
    for kind, path, whole, members in ENUM.findall(text):
        enums.append(Enum(path, kind == "flags", read_members(members, table, parts[whole] * PART_SIZE), whole))
        parts[whole] += bool(whole)
    if ENUM.sub("", text).strip():
        fail(table, f"cannot read '{ENUM.sub('', text).split()[0]}'")
    return enums


def read_members(text, table, next_value):
    members = []
    for part in split_commas(text):
        match = MEMBER.fullmatch(part)
        if not match:
            fail(table, f"cannot read member '{part}'")
        name, value, wire_text = match.groups()
        value = next_value if value is None else int(value)
        members.append((name, value, name if wire_text is None else wire_text))
        next_value = value + 1
    return members


def join_parts(enums):
    """Each enumeration once, with the members of all its parts."""
    joined = {}
    for enum in enums:
        name = enum.whole or enum.path
        joined.setdefault(name, Enum(name, enum.is_flags, [])).members.extend(enum.members)
    return joined.values()


def main(source_directory, output_directory):
    source, output = Path(source_directory), Path(output_directory)
    for table in sorted(source.rglob("*.enums")):
        folder = table.parent.relative_to(source)
        enums = read_enums(table)
        headers = [folder / (enum.path.replace(".", "/") + ".h") for enum in enums]
        for enum, header in zip(enums, headers):
            write_if_changed(output / header, enum.header())
        write_source(output / folder / f"{table.stem}Enums.cpp", fill(
            SOURCE, includes="".join(f'#include "{header}"\n' for header in headers),
            definitions="\n".join(enum.definition() for enum in join_parts(enums))))


if __name__ == "__main__":
    main(*sys.argv[1:])
