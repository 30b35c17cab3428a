"""Shaking cups: NAME for the store; standing, seen from above, and tipped towards the board.

A cup that holds dice is drawn in this order: shadow, NAME-standing-inside, the dice, NAME-standing;
the same with -tipped.
"""

from drawing import around, gradient, picture, use

SIZE = 220

# Colours from light to shade, ornament of the wall (in rows across it), metal of the rim.
LEATHER, WALNUT, COPPER, VELVET = (["#B9714F", "#7C3D28", "#421A10", "#200A05"], ["#B47C4C", "#6F4425", "#3C2110", "#1A0C05"],
                                   ["#FFD0AC", "#D07A4A", "#7F3A1D", "#3B1709"], ["#A05578", "#6A2947", "#38102A", "#1B0612"])
STITCH = '<path d="M-4 0H4" fill="none" stroke="#E9C29C" stroke-opacity=".75" stroke-width="2.2" stroke-linecap="round"/>'
GROOVE = '<path d="M-9 -2.500H9" stroke="#1E0D05" stroke-opacity=".6" stroke-width="2.500"/><path d="M-9 0H9" stroke="#E0AC78" stroke-opacity=".5" stroke-width="1.500"/>'
HAMMERED = '<circle r="5" cx=".8" cy="1" fill="#FFE3CB" opacity=".6"/><circle r="4.600" fill="#A1532D"/>'
DIAMOND = '<path d="M0 -6L6 0L0 6L-6 0Z" fill="url(#brass)"/>'
DESIGNS = {"leather": (LEATHER, STITCH, 34, (14,), "brass"), "walnut": (WALNUT, GROOVE, 40, (8, 16), "ivory-rim"),
           "copper": (COPPER, HAMMERED, 26, (10,), "brass"), "velvet": (VELVET, DIAMOND, 20, (10,), "brass")}


def materials(colours):
    return (gradient("wall", colours[:3]) + gradient("barrel", [colours[1], colours[0], colours[1], colours[2], colours[3]], 'x1="0" y1="0" x2="0" y2="1"')
            + gradient("hollow", [colours[3], colours[2], colours[1]]) + gradient("ivory-rim", ["#FFFDF4", "#F3E4C4", "#B4925F", "#E8D3A9"])
            + '<radialGradient id="deep"><stop offset=".2" stop-color="#0D0503"/><stop offset="1" stop-color="#0D0503" stop-opacity="0"/></radialGradient>')


def hollow(rx, ry):
    return f'<ellipse rx="{rx}" ry="{ry}" fill="url(#hollow)"/><ellipse cx="{rx * .07:.1f}" cy="{ry * .08:.1f}" rx="{rx * .86:.1f}" ry="{ry * .86:.1f}" fill="url(#deep)"/>'


def standing(colours, ornament, count, rows, metal):
    wall = "".join(around(count, f'<g transform="translate(0 {-92 + row})">{ornament}</g>') for row in rows)
    return (f'<g fill="none"><circle r="77" stroke="{colours[3]}" stroke-width="31"/><circle r="77" stroke="url(#wall)" stroke-width="29"/></g>{wall}'
            f'<g fill="none"><circle r="66" stroke="{colours[3]}" stroke-width="12"/><circle r="66" stroke="url(#{metal})" stroke-width="9"/></g>')


def tipped(colours, ornament, count, rows, metal):
    """Lying with its mouth to the lower left; bands of the ornament follow the rim and the base."""
    mouth = "M-50 -66A30 66 0 1 0 -50 66A30 66 0 1 0 -50 -66Z"
    barrel = "M-50 -70L66 -52C92 -46 92 46 66 52L-50 70A32 70 0 0 1 -50 -70Z"
    return (f'<path d="{barrel}{mouth}" fill-rule="evenodd" fill="url(#barrel)" stroke="{colours[3]}" stroke-width="2"/>{bands(ornament, count, rows)}'
            f'<g fill="none"><path d="{mouth}" stroke="{colours[3]}" stroke-width="11"/><path d="{mouth}" stroke="url(#{metal})" stroke-width="8"/></g>')


def bands(ornament, count, rows):
    from math import cos, radians, sin
    drawn = ""
    for start, rx, ry in [(-36 + row, 31, 66 - row * .15) for row in rows] + [(50 - row, 25, 56) for row in rows]:
        for i in range(count // 2):
            angle = radians(-84 + 168 * i / (count // 2 - 1))
            drawn += (f'<g transform="translate({start + rx * cos(angle):.1f} {ry * sin(angle):.1f}) rotate({90 - 40 * sin(angle):.0f}) '
                      f'scale({.35 + .65 * cos(angle):.2f} 1)">{ornament}</g>')
    return drawn


def pictures():
    made = {"shadow": picture(SIZE * 1.2, SIZE * 1.2, '<ellipse cx="20" cy="28" rx="92" ry="88" fill="#080302" opacity=".6" filter="url(#soft-14)"/>', density=1)}
    for name, design in DESIGNS.items():
        paint = materials(design[0])
        lying = '<g transform="rotate(-24)">{}</g>'.format
        made[f"{name}-standing"] = picture(SIZE, SIZE, paint + standing(*design), density=1.5)
        made[f"{name}-standing-inside"] = picture(SIZE, SIZE, paint + hollow(62, 62), density=1.5)
        made[f"{name}-tipped"] = picture(SIZE, SIZE, paint + lying(tipped(*design)), density=1.5)
        inside = lying(f'<g transform="translate(-50 0)">{hollow(30, 66)}</g>')
        made[f"{name}-tipped-inside"] = picture(SIZE, SIZE, paint + inside, density=1.5)
        made[name] = picture(SIZE, SIZE, paint + inside + lying(tipped(*design)), density=1.5)
    return made
