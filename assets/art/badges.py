"""Medals for achievements, and seals that mark a special board or offer."""

from drawing import around, gradient, picture, use

MEDALS = {  # light, middle, shade, outline; ribbon
    "bronze": (["#FFD9B8", "#D08A55", "#84451F", "#3B1B09"], "pine"),
    "silver": (["#FFFFFF", "#C4CED2", "#6F7F87", "#2B363B"], "garnet"),
    "gold": (["#FFF6CC", "#FBCD5F", "#A8680F", "#4A2806"], "silk"),
}
SEALS = {"star": ("garnet", "#5C1710", "i-star"), "clock": ("pine", "#123A32", "i-clock"), "crown": ("silk", "#22070F", "crown")}


def medal(colours, ribbon):
    strip = "M-44 -74H-14L6 -14L-14 8Z"
    return (gradient("metal", colours) + '<circle cx="5" cy="27" r="43" fill="#080302" opacity=".6" filter="url(#soft-6)"/>'
            + "".join(f'<g transform="scale({side} 1)"><path d="{strip}" fill="#1E0F07" stroke="#1E0F07" stroke-width="3"/><path d="{strip}" fill="url(#{ribbon})"/>'
                      '<path d="M-37 -74L-9 0" stroke="#F0CD83" stroke-width="3"/></g>' for side in (-1, 1))
            + f'<circle cy="20" r="46" fill="{colours[3]}"/><circle cy="20" r="44.5" fill="url(#metal)"/><circle cy="20" r="35" fill="{colours[2]}"/><circle cy="20" r="33.5" fill="{colours[1]}"/>'
            f'<g transform="translate(0 22)" fill="{colours[0]}"><path d="M-20 -13L0 22L20 -13L8 -7.500L0 5L-8 -7.500Z" fill="{colours[2]}" transform="translate(1.5 2)"/><path d="M-20 -13L0 22L20 -13L8 -7.500L0 5L-8 -7.500Z"/><circle cy="-15" r="6.2"/></g>')


def seal(cloth, outline, emblem):
    """A rosette of folded ribbon."""
    fold = '<path d="M-15 -44C-12 -70 12 -70 15 -44Z"/>'
    folds = f'<g fill="url(#{cloth})" stroke="{outline}" stroke-width="2.5">{around(12, fold)}</g>'
    tails = f'<g fill="url(#{cloth})" stroke="{outline}" stroke-width="2.5" stroke-linejoin="round"><path d="M-30 34L-42 76L-24 68L-12 78L0 40ZM30 34L42 76L24 68L12 78L0 40Z"/></g>'
    size = 58 if emblem == "crown" else 52
    return (f'<circle cx="6" cy="4" r="58" fill="#080302" opacity=".55" filter="url(#soft-6)"/>{tails}<g transform="translate(0 -8)">{folds}<circle r="48" fill="{outline}"/><circle r="46.5" fill="url(#brass)"/>'
            f'<circle r="38" fill="{outline}"/><circle r="36.5" fill="url(#{cloth})"/>{use(emblem, 0, 0, size, extra="color=%s#FBF1DC%s" % (chr(34), chr(34)))}</g>')


def pictures():
    made = {name: picture(160, 160, medal(*look)) for name, look in MEDALS.items()}
    made.update({name: picture(160, 160, seal(*look)) for name, look in SEALS.items()})
    return made
