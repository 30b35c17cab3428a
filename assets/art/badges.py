"""Seals that mark a special board or offer."""

from drawing import SHADE, around, disc, mirrored, moved, picture, shadow, shape, use

SEALS = {"star": ("garnet", "#5C1710", "i-star"), "clock": ("pine", "#123A32", "i-clock")}


def seal(cloth, outline, emblem):
    """A rosette of folded ribbon."""
    silk = f"url(#{cloth})"
    return (shadow(disc(58, SHADE, 6, 4), strength=.55) + mirrored(shape("M-30 34L-42 76L-24 68L-12 78L0 40Z", silk, outline))
            + moved(around(12, shape("M-15 -44C-12 -70 12 -70 15 -44Z", silk, outline)) + disc(48, outline) + disc(46.5, "url(#brass)")
                    + disc(38, outline) + disc(36.5, silk) + f'<g color="#FBF1DC">{use(emblem, 0, 0, 54)}</g>', 0, -8))


def pictures():
    return {name: picture(160, 160, seal(*look)) for name, look in SEALS.items()}
