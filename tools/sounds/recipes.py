"""Sound effects from recipes.

    bg_piece_dropped_leather   variants 3
      0.00  checker + leather:-3
      0.05  checker:-8            pitch 1.1

A sound starts at the left margin; the lines under it are what one hears, each with its time in seconds.
Things sounding together are joined by +, with their level in dB after a colon. What they are made of
stands in instruments.py. All sounds of a file are equally loud: 'loudness', at its top, in dB.

For the whole sound:
    variants 4           that many takes, none alike
    room 0.2             how much of the room one hears
    loop 1.5             repeats for ever, every so many seconds
For a line:
    level -6             louder or softer, in dB
    pitch 1.2            higher or lower; for struck things also a note: pitch d6
    ring 2               rings that much longer
    times 7 over 0.5     several blows within so many seconds; with
        rhythm               even, bouncing (ever faster), slowing or loose
        fade 12              the last that many dB softer than the first
        climb 1.5            the last that much higher than the first
    notes d5 f5 a5       for strings and pipes: one after the other, with
        every 0.1            seconds between them (0 is a chord)
    from 400 to 2000     for air: where it starts and ends in Hz, with
        width 500            narrow whistles, wide hisses
        peak 0.2             when it is strongest: 0 at the start, 1 at the end
    length 0.5           how many seconds a pipe holds each note, or the air moves
"""

import re
import sys
from zlib import crc32

import numpy

from .instruments import MATERIALS, PIPES, RATE, STRINGS, blow, gain, pluck, room, rush, strike
from .notes import PLAIN

SOUND_WORDS = {"variants": 1, "room": .07, "loop": 0}
LINE_WORDS = {"level": 0, "pitch": 1, "ring": 1, "times": 1, "over": .3, "rhythm": "even", "fade": 0, "climb": 1,
              "notes": [], "every": .1, "length": .3, "from": 500, "to": 500, "width": 500, "peak": .3}


def settings(words, known):
    """{"level": -6, ...} from the words of a line, with what is known for those left out."""
    found, values = {}, None
    for word in words:
        if word in known:
            values = found[word] = []
        elif values is None:
            raise ValueError(f"'{word}' is none of {', '.join(known)}")
        else:
            values.append(word if re.match("[a-z]", word) else float(word))
    for name, values in found.items():
        if not isinstance(known[name], list):
            if len(values) != 1:
                raise ValueError(f"'{name}' takes one value, not {len(values)}")
            found[name] = values[0]
    return known | found


def ingredient(words):
    """Time, things with their levels, and settings of a line."""
    things = [(name, float(level or 0)) for name, _, level in (part.partition(":") for part in words[1].split("+"))]
    line = settings(words[2:], LINE_WORDS)
    for name, _ in things:
        if name not in ([*STRINGS, *PIPES] if line["notes"] else [*MATERIALS, "air"]):
            raise ValueError(f"nothing {'with notes ' * bool(line['notes'])}is called '{name}'")
    line["notes"] = [PLAIN.hertz(note) for note in line["notes"]]
    return float(words[0]), things, line


def read(path):
    """The sounds of a file: name, settings and lines of each, and the loudness of all."""
    loudness, sounds = None, []
    for number, text in enumerate(path.read_text().splitlines(), 1):
        words = re.sub(r"\s*\+\s*", "+", text.split("# ")[0]).split()
        if not words or words[0] == "#":
            continue
        try:
            if words[0] == "loudness":
                loudness = float(words[1])
            elif not text.startswith(" "):
                sounds.append((words[0], settings(words[1:], SOUND_WORDS), []))
            else:
                sounds[-1][2].append(ingredient(words))
        except (ValueError, IndexError) as error:
            sys.exit(f"{path}:{number}: error: {error}")
    return loudness, sounds


def rhythm(kind, times, length, random):
    """When each of several blows falls."""
    if times < 2:
        return numpy.zeros(1)
    if kind == "even":
        return numpy.arange(times) * length / times
    if kind == "loose":
        return (numpy.arange(times) + random.uniform(0, .9, times) * (numpy.arange(times) > 0)) * length / times
    change = {"bouncing": 1 / 6, "slowing": 6}[kind]
    gaps = change ** numpy.linspace(0, 1, times - 1) * random.uniform(.85, 1.15, times - 1)
    return numpy.concatenate([[0], numpy.cumsum(gaps) * length / gaps.sum()])


def single(name, line, pitch, random):
    """One blow, or one breath of air."""
    if name == "air":
        return rush(random, line["from"], line["to"], line["width"], line["length"], line["peak"])
    tuned = isinstance(pitch, str)
    factor = PLAIN.hertz(pitch) / MATERIALS[name].pitch if tuned else pitch * random.uniform(.97, 1.03)
    return strike(MATERIALS[name], random, factor, line["ring"])


def events(things, line, random):
    """Every single sound of a line, with its time."""
    if line["notes"]:
        for index, note in enumerate(line["notes"]):
            for name, level in things:
                tone = pluck(name, note, line["ring"]) if name in STRINGS else blow(name, note, line["length"])
                yield index * line["every"], tone * gain(level)
        return
    times = int(line["times"])
    for index, moment in enumerate(rhythm(line["rhythm"], times, line["over"], random)):
        part = index / max(1, times - 1)
        touch = gain(random.uniform(-1.5, 1.5) * (times > 1) - line["fade"] * part)
        pitch = line["pitch"] if isinstance(line["pitch"], str) else line["pitch"] * line["climb"] ** part
        for name, level in things:
            yield moment, single(name, line, pitch, random) * touch * gain(level)


def folded(sound, length):
    """A loop: what rings on beyond its end is heard at its start, which lies just before the first note."""
    result = numpy.zeros((sound.shape[0], length))
    for start in range(0, sound.shape[1], length):
        part = sound[:, start:start + length]
        result[:, :part.shape[1]] += part
    return numpy.roll(result, int(.03 * RATE), axis=1)


def trimmed(sound):
    """Without the silence at its end, faded out there, and with a moment's quiet before the first blow."""
    heard = numpy.flatnonzero(numpy.abs(sound).max(axis=0) > numpy.abs(sound).max() * gain(-56))
    sound = sound[:, :heard[-1] + 1]
    fade = min(sound.shape[1] // 3, int(.03 * RATE))
    sound[:, -fade:] *= numpy.cos(numpy.linspace(0, numpy.pi / 2, fade)) ** 2
    return numpy.pad(sound, ((0, 0), (int(.003 * RATE), 0)))


def render(name, sound, lines, variant):
    random = numpy.random.default_rng(crc32(f"{name} {variant}".encode()))
    heard = [(int((start + moment) * RATE), samples * gain(line["level"]))
             for start, things, line in lines for moment, samples in events(things, line, random)]
    mix = numpy.zeros((1, max(first + len(samples) for first, samples in heard)))
    for first, samples in heard:
        mix[0, first:first + len(samples)] += samples
    mix = room(mix, 90, sound["room"], .35)
    return folded(mix, int(sound["loop"] * RATE)) if sound["loop"] else trimmed(mix)
