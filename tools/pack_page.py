#!/usr/bin/env python3
"""Puts together the page that browsers play: what the first screen needs in a few small files, all else by address.

usage: pack_page.py PAGE ASSETS PROGRAM OUTPUT
"""

import json
import runpy
import struct
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

from pack_bundles import pack_all

SOURCES = Path(__file__).resolve().parents[1] / "assets"
# Letters that the game's own texts use; browsers have the others themselves.
LETTERS = "U+0020-007E,U+00A0-00FF,U+0100-017F,U+2010-2026,U+2030,U+2039-203A,U+20AC,U+2190-2193,U+2212,U+00D7"
# Their licence goes with them, and wants another name for fonts that were changed.
FONTS = {"Titles-Bold": "Vollkorn-Bold", "Text-Regular": "Lato-Regular", "Text-Bold": "Lato-Bold",
         "Text-Black": "Lato-Black", "Text-Italic": "Lato-Italic"}
LICENCES = [Path(f"/usr/share/doc/fonts-{name}/copyright") for name in ("lato", "vollkorn")]


def make(made, source, *command):
    """Runs the command if the source has changed since."""
    if not made.exists() or made.stat().st_mtime < source.stat().st_mtime:
        made.parent.mkdir(parents=True, exist_ok=True)
        subprocess.run(command, check=True, stderr=subprocess.DEVNULL)


def shrink(picture):
    """Beside the picture itself, for browsers that can read it."""
    smaller = picture.with_name(picture.name + ".webp")
    make(smaller, picture, "cwebp", "-q", "90", "-sharp_yuv", picture, "-o", smaller)


def speak_plainly(sound):
    """Beside the sound itself, for browsers that can't read it."""
    plain = sound.with_name(sound.name + ".mp3")
    make(plain, sound, "sh", "-c", 'oggdec -Q -o - "$0" | lame --quiet -V 5 - "$1"', sound, plain)


def compress(file):
    packed, older = (file.with_name(file.name + ending) for ending in (".br", ".gz"))
    make(packed, file, "brotli", "--force", "--no-copy-stat", "--quality=11", f"--output={packed}", file)
    # Browsers ask for the better one only on encrypted ways and on the server's own machine.
    make(older, file, "sh", "-c", 'gzip --best --no-name --stdout "$0" > "$1"', file, older)


def cut(font, made):
    """Only the letters that the game's own texts use, without the help for coarse screens. Of its names only those stay
    that tell its makers and its licence."""
    make(made, font, "sh", "-c", 'hb-subset "$0" --unicodes="$2" --layout-features+=lnum --no-hinting --name-IDs=0,13,14 '
         '--output-file="$1" && woff2_compress "$1" && rm "$1"', font, made.with_suffix(".ttf"), LETTERS)


def length(sound):
    """Seconds of an OGG file: the samples that its last page counts, by those of a second."""
    content = sound.read_bytes()
    samples = struct.unpack_from("<q", content, content.rindex(b"OggS") + 6)[0]
    return samples / struct.unpack_from("<i", content, content.index(b"\x01vorbis") + 12)[0]


def sounds(folder):
    """The list of sounds, with the lengths of their variants as a further column."""
    lines = []
    for line in (folder / "index.tsv").read_text().splitlines():
        name, _, variants, _ = line.split("\t")
        files = [folder / f"{name}{f'~{number}' if number > 1 else ''}.ogg" for number in range(1, int(variants) + 1)]
        lines.append(line + "\t" + ",".join(f"{length(file):.3f}" for file in files))
    return ("\n".join(lines) + "\n").encode()


def popups(assets):
    """Their bundles, without the first board: browsers fetch it when it is played."""
    bundles = runpy.run_path(str(SOURCES / "popups.py"))["bundles"]()
    with tempfile.TemporaryDirectory() as folder:
        pack_all({name: content for name, content in bundles.items() if name.endswith("_web")}, assets, Path(folder),
                 ["WebGL"])
        return {f"assets/bundles/{path.relative_to(folder)}": path.read_bytes()
                for path in (Path(folder) / "WebGL", *(Path(folder) / "popups").iterdir())}


def first_files(assets):
    """All that is text, and what is read without waiting."""
    paths = [path for folder in ("views", "animators") for path in sorted((assets / folder).rglob("*.xml"))]
    paths += [assets / name for name in ("palette.xml", "ApplicationEmbedVariables.json", "art/index.tsv")]
    return {**{f"assets/{path.relative_to(assets)}": path.read_bytes() for path in paths},
            "assets/sounds/index.tsv": sounds(assets / "sounds"), **popups(assets)}


def latest_change(*folders):
    return max(file.stat().st_mtime_ns for folder in folders for file in folder.rglob("*"))


def write(file, content):
    """Unless it is there already."""
    if not file.exists() or file.read_bytes() != content:
        file.write_bytes(content)


def main(page, assets, program, output):
    output.mkdir(parents=True, exist_ok=True)
    with ThreadPoolExecutor() as workers:
        list(workers.map(shrink, (assets / "art").rglob("*.png")))
        list(workers.map(speak_plainly, (assets / "sounds").glob("*.ogg")))
    for name, font in FONTS.items():
        cut(assets / f"fonts/{font}.ttf", output / f"fonts/{name}.woff2")
    write(output / "fonts/licences.txt", b"\n\n".join(licence.read_bytes() for licence in LICENCES))
    icon = SOURCES / "art/backgrounds/app-icon.svg"
    for name, width in (("icon", 320), ("icon-192", 192), ("icon-512", 512)):
        made = output / f"{name}.png"
        make(made, icon, "rsvg-convert", f"--width={width}", icon, "--output", made)
    shrink(output / "icon.png")

    # The page's own stand before those that the server has for all.
    pack_all(runpy.run_path(str(SOURCES / "bundles.py"))["bundles"](), assets, output / "bundles/WebGL", ["WebGL"],
             ".png.webp")

    # Their sizes by their paths, and then the files one after the other.
    files = first_files(assets)
    sizes = json.dumps({path: len(content) for path, content in files.items()}).encode()
    write(output / "files.bin", b"".join([struct.pack("<I", len(sizes)), sizes, *files.values()]))
    for name in ("pipvale.js", "pipvale.wasm"):
        write(output / name, (program / name).read_bytes())
    loaded = sum((output / name).stat().st_size for name in ("pipvale.wasm", "files.bin"))
    values = {b"BYTES": loaded, b"VERSION": latest_change(assets / "art", assets / "sounds")}
    for path in page.iterdir():
        content = path.read_bytes()
        for name, value in values.items():
            content = content.replace(name, str(value).encode())
        write(output / path.name, content)
    for file in output.iterdir():
        if file.suffix in (".html", ".css", ".js", ".bin", ".wasm"):
            compress(file)


if __name__ == "__main__":
    main(*map(Path, sys.argv[1:]))
