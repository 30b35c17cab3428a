#!/usr/bin/env python3
"""Renders the pictures of assets/art to PNG files and lists them for the game.

A picture is assets/art/FAMILY/NAME.svg, or one of many that a script assets/art/FAMILY.py draws from
a table: its function pictures() gives {"NAME": "<svg ...>"}, with the help of assets/art/kit/drawing.py.
Any picture may use the gradients, filters and symbols of assets/art/kit/*.svg by their ids; only those it
needs are put in.

Attributes of the <svg> element that the game cares about:
    width, height       size in pixels on the 1920 x 1080 screen
    data-slice="48"     corners of a nine-slice picture, or "left top right bottom"
    data-outset="12"    room for shadow round the widget's rectangle, as above: the picture is that much larger
    data-tile="1"       the parts between the corners repeat a whole number of times instead of stretching
    data-density="1.5"  rendered that much larger than its size on the screen

The list index.tsv has a line a picture: path, width, height, the four slice insets, density, the four
outsets, tile (0 or 1).
"""

import importlib.util
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from xml.etree import ElementTree

from rendered import render_once

SVG = "http://www.w3.org/2000/svg"
REFERENCE = re.compile(r"""url\(#([\w-]+)\)|href=["']#([\w-]+)["']""")
ElementTree.register_namespace("", SVG)


def read_kit(folder):
    """The text of every element of the kit that has an id."""
    kit = {}
    for path in sorted(folder.glob("*.svg")):
        for element in ElementTree.parse(path).getroot():
            name = element.get("id")
            if name in kit:
                sys.exit(f"{path}: error: the kit has another '{name}'")
            if name:
                kit[name] = ElementTree.tostring(element, encoding="unicode").replace(f' xmlns="{SVG}"', "")
    return kit


def references(text):
    return {link or use for link, use in REFERENCE.findall(text)}


def with_kit(svg, kit, name):
    """The picture with the kit's elements that it refers to, directly or through others."""
    needed, waiting = {}, references(svg)
    own = set(re.findall(r"""\bid=["']([\w-]+)["']""", svg))
    while waiting:
        reference = waiting.pop()
        if reference in own or reference in needed:
            continue
        if reference not in kit:
            sys.exit(f"{name}: error: nothing is called '{reference}', neither here nor in the kit")
        needed[reference] = kit[reference]
        waiting |= references(kit[reference])
    start = re.search(r"<svg\b[^>]*>", svg).end()
    return f"{svg[:start]}<defs>{''.join(needed[key] for key in sorted(needed))}</defs>{svg[start:]}"


def read_pictures(folder):
    for path in sorted(folder.glob("*/*.svg")):
        if path.parent.name != "kit":
            yield f"{path.parent.name}/{path.stem}", path.read_text()
    sys.path[:0] = [str(folder), str(folder / "kit")]
    for path in sorted(folder.glob("*.py")):
        spec = importlib.util.spec_from_file_location(path.stem, path)
        family = importlib.util.module_from_spec(spec)
        spec.loader.exec_module(family)
        for name, svg in family.pictures().items():
            yield f"{path.stem}/{name}", svg


def sides(text):
    """Left, top, right and bottom; one number stands for all."""
    return text.split() * (4 // len(text.split()))


def attributes(name, svg):
    root = ElementTree.fromstring(svg)
    try:
        width, height = float(root.get("width")), float(root.get("height"))
    except (TypeError, ValueError):
        sys.exit(f"{name}: error: the picture needs a width and a height in pixels")
    density = float(root.get("data-density", "1"))
    columns = [f"{width:g}", f"{height:g}", *sides(root.get("data-slice", "0")), f"{density:g}",
               *sides(root.get("data-outset", "0")), root.get("data-tile", "0")]
    return columns, density


def render(name, svg, density, output):
    """What went wrong, if anything did."""
    def convert(path):
        result = subprocess.run(["rsvg-convert", "--unlimited", "-z", str(density), "-o", path],
                                input=svg.encode(), capture_output=True)
        if result.returncode or result.stderr:
            raise ValueError(result.stderr.decode().strip())

    try:
        render_once(output / f"{name}.png", f"{density} {svg}", convert)
    except ValueError as error:
        return f"{name}: error: {error}"


def remove_left_over(output, names):
    for path in output.glob("*/*.*"):
        if str(path.relative_to(output).with_suffix("")) not in names:
            path.unlink()


def main(source, output):
    source, output = Path(source), Path(output)
    kit = read_kit(source / "kit")
    index, jobs = [], []
    for name, svg in read_pictures(source):
        columns, density = attributes(name, svg)
        index.append("\t".join([name, *columns]))
        jobs.append((name, with_kit(svg, kit, name), density))
    output.mkdir(parents=True, exist_ok=True)
    with ThreadPoolExecutor(8) as pool:
        errors = [error for error in pool.map(lambda job: render(*job, output), jobs) if error]
    if errors:
        sys.exit("\n".join(errors))
    remove_left_over(output, {name for name, _, _ in jobs})
    (output / "index.tsv").write_text("\n".join(sorted(index)) + "\n")


if __name__ == "__main__":
    main(*sys.argv[1:])
