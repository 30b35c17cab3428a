#!/usr/bin/env python3
"""Renders the sounds of assets/sounds to OGG files and lists them for the game.

Effects come from the recipes in FAMILY.recipe, music from NAME.tune; tools/sounds/recipes.py and
tunes.py explain how to write them. A sound with several variants has the files NAME.ogg, NAME~2.ogg,
NAME~3.ogg and so on: the game takes one at random each time, but never the same twice running.

The list index.tsv has a line a sound: name, family, variants, whether it is a loop (0 or 1).
"""

import subprocess
import sys
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

from rendered import render_once
from sounds import recipes, tunes
from sounds.instruments import RATE
from sounds.levels import levelled

MUSIC = -25    # dB, over the whole tune
MOMENT = .2    # seconds over which a short sound is as loud as its recipe says


def encode(sound, path):
    samples = (sound.T * 32767).round().astype("<i2").tobytes()
    quality = "2" if sound.shape[0] == 2 else "3"
    subprocess.run(["oggenc", "-Q", "-s", "1", "-q", quality, "-r", "-R", str(RATE), "-C", str(sound.shape[0]), "-o", path, "-"],
                   input=samples, check=True)


def render_effect(path, name, sound, lines, variant, loudness):
    encode(levelled(recipes.render(name, sound, lines, variant), loudness, MOMENT), path)


def render_tune(path, source):
    encode(levelled(tunes.render(source), MUSIC, None), path)


def read_sounds(source):
    """The lines of the list, and every file with what it is made from."""
    index, jobs = [], []
    for path in sorted(source.glob("*.recipe")):
        loudness, sounds = recipes.read(path)
        for name, sound, lines in sounds:
            variants = int(sound["variants"])
            index.append(f"{name}\t{path.stem}\t{variants}\t{int(sound['loop'] > 0)}")
            for variant in range(1, variants + 1):
                file = name if variant == 1 else f"{name}~{variant}"
                jobs.append((file, render_effect, (name, sound, lines, variant, loudness)))
    for path in sorted(source.glob("*.tune")):
        index.append(f"{path.stem}\tmusic\t1\t{int('ending' not in path.read_text())}")
        jobs.append((path.stem, render_tune, (path,)))
    return index, jobs


def render(output, tools, name, make, ingredients):
    text = ingredients[0].read_text() if make is render_tune else repr(ingredients)
    render_once(output / f"{name}.ogg", tools + text, lambda path: make(path, *ingredients))


def main(source, output):
    source, output = Path(source), Path(output)
    index, jobs = read_sounds(source)
    output.mkdir(parents=True, exist_ok=True)
    tools = "".join(path.read_text() for path in [Path(__file__), *sorted(Path(__file__).parent.glob("sounds/*.py"))])
    with ProcessPoolExecutor(8) as pool:
        # The tunes take longest, so they start first.
        for job in [pool.submit(render, output, tools, *job) for job in reversed(jobs)]:
            job.result()
    names = {name for name, _, _ in jobs}
    for path in [*output.glob("*.ogg"), *output.glob("*.stamp")]:
        if path.stem not in names:
            path.unlink()
    (output / "index.tsv").write_text("\n".join(sorted(index)) + "\n")


if __name__ == "__main__":
    main(*sys.argv[1:])
