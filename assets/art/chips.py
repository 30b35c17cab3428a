"""Chips of the card table: NAME lies as in a stack, NAME-top is seen from above."""

from math import pi

from drawing import SHADE, disc, gradient, hoop, moved, picture, shadow, shape

CLAY = "#F8EACB"
CHIPS = {  # light, middle, shade, outline
    "blue": ["#8FB4DC", "#2F5F96", "#173A63", "#0A1B30"],
    "purple": ["#CFA6E4", "#7A4A9A", "#46235F", "#210D30"],
    "black": ["#8A7B74", "#352A27", "#1A1210", "#080403"],
}


def top(colours):
    part = 2 * pi * 43 / 8
    return (disc(49.5, colours[3]) + disc(48.5, "url(#face)") + moved(hoop(43, CLAY, 11, f'stroke-dasharray="{part * .4:.2f} {part * .6:.2f}"'), turn=-9)
            + disc(36, colours[3]) + disc(35, "url(#brass)") + disc(32, colours[1])
            + shape("M-18 -11L0 19L18 -11L7.5 -6.5L0 5L-7.5 -6.5Z", CLAY) + disc(5.6, CLAY, 0, -13))


def lying(colours):
    """The same chip tipped back, with its edge."""
    edge = "M-48 0V13A48 24 0 0 0 48 13V0Z"
    inlays = "M-33 17.5L-21 21.5V34.5L-33 30.5ZM-6 24H6V37H-6ZM33 17.5L21 21.5V34.5L33 30.5Z"
    return (shape("M-49.5 0V14A49.5 25 0 0 0 49.5 14V0Z", colours[3]) + shape(edge, "url(#side)") + shape(inlays, CLAY)
            + shape(edge, "url(#side)", extra='opacity=".25"') + f'<g transform="scale(1 .5)">{top(colours)}</g>')


def pictures():
    made = {"shadow": picture(110, 70, shadow(f'<ellipse cx="3" cy="3" rx="36" ry="17" fill="{SHADE}"/>'), density=1)}
    for name, colours in CHIPS.items():
        light, middle, shade, _ = colours
        paint = gradient("face", [light, middle, shade]) + gradient("side", [middle, light, middle, shade], "")
        made[name] = picture(80, 52, paint + lying(colours), "-51 -26 102 66.3")
        made[f"{name}-top"] = picture(80, 80, paint + top(colours), "-51 -51 102 102")
    return made
