#!/usr/bin/env python3
"""Listens to the rendered sounds: equally loud in each family, no peaks too high, no clicks, no seams."""

import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import numpy

from render_sounds import MOMENT
from sounds.instruments import RATE, gain
from sounds.levels import loudness, peak

LOUDNESS_SPREAD = 2          # dB between the softest and the loudest of a family
HIGHEST_PEAK = -3            # dB
QUIET_ENDS = -46             # dB, at the first sample and in the last millisecond
MUSIC_BYTES = 12_000_000
LOOP_SECONDS = (60, 120)     # of music


def decode(path):
    channels = subprocess.run(["ogginfo", path], capture_output=True, text=True, check=True).stdout.count("Channels: 2") + 1
    raw = subprocess.run(["oggdec", "-Q", "-R", "-o", "-", path], capture_output=True, check=True).stdout
    return numpy.frombuffer(raw, "<i2").reshape(-1, channels).T / 32768


def faults(sound, loop, music):
    if peak(sound) > HIGHEST_PEAK:
        yield f"a peak of {peak(sound):.1f} dB"
    if loop:
        around = numpy.concatenate([sound[:, -RATE // 20:], sound[:, :RATE // 20]], axis=1)
        bends = numpy.abs(numpy.diff(around, 2)).max(axis=0)
        seam = len(bends) // 2
        if bends[seam - 2:seam + 3].max() > 2 * numpy.delete(bends, range(seam - 2, seam + 3)).max() + gain(-60):
            yield "a click where the loop starts again"
    elif max(peak(sound[:, :1]), peak(sound[:, -RATE // 1000:])) > QUIET_ENDS:
        yield "a click at its start or end"
    if loop and music and not LOOP_SECONDS[0] <= sound.shape[1] / RATE <= LOOP_SECONDS[1]:
        yield f"a length of {sound.shape[1] / RATE:.0f} s"


def examine(folder, line):
    """Family, loudness and faults of a sound and its variants."""
    name, family, variants, loop = line.split("\t")
    music = family == "music"
    for variant in range(1, int(variants) + 1):
        file = name if variant == 1 else f"{name}~{variant}"
        sound = decode(folder / f"{file}.ogg")
        yield file, family, loudness(sound, None if music else MOMENT), list(faults(sound, loop == "1", music))


def main(folder):
    folder = Path(folder)
    lines = (folder / "index.tsv").read_text().splitlines()
    with ThreadPoolExecutor(8) as pool:
        sounds = [sound for found in pool.map(lambda line: list(examine(folder, line)), lines) for sound in found]
    errors = [f"{name}: {fault}" for name, _, _, found in sounds for fault in found]
    for family in sorted({family for _, family, _, _ in sounds}):
        levels = {name: level for name, of, level, _ in sounds if of == family}
        softest, loudest = min(levels, key=levels.get), max(levels, key=levels.get)
        if levels[loudest] - levels[softest] > LOUDNESS_SPREAD:
            errors.append(f"{family}: {softest} has {levels[softest]:.1f} dB, {loudest} {levels[loudest]:.1f} dB")
    music = sum((folder / f"{name}.ogg").stat().st_size for name, family, _, _ in sounds if family == "music")
    if music > MUSIC_BYTES:
        errors.append(f"music: {music / 1e6:.1f} MB")
    if errors:
        sys.exit("\n".join(errors))


if __name__ == "__main__":
    main(*sys.argv[1:])
