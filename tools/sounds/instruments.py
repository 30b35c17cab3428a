"""What the sounds are made of: struck materials, plucked strings, blown pipes and moving air.

Everything here returns one channel of samples and repeats exactly, given the same random numbers.
"""

from dataclasses import dataclass
from functools import lru_cache

import numpy

RATE = 44100


def gain(decibels):
    return 10 ** (decibels / 20)


def moments(seconds):
    return numpy.arange(max(1, int(seconds * RATE))) / RATE


def filtered(sound, response):
    """The sound with each frequency weighted by response(frequencies)."""
    size = 1 << (sound.shape[-1] + 2048).bit_length()
    spectrum = numpy.fft.rfft(sound, size) * response(numpy.fft.rfftfreq(size, 1 / RATE))
    return numpy.fft.irfft(spectrum, size)[..., :sound.shape[-1]]


def below(limit):
    return lambda frequency: 1 / (1 + (frequency / limit) ** 4)


def above(limit):
    return lambda frequency: 1 - below(limit)(frequency)


def ringing(partials, count):
    """So many samples of partials (Hz, level, seconds until it is 60 dB down) that ring together.

    A partial at any moment is its state some blocks ago, turned a little further: all blocks of all
    partials come from one product of matrices.
    """
    block = 256
    frequencies, levels, rings = numpy.array(partials).T
    turns = (2j * numpy.pi * frequencies - 6.91 / rings) / RATE
    within = numpy.exp(numpy.outer(turns, numpy.arange(block)))
    starts = numpy.exp(numpy.outer(numpy.arange(0, count, block), turns)) * levels
    return (starts @ within).imag.ravel()[:count]


# Struck things ---------------------------------------------------------------------------------------


@dataclass(frozen=True)
class Material:
    pitch: float      # Hz of the lowest partial
    ring: float       # seconds until that partial is 60 dB down
    partials: dict    # ratio to the lowest: level in dB
    damping: float    # 0: all partials ring alike; 1: a partial twice as high rings half as long
    knock: tuple      # noise of the contact: level in dB, seconds, Hz above which it is dull


MATERIALS = {
    # Small hard things
    "ivory": Material(1420, .040, {1: -3, 1.62: 0, 2.33: -4, 3.14: -9, 4.4: -16}, .7, (-9, .0022, 5200)),
    "checker": Material(1240, .055, {1: 0, 1.73: -4, 2.33: -9, 3.91: -17}, .9, (-10, .003, 4200)),
    "chip": Material(1720, .030, {1: 0, 1.61: -4, 2.38: -9, 3.4: -16}, .9, (-7, .003, 4800)),
    "pebble": Material(930, .060, {1: 0, 1.58: -5, 2.41: -9, 3.3: -16}, .9, (-8, .004, 3600)),
    "block": Material(640, .070, {1: 0, 2.57: -9, 4.2: -18}, .9, (-12, .003, 3200)),
    # What they land on
    "wood": Material(172, .150, {1: 0, 1.62: -2, 2.41: -5, 3.37: -7, 4.6: -9, 6.1: -13}, .7, (-12, .006, 1800)),
    "leather": Material(148, .085, {1: 0, 1.55: -4, 2.3: -7, 3.7: -10, 5.6: -14}, .6, (-9, .012, 1100)),
    "felt": Material(132, .070, {1: 0, 1.5: -4, 2.2: -7, 3.6: -10, 5.5: -14}, .5, (-7, .016, 760)),
    "cup": Material(395, .060, {1: 0, 1.83: -4, 2.9: -9, 4.4: -15}, .6, (-10, .008, 2000)),
    "drum": Material(108, .420, {1: 0, 1.59: -6, 2.14: -10, 2.65: -14, 3.5: -19}, .8, (-16, .010, 1400)),
    # Brass
    "coin": Material(2080, .260, {1: 0, 1.48: -5, 2.31: -7, 3.27: -13}, 1., (-14, .002, 5600)),
    "bell": Material(880, 1.500, {1: 0, 2.: -7, 2.76: -10, 4.07: -17, 5.4: -24}, .9, (-26, .003, 4500)),
    "latch": Material(1130, .090, {1: 0, 1.37: -3, 2.22: -7, 3.1: -13}, .8, (-9, .003, 4200)),
}


def strike(material, random, pitch=1., ring=1.):
    """One blow. No two are alike: the point of contact shifts the balance of the partials."""
    pitch, ring = material.pitch * pitch, material.ring * ring
    time = moments(ring * 1.15 + .004)
    partials = [(pitch * ratio, gain(level + random.uniform(-2.5, 2.5)), ring * ratio ** -material.damping)
                for ratio, level in material.partials.items()]
    level, length, limit = material.knock
    knock = filtered(random.standard_normal(len(time)) * numpy.exp(-time / length), below(limit))
    return (ringing(partials, len(time)) + knock * gain(level) * 4) * (1 - numpy.exp(-time / .0004))


# Strings ---------------------------------------------------------------------------------------------


@dataclass(frozen=True)
class String:
    ring: float        # seconds until middle C is 60 dB down
    dullness: float    # how fast the higher partials get weaker
    position: float    # where it is plucked, as a part of its length
    damping: float     # how much sooner the higher partials die
    stiffness: float   # how far the higher partials are out of tune
    finger: float      # level of the finger's or hammer's noise in dB


STRINGS = {
    "harp": String(3.2, 1.08, .41, .30, .00004, -32),
    "lute": String(2.2, 1.05, .23, .42, .00006, -27),
    "dulcimer": String(2.8, 1.15, .13, .30, .00022, -25),
    "bass": String(1.9, 1.15, .30, .50, .00005, -30),
    "pizzicato": String(.62, 1.45, .27, .45, .00006, -24),
    "thumb": String(1.3, 1.9, .37, 1.10, .00500, -19),
}


@lru_cache(maxsize=None)
def pluck(name, frequency, ring=1.):
    string = STRINGS[name]
    ring *= string.ring * (262 / frequency) ** .55
    time = moments(min(ring, 4.5))
    partials = []
    for partial in range(1, max(2, int(min(40, 7500 / frequency)) + 1)):
        level = abs(numpy.sin(numpy.pi * partial * string.position)) / partial ** string.dullness
        pitch = frequency * partial * (1 + string.stiffness * (partial ** 2 - 1))
        fade = ring / (1 + string.damping * (partial - 1))
        # A string swings in two directions, a hair apart in pitch: the tone breathes as it dies.
        partials += [(pitch, level, fade), (pitch + .35, .45 * level, fade)]
    sound = ringing(partials, len(time))
    random = numpy.random.default_rng(1)
    finger = filtered(random.standard_normal(len(time)) * numpy.exp(-time / .007), below(2400))
    sound = sound / numpy.abs(sound).max() + finger * gain(string.finger) * 4
    ending = numpy.minimum(1, (time[-1] - time) / .08)
    # Low strings are softer, so that they carry a tune without making it muddy.
    return sound * (1 - numpy.exp(-time / .0012)) * ending * min(1, frequency / 240) ** .5


# Pipes -----------------------------------------------------------------------------------------------


@dataclass(frozen=True)
class Pipe:
    partials: tuple    # levels in dB, from the lowest on
    attack: float      # seconds
    release: float
    vibrato: float     # depth as a part of the pitch
    breath: float      # level of the air's noise in dB
    beating: float     # Hz between its two reeds; 0 has one


PIPES = {
    "flute": Pipe((0, -10, -17, -24, -30, -36), .065, .13, .0042, -27, 0),
    "whistle": Pipe((0, -15, -16, -28, -32), .045, .10, .0030, -24, 0),
    "reed": Pipe((0, -27, -9, -30, -16, -34, -24, -38, -32), .060, .12, .0028, -34, 0),
    "concertina": Pipe((0, -7, -11, -15, -19, -22, -27, -31, -36), .080, .16, .0008, -36, 1.1),
    "ocarina": Pipe((0, -20, -24, -34), .050, .12, .0050, -25, 0),
}


@lru_cache(maxsize=None)
def blow(name, frequency, length):
    pipe = PIPES[name]
    time = moments(length + pipe.release)
    late = numpy.clip((time - .22) / .5, 0, 1)
    waver = pipe.vibrato * late * numpy.sin(2 * numpy.pi * 4.9 * time)
    scoop = -.009 * numpy.exp(-time / .03)
    turn = numpy.exp(2j * numpy.pi * numpy.cumsum(frequency * (1 + waver + scoop)) / RATE)
    reeds = [turn, turn * numpy.exp(2j * numpy.pi * pipe.beating * time)] if pipe.beating else [turn]
    # The overtones come in after the ground tone, as when a pipe begins to speak.
    speaking = 1 - numpy.exp(-time / .03)
    sound = numpy.zeros(len(time))
    for reed in reeds:
        tone = reed.copy()
        for partial, level in enumerate(pipe.partials, 1):
            if partial * frequency < 7500:
                sound += gain(level) / len(reeds) * tone.imag * (1 if partial == 1 else speaking)
                tone *= reed
    air = drift(numpy.random.default_rng(2), time, frequency * 2, frequency * .9)
    sound += air * gain(pipe.breath) * (1 + 3 * numpy.exp(-time / .04))
    rise = numpy.sin(numpy.pi / 2 * numpy.clip(time / pipe.attack, 0, 1)) ** 2
    fall = numpy.sin(numpy.pi / 2 * numpy.clip((time[-1] - time) / pipe.release, 0, 1)) ** 2
    swell = .86 + .14 * numpy.sin(numpy.pi * numpy.clip(time / max(length, .5), 0, 1))
    return sound * rise * fall * swell * (440 / max(frequency, 220)) ** .3


# Air -------------------------------------------------------------------------------------------------


def drift(random, time, centre, width):
    """Noise of a certain width in Hz around a centre that may move."""
    noise = random.standard_normal((2, len(time)))
    real, imaginary = filtered(noise, below(width / 2))
    loudness = numpy.sqrt(numpy.mean(real ** 2 + imaginary ** 2)) + 1e-12
    turns = 2 * numpy.pi * numpy.cumsum(centre * numpy.ones(len(time))) / RATE
    return (real * numpy.cos(turns) - imaginary * numpy.sin(turns)) / loudness


def rush(random, start, end, width, length, peak):
    """Air that swells until peak (0 to 1 of its length) and fades, while it moves from one pitch to another."""
    time = moments(length)
    part = time / length
    centre = start * (end / start) ** part
    rise = numpy.clip(part / max(peak, .01), 0, 1)
    fall = numpy.clip((1 - part) / (1 - min(peak, .99)), 0, 1)
    return drift(random, time, centre, width) * numpy.sin(numpy.pi / 2 * rise) ** 2 * fall ** 2


# Room ------------------------------------------------------------------------------------------------


def room(sound, lowest, share, length):
    """The sound of every channel without what lies below the lowest Hz, with its echo from a room of wood and cloth.

    It gets longer by the echo.
    """
    time = moments(length)
    random = numpy.random.default_rng(3)
    echo = random.standard_normal((sound.shape[0], len(time))) * numpy.exp(-6.91 * time / length)
    echo = filtered(echo, lambda frequency: below(2600)(frequency) * above(180)(frequency))
    echo *= share * (1 - numpy.exp(-time / .008)) / numpy.sqrt(numpy.sum(echo ** 2, axis=1, keepdims=True))
    echo[:, 0] += 1
    total = sound.shape[1] + len(time)
    size = 1 << total.bit_length()
    response = numpy.fft.rfft(echo, size) * above(lowest)(numpy.fft.rfftfreq(size, 1 / RATE))
    return numpy.fft.irfft(numpy.fft.rfft(sound, size) * response, size)[:, :total]
