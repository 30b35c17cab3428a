"""Music from tunes.

    key d dorian                 the notes below carry its sharps and flats by themselves
    tempo 72                     beats a minute
    beats 3                      in a bar
    room 0.3                     how much of the room one hears
    order A B A C                the parts, as they are played; then it starts again
    player harp  level -6  side -0.4  low c3      softer, to the left, and its figures from this note up;
                                                  a second one is harp2

    part A
    chords   d c / g             a chord a bar, by its lowest note; c/g changes in the middle
    harp     1 5 8 10 8 5        a figure: steps above the chord's note, spread evenly over each bar
    flute    d5:2 e5 | f5:3      a melody: notes with their beats (1 if not told)

In both, '-' is silence, '|' ends a bar and, in a figure, '.' holds and '1+5' sounds together; a figure
shorter than the part starts again. For drums and blocks 'x' is a blow and 'o' a soft one. A part may
start as a copy: 'part B like A'. 'ending 2' in place of a loop: it rings out for so many seconds.
"""

import re
import sys
from functools import cached_property
from zlib import crc32

import numpy

from .instruments import MATERIALS, PIPES, RATE, STRINGS, blow, gain, pluck, room, strike
from .notes import Key
from .recipes import folded, settings, trimmed

PLAYER = {"level": 0, "side": 0, "low": "c3"}
BLOWS = {"x": 0, "o": -7}    # dB


def instrument(player):
    return player.rstrip("23")


def melodic(bars):
    return any(re.match("[a-g]", word) for bar in bars for word in bar)


class Tune:
    def __init__(self, path):
        self.values, self.players, self.parts = {"room": ["0.25"], "ending": ["0"]}, {}, {}
        for number, text in enumerate(path.read_text().splitlines(), 1):
            words = text.split("# ")[0].split()
            if words and words[0] != "#":
                try:
                    self.read(*words)
                except (ValueError, KeyError, IndexError) as error:
                    sys.exit(f"{path}:{number}: error: {error}")

    def read(self, name, *words):
        if name == "player":
            if instrument(words[0]) not in [*MATERIALS, *STRINGS, *PIPES]:
                raise ValueError(f"no instrument is called '{words[0]}'")
            self.players[words[0]] = settings(words[1:], PLAYER)
        elif name == "part":
            self.part = self.parts[words[0]] = dict(self.parts[words[2]]) if len(words) > 1 else {}
        elif not self.parts:
            self.values[name] = words
        elif name == "chords":
            self.part["chords"] = [bar.split("/") for bar in words if bar != "|"]
        elif name in self.players:
            self.part[name] = [bar.split() for bar in " ".join(words).split("|")]
            self.check(self.part[name], len(self.part["chords"]))
            list(self.notes(name, self.part))
        else:
            raise ValueError(f"no player is called '{name}'")

    @cached_property
    def key(self):
        return Key(*self.values["key"])

    @cached_property
    def beat(self):
        return 60 / float(self.values["tempo"][0])

    @cached_property
    def beats(self):
        return int(self.values["beats"][0])

    def check(self, bars, expected):
        if not melodic(bars):
            return
        if len(bars) != expected:
            raise ValueError(f"{len(bars)} bars over {expected} of chords")
        for number, bar in enumerate(bars, 1):
            length = sum(float(word.partition(":")[2] or 1) for word in bar)
            if abs(length - self.beats) > .01:
                raise ValueError(f"bar {number} has {length:g} beats, not {self.beats}")

    def notes(self, name, part):
        """(beat, length in beats, Hz or a blow's level) of everything a player plays in a part."""
        return self.melody(part[name]) if melodic(part[name]) else self.figure(name, part)

    def melody(self, bars):
        beat = 0
        for word in (word for bar in bars for word in bar):
            note, _, length = word.partition(":")
            if note != "-":
                yield beat, float(length or 1), self.key.hertz(note)
            beat += float(length or 1)

    def figure(self, name, part):
        lowest = self.key.hertz(self.players[name]["low"])
        for index, chord in enumerate(part["chords"]):
            bar = part[name][index % len(part[name])]
            step = self.beats / len(bar)
            for place, word in enumerate(bar):
                if word in "-.":
                    continue
                beat = index * self.beats + place * step
                held = next((later for later, after in enumerate(bar[place + 1:], 1) if after != "."), len(bar) - place)
                for sound in word.split("+"):
                    root = chord[place * len(chord) // len(bar)]
                    yield beat, held * step, BLOWS[sound] if sound in BLOWS else self.key.above(root, int(sound), lowest)


def tone(name, pitch, seconds, random):
    """One note, or a blow of the loudness that stands in place of its pitch."""
    if name in MATERIALS:
        return strike(MATERIALS[name], random) * gain(pitch)
    return pluck(name, pitch) if name in STRINGS else blow(name, pitch, round(seconds, 3))


def played(tune, random):
    """Every note with its moment and its player."""
    start = 0
    for part in (tune.parts[name] for name in tune.values["order"]):
        span = len(part["chords"]) * tune.beats
        for name in (name for name in tune.players if name in part):
            for beat, held, pitch in tune.notes(name, part):
                # A phrase swells towards its middle, a bar leans on its first beat, and nobody is a machine.
                touch = 1.6 * numpy.sin(numpy.pi * beat / span) - 1.4 * (beat % tune.beats != 0) + random.uniform(-1, 1)
                moment = (start + beat) * tune.beat + abs(random.normal(0, .006))
                yield moment, tune.players[name], tone(instrument(name), pitch, held * tune.beat * .97, random) * gain(touch)
        start += span


def render(path):
    tune = Tune(path)
    random = numpy.random.default_rng(crc32(path.stem.encode()))
    length = sum(len(tune.parts[name]["chords"]) for name in tune.values["order"]) * tune.beats * tune.beat
    mix = numpy.zeros((2, int((length + 6) * RATE)))
    for moment, player, samples in played(tune, random):
        first = int(moment * RATE)
        sides = numpy.sqrt([[(1 - player["side"]) / 2], [(1 + player["side"]) / 2]])
        mix[:, first:first + len(samples)] += samples * sides * gain(player["level"])
    mix = room(mix, 75, float(tune.values["room"][0]), 1.3)
    ending = float(tune.values["ending"][0])
    return trimmed(mix[:, :int((length + ending) * RATE)]) if ending else folded(mix, int(length * RATE))
