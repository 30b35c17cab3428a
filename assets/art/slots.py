"""The eight symbols of the slot machine by their numbers, 8 is the scatter. NUMBER-blur runs past, NUMBER-glow lies behind a win."""

from dice import DESIGNS, doubling, flat, resting
from drawing import picture, use


def large(name):
    return use(name, 0, 0, 160)


SYMBOLS = [
    use("piece-shadow", 0, 0, 150) + use("checker-ebony", 0, 0, 124),
    use("piece-shadow", 0, 0, 150) + use("checker-ivory", 0, 0, 124),
    resting(0, 0, 1.1, -9, flat(5, *DESIGNS["ivory"])),
    resting(0, 0, 1.05, 7, doubling(64)),
    large("clover"),
    large("bell"),
    use("ground-shadow", 4, 44, 150, 44) + use("crown", 0, 0, 150, 120),
    large("lantern"),
]

FILTERS = ('<filter id="passing" x="-20%" y="-50%" width="140%" height="200%"><feGaussianBlur stdDeviation="0 11"/></filter>'
           '<filter id="halo" x="-50%" y="-50%" width="200%" height="200%" color-interpolation-filters="sRGB"><feMorphology in="SourceAlpha" operator="dilate" radius="4"/><feGaussianBlur stdDeviation="7"/>'
           '<feColorMatrix values="0 0 0 0 1  0 0 0 0 .76  0 0 0 0 .33  0 0 0 1.6 0"/></filter>')


def pictures():
    made = {}
    for number, symbol in enumerate(SYMBOLS, 1):
        made[str(number)] = picture(140, 140, symbol, "-80 -80 160 160", 1.5)
        made[f"{number}-blur"] = picture(140, 180, f'{FILTERS}<g filter="url(#passing)">{symbol}</g>', "-80 -102.86 160 205.71", 1)
        made[f"{number}-glow"] = picture(180, 180, f'{FILTERS}<g filter="url(#halo)">{symbol}</g>', "-102.86 -102.86 205.71 205.71", 1)
    return made
