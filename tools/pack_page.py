#!/usr/bin/env python3
"""Puts together the page that browsers play: what the first screen needs in a few small files, all else by address.

usage: pack_page.py PAGE ASSETS PROGRAM OUTPUT
"""

import json
import runpy
import shutil
import struct
import subprocess
import sys
import tempfile
from pathlib import Path

from pack_bundles import pack_all

# Letters that the game's own files use; browsers have the others themselves.
LETTERS = "U+0020-007E,U+00A0-00FF,U+0100-017F,U+2010-2026,U+2030,U+2039-203A,U+20AC,U+2190-2193,U+2212,U+00D7"
FONTS = ["Vollkorn-Bold", "Lato-Regular", "Lato-Bold", "Lato-Black", "Lato-Italic"]


def length(path):
    """Seconds of an OGG file: the samples that its last page counts, by those of a second."""
    content = path.read_bytes()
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
    bundles = runpy.run_path(str(Path(__file__).parents[1] / "assets/popups.py"))["bundles"]()
    with tempfile.TemporaryDirectory() as folder:
        pack_all({name: content for name, content in bundles.items() if name.endswith("_web")}, assets, Path(folder))
        return {f"assets/bundles/{path.relative_to(folder)}": path.read_bytes()
                for path in (Path(folder) / "WebGL", *(Path(folder) / "popups").iterdir())}


def compress(path):
    """Beside the file itself, for browsers that can read it."""
    subprocess.run(["brotli", "--force", "--keep", "--quality=11", path], check=True)


def main(page, assets, program, output):
    page, assets, program, output = map(Path, (page, assets, program, output))
    (output / "fonts").mkdir(parents=True, exist_ok=True)
    files = {f"assets/{path.relative_to(assets)}": path.read_bytes()
             for folder in ("views", "animators") for path in sorted((assets / folder).rglob("*.xml"))}
    for name in ("palette.xml", "ApplicationEmbedVariables.json", "art/index.tsv"):
        files[f"assets/{name}"] = (assets / name).read_bytes()
    files["assets/sounds/index.tsv"] = sounds(assets / "sounds")
    files.update(popups(assets))
    # A letter for each byte.
    (output / "files.json").write_text(json.dumps({path: content.decode("latin-1") for path, content in files.items()}))
    for font in FONTS:
        subprocess.run(["pyftsubset", assets / f"fonts/{font}.ttf", f"--unicodes={LETTERS}", "--flavor=woff2",
                        "--layout-features=*", f"--output-file={output}/fonts/{font}.woff2"], check=True)
    for name in ("pipvale.js", "pipvale.wasm"):
        shutil.copy(program / name, output)
    shutil.copy(assets / "art/backgrounds/app-icon.png", output / "icon.png")
    loaded = sum((output / name).stat().st_size for name in ("pipvale.wasm", "files.json"))
    for path in page.iterdir():
        (output / path.name).write_text(path.read_text().replace("BYTES", str(loaded)))
    for name in ("index.html", "page.css", "page.js", "pipvale.js", "pipvale.wasm", "files.json"):
        compress(output / name)


if __name__ == "__main__":
    main(*sys.argv[1:])
