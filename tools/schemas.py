"""What the generators share: the C++ types that the game's tables name, and writing files.

A type lives in the header that bears its name. Enumerations (.enums) and records (.records) get theirs from the
generators, the others are written by hand. So no table lists includes: they follow from the types of its fields.
"""

import re
import sys
from pathlib import Path
from string import Template

STANDARD_HEADERS = {
    "any": "any", "array": "array", "exception_ptr": "exception", "function": "functional", "int64_t": "cstdint",
    "map": "map", "optional": "optional", "shared_ptr": "memory", "string": "string", "uint64_t": "cstdint",
    "uint8_t": "cstdint", "vector": "vector",
}
ENGINE_HEADERS = {
    "AssetBundlePtr": "assets/Assets.h", "Color": "Math.h", "LogType": "Log.h", "Rectangle": "Math.h",
    "Ref": "scene/Ref.h", "SceneLoadMode": "scene/Scene.h", "SoundClipPtr": "assets/Assets.h",
    "SpritePtr": "assets/Assets.h", "Vector2": "Math.h", "Vector3": "Math.h",
}
ENGINE_STRUCTS = {"engine::InputEventData"}
BUILT_IN = {"bool", "double", "float", "int", "unsigned", "void", ""}
# Many contexts hold them, few files name their values: contexts only declare them.
WIDE_ENUMS = {"GameplayPlayerType", "LocationTypeEnum", "PopupAlias"}
HOLDS_BY_POINTER = {"std::shared_ptr", "engine::Ref"}


def fail(place, message):
    sys.exit(f"{place}: error: {message}")


def fill(template, **values):
    return Template(template).substitute(values)


def write_if_changed(path, text):
    """Keeps the time stamp of an unchanged file, so that nothing is compiled again for it."""
    path.parent.mkdir(parents=True, exist_ok=True)
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def write_source(path, text):
    """Also tells the build that there is this file to compile."""
    write_if_changed(path, text)
    print(path, end=";")


def split_commas(text):
    """Splits at the commas outside of < >, ( ) and { }."""
    parts, depth = [""], 0
    for character in text:
        depth += (character in "<({") - (character in ">)}")
        if character == "," and depth == 0:
            parts.append("")
        else:
            parts[-1] += character
    return [part.strip() for part in parts if part.strip()]


def qualified(type, field_names):
    """Names game:: for a type that a field of the same structure hides by bearing its name."""
    return re.sub(r"(?<![\w:])\w+(?![\w:])", lambda word: "game::" * (word[0] in field_names) + word[0], type)


class Types:
    """Knows the header of every type of the game, and of those in further folders."""

    def __init__(self, *sources):
        self.headers = {}
        self.records = set()
        for source in sources:
            self.read(source)

    def read(self, source):
        for table in sorted(source.rglob("*.enums")) + sorted(source.rglob("*.records")):
            folder = table.parent.relative_to(source)
            for name in re.findall(r"^(?:enum|flags|record|request) ([\w.]+)", table.read_text(), re.MULTILINE):
                self.add(name.replace(".", "::"), folder / (name.replace(".", "/") + ".h"), table)
                if table.suffix == ".records":
                    self.records.add(name.replace(".", "::"))
        for header in sorted(source.rglob("*.h")):
            if header.relative_to(source).parts[0] not in ("ecs", "engine"):
                self.headers.setdefault(header.stem, header.relative_to(source))

    def add(self, name, header, table):
        if name in self.headers:
            fail(table, f"there is another '{name}', {self.headers[name]}")
        self.headers[name] = header


class Includes:
    """Collects what a file needs for the types of its fields: includes, or declarations where these will do."""

    def __init__(self, types, place, may_declare=True, declares_enums=False):
        self.declares_enums = declares_enums
        self.types, self.place, self.may_declare = types, place, may_declare
        self.standard, self.own, self.declared = set(), set(), set()

    def need(self, type, by_pointer=False):
        type = type.strip()
        if type.endswith("*"):
            return self.need(type[:-1], by_pointer=True)
        name, _, arguments = type.partition("<")
        for argument in re.split(r"[()]", arguments[:-1]) if name == "std::function" else split_commas(arguments[:-1]):
            self.need(argument, by_pointer or name in HOLDS_BY_POINTER)
        self.need_name(name, by_pointer and not arguments)

    def need_name(self, name, may_declare):
        if name in BUILT_IN or name.isdigit():
            return
        scope, _, bare = name.rpartition("::")
        if scope == "std":
            if bare not in STANDARD_HEADERS:
                fail(self.place, f"tools/schemas.py doesn't say which header has '{name}'")
            self.standard.add(STANDARD_HEADERS[bare])
        elif scope == "engine" and bare in ENGINE_HEADERS:
            self.own.add(f"engine/{ENGINE_HEADERS[bare]}")
        elif self.declares_enums and name in WIDE_ENUMS:
            self.declared.add(f"game::{name}")
        elif may_declare and self.may_declare:
            self.declared.add(name if scope == "engine" else f"game::{name}")
        elif name in self.types.headers:
            self.own.add(str(self.types.headers[name]))
        else:
            fail(self.place, f"no header of the game is named after '{name}'")

    def text(self):
        return "\n".join(filter(None, [
            "".join(f"#include <{header}>\n" for header in sorted(self.standard)),
            "".join(f'#include "{header}"\n' for header in sorted(self.own)),
            "".join(map(self.declarations, sorted({name.rpartition("::")[0] for name in self.declared})))]))

    def declarations(self, scope):
        names = sorted(name.rpartition("::")[2] for name in self.declared if name.rpartition("::")[0] == scope)
        classes = "".join(f"{self.keyword(scope, name)} {name};\n" for name in names)
        return f"namespace {scope} {{\n{classes}}}\n"

    def keyword(self, scope, name):
        full_name = f"{scope}::{name}"
        if name in WIDE_ENUMS:
            return "enum class"
        is_struct = (full_name.removeprefix("game::") in self.types.records or full_name in ENGINE_STRUCTS
                     or scope != "engine" and name.endswith("Component"))
        return "struct" if is_struct else "class"
