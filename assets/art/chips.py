"""Chips of the card table: NAME lies as in a stack, NAME-top is seen from above."""

from math import pi

from drawing import gradient, picture, use

CHIPS = {  # light, middle, shade, outline
    "blue": ["#8FB4DC", "#2F5F96", "#173A63", "#0A1B30"],
    "purple": ["#CFA6E4", "#7A4A9A", "#46235F", "#210D30"],
    "black": ["#8A7B74", "#352A27", "#1A1210", "#080403"],
}


def top(colours):
    inlays = 8
    dash = pi * 2 * 43 / inlays
    return (f'<circle r="49.5" fill="{colours[3]}"/><circle r="48.5" fill="url(#clay)"/>'
            f'<circle r="43" fill="none" stroke="#F8EACB" stroke-width="11" stroke-dasharray="{dash * .4:.2f} {dash * .6:.2f}" transform="rotate(-9)"/>'
            f'<circle r="36" fill="{colours[3]}"/><circle r="35" fill="url(#brass)"/><circle r="32" fill="{colours[1]}"/>'
            '<path d="M-18 -11L0 19L18 -11L7.5 -6.500L0 5L-7.5 -6.500Z" fill="#F8EACB"/><circle cy="-13" r="5.6" fill="#F8EACB"/>')


def lying(colours):
    """The same chip tipped back, with its edge."""
    edge = "M-48 0V13A48 24 0 0 0 48 13V0Z"
    return (f'<path d="M-49.5 0V14A49.5 25 0 0 0 49.5 14V0Z" fill="{colours[3]}"/><path d="{edge}" fill="url(#side)"/>'
            '<g fill="#F8EACB"><path d="M-33 17.500L-21 21.500V34.500L-33 30.500ZM-6 24H6V37H-6ZM33 17.500L21 21.500V34.500L33 30.500Z"/></g>'
            f'<path d="{edge}" fill="url(#side)" opacity=".25"/><g transform="scale(1 .5)">{top(colours)}</g>')


def pictures():
    made = {"shadow": picture(110, 70, '<ellipse cx="3" cy="3" rx="36" ry="17" fill="#080302" opacity=".6" filter="url(#soft-6)"/>', density=1)}
    for name, colours in CHIPS.items():
        paint = gradient("clay", colours[:3]) + gradient("side", [colours[1], colours[0], colours[1], colours[2]], "")
        made[name] = picture(80, 52, paint + lying(colours), "-51 -26 102 66.3")
        made[f"{name}-top"] = picture(80, 80, paint + top(colours), "-51 -51 102 102")
    return made
