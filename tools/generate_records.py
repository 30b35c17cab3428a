#!/usr/bin/env python3
"""Writes the structures that travel between client and server, and the tables by which they are read and written.

    record DiceInfo  # answer of Roll
      std::vector<int>  Dices   "dices"
      std::int64_t      UserId  "userId"  text-number
      int               Limit   "limit"   = 196

    request GetXPRequest  POST "/getXp?api_token="  command GetXp  answer XPData
      std::string  Time  "time"  = now-local

Config.records explains the modes, Requests.records the requests. A dot in a name is a namespace.
"""

import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

from schemas import Includes, Types, fail, fill, qualified, write_if_changed, write_source

FIELD = re.compile(r'(\S+)\s+(\w+)(?:\s+"([^"]*)")?(?:\s+([a-z][\w-]+))?(?:\s+= (.+))?')
REQUEST = re.compile(r'(\w+)\s+(POST|FORM|GET) "(.*?)"(?:\s+command (\w+))?(?:\s+answer (\S+))?')

ROUTES = {"POST": "BACKEND", "FORM": "BACKENDERRORHANDLER", "GET": "WEB"}
MODES = {
    "enum-number": "EnumNumber", "enum-name": "EnumName", "enum-any": "EnumAny", "text-number": "TextNumber",
    "base64json": "Base64Json", "textjson": "TextJson", "html-color": "HtmlColor", "needed": "Needed",
    None: "Plain",
}
# What a request has besides its fields.
TAKEN = {"Answer", "target", "type"}
COMPUTED_DEFAULTS = {
    "now-local": "LocalTimeStamp()", "now-utc": "UtcTimeStamp()", "session": "SessionGuid()", "time-zone": "TimeZone()",
}

HEADER = """\
#pragma once

$includes
namespace game {
struct RecordType;
}

namespace $namespace {

struct $name {
$fields$request    static const game::RecordType type;
};

}  // namespace $namespace
"""

REQUEST_MEMBERS = """\

    using Answer = $answer;
    static constexpr RequestTarget target{RequestType::$route, CommandAlias::$command, "$path"};
"""

SOURCE = """\
#include "backend/records/RecordType.h"
$includes
namespace game {

$definitions
}  // namespace game
"""

DEFINITION = """\
static constexpr RecordField ${id}Fields[] = {
$fields};
const RecordType $type::type{"$type", ${id}Fields};
"""

EMPTY_DEFINITION = """\
const RecordType $type::type{"$type", {}};
"""

FIELD_ROW = """\
    {"$key", offsetof($type, $name), &valueType<decltype($type::$name)>, FieldMode::$mode},
"""


@dataclass
class Record:
    path: str
    request: dict = None
    fields: list = field(default_factory=list)  # of (type, name, key, mode, default)

    @property
    def type(self):
        return self.path.replace(".", "::")

    @property
    def namespace(self):
        return "::".join(["game", *self.path.split(".")[:-1]])

    def header(self, includes):
        names = {name for _, name, *_ in self.fields}
        for type, _, _, _, default in self.fields:
            includes.need(type)
            if default in COMPUTED_DEFAULTS:
                includes.own.add("backend/requests/RequestDefaults.h")
        if self.request:
            includes.own.add("backend/requests/RequestTarget.h")
            includes.need(self.request["answer"])
        return fill(HEADER, includes=includes.text(), namespace=self.namespace, name=self.path.rpartition(".")[2],
                    request=fill(REQUEST_MEMBERS, **self.request) if self.request else "",
                    fields="".join(f"    {qualified(type, names)} {name}{initial_value(default)};\n"
                                   for type, name, _, _, default in self.fields))

    def definition(self):
        rows = "".join(fill(FIELD_ROW, key=key, type=self.type, name=name, mode=MODES[mode])
                       for _, name, key, mode, _ in self.fields if key is not None)
        return fill(DEFINITION if rows else EMPTY_DEFINITION,
                    type=self.type, id=self.path.replace(".", "_"), fields=rows)


def initial_value(default):
    return "{}" if default is None else f" = {COMPUTED_DEFAULTS.get(default, default)}"


def read_records(table):
    records = []
    for number, line in enumerate(table.read_text().splitlines(), 1):
        text = re.sub(r"(^|\s)#.*", "", line).rstrip()
        if text.startswith("record "):
            records.append(Record(text.split()[1]))
        elif text.startswith("request "):
            records.append(read_request(text, f"{table}:{number}"))
        elif text:
            match = FIELD.fullmatch(text.strip())
            if not records or not match or match[4] not in MODES:
                fail(f"{table}:{number}", f"cannot read field '{text.strip()}'")
            if records[-1].request and match[2] in TAKEN:
                fail(f"{table}:{number}", f"'{match[2]}' would hide a member of the request")
            records[-1].fields.append(match.groups())
    return records


def read_request(text, place):
    match = REQUEST.fullmatch(text.removeprefix("request "))
    if not match:
        fail(place, f"cannot read '{text}'")
    name, method, path, command, answer = match.groups()
    return Record(name, dict(route=ROUTES[method], path=path, command=command or "FBInit", answer=answer or "void"))


def main(source_directory, output_directory, game_directory=None):
    """The tables of another program than the game may use the game's types."""
    source, output = Path(source_directory), Path(output_directory)
    types = Types(*([Path(game_directory)] if game_directory else []), source)
    for table in sorted(source.rglob("*.records")):
        records = read_records(table)
        includes = Includes(types, table, may_declare=False)
        for record in records:
            header = types.headers[record.type]
            write_if_changed(output / header, record.header(Includes(types, table)))
            includes.own.add(str(header))
            for type, _, key, *_ in record.fields:
                if key is not None:
                    includes.need(type)
        folder = table.parent.relative_to(source)
        write_source(output / folder / f"{table.stem}Records.cpp", fill(
            SOURCE, includes=includes.text(), definitions="\n".join(record.definition() for record in records)))


if __name__ == "__main__":
    main(*sys.argv[1:])
