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
from zlib import crc32

import numpy

from .instruments import MATERIALS, RATE, STRINGS, blow, gain, pluck, room, strike
from .recipes import SIGNS, STEPS, folded, settings, trimmed

SCALES = {"major": (0, 2, 4, 5, 7, 9, 11), "dorian": (0, 2, 3, 5, 7, 9, 10), "phrygian": (0, 1, 3, 5, 7, 8, 10),
          "lydian": (0, 2, 4, 6, 7, 9, 11), "mixolydian": (0, 2, 4, 5, 7, 9, 10), "minor": (0, 2, 3, 5, 7, 8, 10),
          "harmonic": (0, 2, 3, 5, 7, 8, 11)}
LETTERS = "cdefgab"
PLAYER = {"level": 0, "side": 0, "low": "c3"}


class Key:
    def __init__(self, tonic, scale):
        first = LETTERS.index(tonic[0])
        ground = STEPS[tonic[0]] + SIGNS[tonic[1:]]
        self.signs = {}
        for step, height in enumerate(SCALES[scale]):
            letter = LETTERS[(first + step) % 7]
            self.signs[letter] = (ground + height - STEPS[letter] + 6) % 12 - 6

    def note(self, name):
        """Half-tones, with c4 at 60; 'f#5' and 'fn5' say their own sign."""
        letter, sign, octave = re.fullmatch(r"([a-g])([#bn]?)(\d)", name).groups()
        return STEPS[letter] + 12 * (int(octave) + 1) + (SIGNS.get(sign, 0) if sign else self.signs[letter])

    def above(self, chord, step, low):
        """The note so many steps above a chord's lowest, which is the first at or over 'low'."""
        octave = next(octave for octave in range(9) if self.note(f"{chord}{octave}") >= low)
        index = LETTERS.index(chord) + step - 1
        return self.note(f"{LETTERS[index % 7]}{octave + index // 7}")


class Tune:
    def __init__(self, path):
        self.players, self.parts, self.values = {}, {}, {"room": ["0.25"], "ending": ["0"]}
        part = None
        for number, text in enumerate(path.read_text().splitlines(), 1):
            words = text.split("# ")[0].split()
            if not words or words[0] == "#":
                continue
            try:
                if words[0] == "player":
                    self.players[words[1]] = settings(words[2:], PLAYER)
                elif words[0] == "part":
                    part = self.parts[words[1]] = dict(self.parts[words[3]]) if len(words) > 2 else {}
                elif part is None:
                    self.values[words[0]] = words[1:]
                elif words[0] == "chords":
                    part["chords"] = [bar.split("/") for bar in words[1:] if bar != "|"]
                elif words[0] in self.players:
                    part[words[0]] = [bar.split() for bar in " ".join(words[1:]).split("|")]
                    self.check(part[words[0]])
                else:
                    raise ValueError(f"no player is called '{words[0]}'")
            except (ValueError, KeyError, IndexError) as error:
                sys.exit(f"{path}:{number}: error: {error}")
        self.key = Key(*self.values["key"])
        self.beat = 60 / float(self.values["tempo"][0])

    @property
    def beats(self):
        return int(self.values["beats"][0])

    def check(self, bars):
        for number, bar in enumerate(bars, 1):
            length = sum(float(word.partition(":")[2] or 1) for word in bar)
            if melodic(bars) and abs(length - self.beats) > .01:
                raise ValueError(f"bar {number} has {length:g} beats, not {self.beats}")

    def notes(self, name, part):
        """(beat, length in beats, half-tones or a blow's level) of everything a player plays in a part."""
        bars, chords, low = part[name], part["chords"], self.key.note(self.players[name]["low"])
        if melodic(bars):
            beat = 0
            for word in (word for bar in bars for word in bar):
                pitch, _, length = word.partition(":")
                if pitch != "-":
                    yield beat, float(length or 1), self.key.note(pitch)
                beat += float(length or 1)
            return
        for index, chord in enumerate(chords):
            bar = bars[index % len(bars)]
            step = self.beats / len(bar)
            for place, word in enumerate(bar):
                held = next((count for count, after in enumerate(bar[place + 1:], 1) if after != "."), len(bar) - place)
                if word in "xo":
                    yield index * self.beats + place * step, step, {"x": 0, "o": -7}[word]
                elif word not in "-.":
                    for degree in word.split("+"):
                        root = chord[place * len(chord) // len(bar)]
                        yield index * self.beats + place * step, step * held, self.key.above(root, int(degree), low)


def melodic(bars):
    return any(re.match("[a-g]", word) for bar in bars for word in bar)


def tone(name, height, seconds, random):
    if name in MATERIALS:
        return strike(MATERIALS[name], random) * gain(height)
    frequency = 440 * 2 ** ((height - 69) / 12)
    return pluck(name, frequency) if name in STRINGS else blow(name, frequency, round(seconds, 3))


def render(path):
    tune = Tune(path)
    random = numpy.random.default_rng(crc32(path.stem.encode()))
    order = [tune.parts[name] for name in tune.values["order"]]
    length = sum(len(part["chords"]) for part in order) * tune.beats * tune.beat
    mix = numpy.zeros((2, int((length + 6) * RATE)))
    start = 0
    for part in order:
        span = len(part["chords"]) * tune.beats
        for name in (name for name in tune.players if name in part):
            player = tune.players[name]
            sides = numpy.sqrt([[(1 - player["side"]) / 2], [(1 + player["side"]) / 2]])
            for beat, held, height in tune.notes(name, part):
                # A phrase swells towards its middle, a bar leans on its first beat, and nobody is a machine.
                arch = 1.6 * numpy.sin(numpy.pi * beat / span) - 1.4 * (beat % tune.beats != 0)
                level = gain(player["level"] + arch + random.uniform(-1, 1))
                moment = (start + beat) * tune.beat + abs(random.normal(0, .006))
                samples = tone(name.rstrip("23"), height, held * tune.beat * .97, random)
                first = int(moment * RATE)
                mix[:, first:first + len(samples)] += samples * sides * level
        start += span
    mix = room(mix, 75, float(tune.values["room"][0]), 1.3)
    ending = float(tune.values["ending"][0])
    return trimmed(mix[:, :int((length + ending) * RATE)]) if ending else folded(mix, int(length * RATE))
