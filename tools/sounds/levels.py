"""How loud a sound is to the ear, and bringing it there."""

from functools import lru_cache

import numpy

from .instruments import RATE, gain

CEILING = -4.5    # dB; what the encoder adds must stay below -3


@lru_cache(maxsize=None)
def hearing(size):
    """How strongly the ear takes each frequency of a spectrum, after ITU-R BS.1770."""
    turn = numpy.exp(-2j * numpy.pi * numpy.fft.rfftfreq(size, 1 / RATE) / 48000)
    shelf = ((1.53512485958697 - 2.69169618940638 * turn + 1.19839281085285 * turn ** 2)
             / (1 - 1.69065929318241 * turn + .73248077421585 * turn ** 2))
    bass_cut = (1 - 2 * turn + turn ** 2) / (1 - 1.99004745483398 * turn + .99007225036621 * turn ** 2)
    return numpy.abs(shelf * bass_cut)


def loudness(sound, window):
    """In dB, over the loudest window of so many seconds, or over all of it if window is None."""
    length = sound.shape[1]
    size = 1 << length.bit_length()
    heard = numpy.fft.rfft(sound, size) * hearing(size)
    if window is None:
        power = 2 * numpy.sum(numpy.abs(heard) ** 2) / size / length
    else:
        sums = numpy.cumsum(numpy.sum(numpy.fft.irfft(heard, size) ** 2, axis=0))
        span = int(window * RATE)
        power = numpy.max(sums - numpy.concatenate([numpy.zeros(min(span, size)), sums])[:size]) / span
    return 10 * numpy.log10(max(power, 1e-12))


def peak(sound):
    return 20 * numpy.log10(max(numpy.abs(sound).max(), 1e-9))


def levelled(sound, target, window):
    """The sound at the loudness wanted; single peaks that stand out too far are rounded off."""
    ceiling = gain(CEILING)
    for _ in range(4):
        sound = sound * gain(target - loudness(sound, window))
        if numpy.abs(sound).max() <= ceiling / 2:
            break
        rounded = ceiling / 2 * (1 + numpy.tanh(2 * numpy.abs(sound) / ceiling - 1))
        sound = numpy.where(numpy.abs(sound) > ceiling / 2, numpy.sign(sound) * rounded, sound)
    return sound
