#!/usr/bin/env python3
"""Draws a contact sheet of every family of rendered pictures, to judge them side by side.

Each picture is shown on dark and on light ground, at full size and at its smallest use size.
Nine-slice pictures are shown once, a third wider than drawn, to see them stretch.

    art_sheets.py RENDERED SHEETS      RENDERED is where render_art.py put its pictures
"""

import subprocess
import sys
from base64 import b64encode
from collections import defaultdict
from concurrent.futures import ThreadPoolExecutor
from html import escape
from pathlib import Path

SHEET, GAP, LABEL, LARGEST = 2400, 20, 30, 400
SMALLEST = {"checkers": 36, "coins": 28, "emoji": 56, "flags": 46, "icons": 24, "places": 200, "portraits": 70}
GROUNDS = ("#1F443E", "#FBF1DC"), ("#F5E7C9", "#2B1810")  # with the colour of icons on them


class Picture:
    def __init__(self, line, folder):
        self.name, *columns = line.split("\t")
        self.width, self.height, *rest = map(float, columns)
        self.slices, self.density, self.outset, self.tile = rest[:4], rest[4], rest[5:9], rest[9]
        self.file = folder / f"{self.name}.png"
        self.family, self.short = self.name.split("/")

    def image(self):
        data = b64encode(self.file.read_bytes()).decode()
        return (f'<image id="{self.short}" width="{self.width:g}" height="{self.height:g}"'
                f' preserveAspectRatio="none" href="data:image/png;base64,{data}"/>')

    def draw(self, x, y, width, height):
        """The picture in a rectangle, its corners kept."""
        left, top, right, bottom = self.slices
        across = cuts(self.width, left, right, x, width)
        down = cuts(self.height, top, bottom, y, height)
        return "".join(
            f'<svg x="{to_x:g}" y="{to_y:g}" width="{to_w:g}" height="{to_h:g}" viewBox="{from_x:g} {from_y:g} {w:g} {h:g}"'
            f' preserveAspectRatio="none"><use href="#{self.short}"/></svg>'
            for from_x, w, to_x, to_w in across for from_y, h, to_y, to_h in down if w and h and to_w and to_h)


def cuts(size, first, last, start, length):
    """Where the three parts of a side come from and go to: start and length of each."""
    if not first + last:
        return [(0, size, start, length)]
    fit = min(1, length / (first + last))
    return [(0, first, start, first * fit), (first, size - first - last, start + first * fit, length - (first + last) * fit),
            (size - last, last, start + length - last * fit, last * fit)]


def cell(picture):
    """The picture on both grounds, with its name; gives width, height and drawing."""
    scale = min(1, LARGEST / max(picture.width, picture.height))
    if any(picture.slices):
        sizes = [(round(picture.width * 4 / 3), picture.height)]
    else:
        small = SMALLEST.get(picture.family, 64) / max(picture.width, picture.height)
        sizes = [(picture.width * s, picture.height * s) for s in (scale, min(small, scale))]
    ground_width = sum(w for w, _ in sizes) + (len(sizes) + 1) * GAP
    height = max(h for _, h in sizes) + 2 * GAP
    drawing = f'<text x="4" y="20">{escape(picture.short)}</text>'
    for i, (ground, tint) in enumerate(GROUNDS):
        x = i * ground_width
        drawing += f'<rect x="{x:g}" y="{LABEL}" width="{ground_width:g}" height="{height:g}" fill="{ground}"/>'
        pictures, at = "", x + GAP
        for w, h in sizes:
            pictures += picture.draw(at, LABEL + (height - h) / 2, w, h)
            at += w + GAP
        drawing += f'<g filter="url(#{"ink" if i else "ivory"})">{pictures}</g>' if picture.family == "icons" else pictures
    return 2 * ground_width, height + LABEL, drawing


def sheet(family, pictures):
    x = y = row = 0
    cells = ""
    for picture in pictures:
        width, height, drawing = cell(picture)
        if x and x + width > SHEET:
            x, y, row = 0, y + row + GAP, 0
        cells += f'<g transform="translate({x:g} {y:g})">{drawing}</g>'
        x, row = x + width + GAP, max(row, height)
    tints = "".join(f'<filter id="{name}"><feFlood flood-color="{tint}"/><feComposite in2="SourceAlpha" operator="in"/></filter>'
                    for name, (_, tint) in zip(("ivory", "ink"), GROUNDS))
    images = "".join(picture.image() for picture in pictures)
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{SHEET}" height="{y + row:g}" font-family="Lato" font-size="18">'
            f'<defs>{tints}{images}</defs><rect width="100%" height="100%" fill="#8C8378"/>{cells}</svg>')


def main(rendered, sheets):
    rendered, sheets = Path(rendered), Path(sheets)
    families = defaultdict(list)
    for line in (rendered / "index.tsv").read_text().splitlines():
        picture = Picture(line, rendered)
        families[picture.family].append(picture)
    sheets.mkdir(parents=True, exist_ok=True)

    def draw(family):
        subprocess.run(["rsvg-convert", "--unlimited", "-o", sheets / f"{family}.png"],
                       input=sheet(family, families[family]).encode(), check=True)

    with ThreadPoolExecutor(4) as pool:
        list(pool.map(draw, families))


if __name__ == "__main__":
    main(*sys.argv[1:])
