"""The symbols of the slot machine by their numbers; 8 is the scatter. NUMBER-blur runs past, NUMBER-glow lies behind a win."""

from dice import DESIGNS, doubling, flat, resting
from drawing import picture, use

SYMBOLS = [
    use("piece-shadow", 0, 0, 150) + use("checker-ebony", 0, 0, 124),
    use("piece-shadow", 0, 0, 150) + use("checker-ivory", 0, 0, 124),
    resting(flat(5, *DESIGNS["ivory"]), 0, 0, -9, 1.08),
    resting(doubling(64), 0, 0, 7, 1.05),
    use("clover", 0, 0, 160),
    use("bell", 0, 0, 160),
    use("ground-shadow", 4, 44, 150, 44) + use("crown", 0, 0, 150, 120),
    use("lantern", 0, 0, 160),
]

BLUR = '<filter id="blur" x="-20%" y="-50%" width="140%" height="200%"><feGaussianBlur stdDeviation="0 11"/></filter>'
GLOW = ('<filter id="glow-around" x="-50%" y="-50%" width="200%" height="200%" color-interpolation-filters="sRGB">'
        '<feMorphology in="SourceAlpha" operator="dilate" radius="4"/><feGaussianBlur stdDeviation="7"/>'
        '<feColorMatrix values="0 0 0 0 1  0 0 0 0 .76  0 0 0 0 .33  0 0 0 1.6 0"/></filter>')


def pictures():
    made = {}
    for number, symbol in enumerate(SYMBOLS, 1):
        made[f"{number}"] = picture(140, 140, symbol, "-80 -80 160 160", 1.5)
        made[f"{number}-blur"] = picture(140, 182, f'{BLUR}<g filter="url(#blur)">{symbol}</g>', "-80 -104 160 208", 1)
        made[f"{number}-glow"] = picture(182, 182, f'{GLOW}<g filter="url(#glow-around)">{symbol}</g>', "-104 -104 208 208", 1)
    return made
