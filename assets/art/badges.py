"""Medals for achievements, and seals that mark a special board or offer."""

from drawing import SHADE, around, disc, gradient, line, mirrored, moved, picture, shadow, shape, use

MEDALS = {  # light, middle, shade, outline; ribbon
    "bronze": (["#FFD9B8", "#D08A55", "#84451F", "#3B1B09"], "pine"),
    "silver": (["#FFFFFF", "#C4CED2", "#6F7F87", "#2B363B"], "garnet"),
    "gold": (["#FFF6CC", "#FBCD5F", "#A8680F", "#4A2806"], "silk"),
}
SEALS = {"star": ("garnet", "#5C1710", "i-star"), "clock": ("pine", "#123A32", "i-clock"), "crown": ("silk", "#22070F", "crown")}


def medal(colours, ribbon):
    light, middle, shade, outline = colours
    strip = shape("M-44 -74H-14L6 -14L-14 8Z", f"url(#{ribbon})", "#1E0F07", 2) + line("M-37 -73L-9 0", "#F0CD83", 3)
    bird = "M-20 -13L0 22L20 -13L8 -7.5L0 5L-8 -7.5Z"
    return (gradient("metal", colours) + shadow(disc(43, SHADE, 5, 27)) + mirrored(strip)
            + moved(disc(46, outline) + disc(44.5, "url(#metal)") + disc(35, shade) + disc(33.5, middle)
                    + moved(shape(bird, shade), 1.5, 4) + moved(shape(bird, light) + disc(6.2, light, 0, -15), 0, 2), 0, 20))


def seal(cloth, outline, emblem):
    """A rosette of folded ribbon."""
    silk = f"url(#{cloth})"
    return (shadow(disc(58, SHADE, 6, 4), strength=.55) + mirrored(shape("M-30 34L-42 76L-24 68L-12 78L0 40Z", silk, outline))
            + moved(around(12, shape("M-15 -44C-12 -70 12 -70 15 -44Z", silk, outline)) + disc(48, outline) + disc(46.5, "url(#brass)")
                    + disc(38, outline) + disc(36.5, silk) + f'<g color="#FBF1DC">{use(emblem, 0, 0, 54)}</g>', 0, -8))


def pictures():
    return {name: picture(160, 160, draw(*look)) for draw, looks in ((medal, MEDALS), (seal, SEALS)) for name, look in looks.items()}
