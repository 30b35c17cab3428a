"""Shaking cups: NAME-store for the store; standing, seen from above, and tipped towards the board.

A cup that holds dice is drawn in this order: shadow, NAME-standing-inside, the dice, NAME-standing; the same
with -tipped, where a die that has left the cup comes last.
"""

from drawing import gradient, picture

SIZE = 220
RIM, BASE = 71, 90  # radii

# Lines that run round the cup, each drawn along any path.
STITCHES = '<path d="{0}" stroke="#E9C29C" stroke-opacity=".8" stroke-width="2.4" stroke-dasharray="8 7" stroke-linecap="round"/>'
GROOVE = '<path d="{0}" stroke="#F0BE88" stroke-opacity=".5" stroke-width="4.5"/><path d="{0}" stroke="#1E0D05" stroke-opacity=".75" stroke-width="2.5"/>'
DENTS = '<path d="{0}" stroke="#FFE3CB" stroke-opacity=".7" stroke-width="10" stroke-dasharray="0 14" stroke-linecap="round"/><path d="{0}" stroke="#A9552D" stroke-width="8.5" stroke-dasharray="0 14" stroke-linecap="round"/>'
STUDS = '<path d="{0}" stroke="#1B0612" stroke-width="10" stroke-dasharray="0 18" stroke-linecap="round"/><path d="{0}" stroke="#F2C974" stroke-width="7.5" stroke-dasharray="0 18" stroke-linecap="round"/>'

# Colours of the wall from light to shade, its lines and how far they lie from the foot, the rim.
DESIGNS = {
    "leather": (["#B9714F", "#7C3D28", "#421A10", "#200A05"], STITCHES, (10,), "brass"),
    "walnut": (["#B47C4C", "#6F4425", "#3C2110", "#1A0C05"], GROOVE, (5, 12), "ivory"),
    "copper": (["#F2AE7C", "#B5602F", "#6E3015", "#3B1709"], DENTS, (10,), "brass"),
    "velvet": (["#A05578", "#6A2947", "#38102A", "#1B0612"], STUDS, (10,), "brass"),
}


def materials(colours):
    light, middle, shade, deep = colours
    return (gradient("wall", [light, middle, shade]) + gradient("barrel", [middle, light, middle, shade, deep], 'x1="0" y1="0" x2="0" y2="1"')
            + gradient("hollow", [deep, shade, middle]) + gradient("ivory", ["#FFFDF4", "#F3E4C4", "#B4925F", "#E8D3A9"])
            + '<radialGradient id="deep"><stop offset=".2" stop-color="#0D0503"/><stop offset="1" stop-color="#0D0503" stop-opacity="0"/></radialGradient>')


def ellipse(x, rx, ry):
    return f"M{x} {-ry}A{rx} {ry} 0 1 1 {x} {ry}A{rx} {ry} 0 1 1 {x} {-ry}Z"


def edge(path, metal, outline):
    return f'<path d="{path}" stroke="{outline}" stroke-width="12"/><path d="{path}" stroke="url(#{metal})" stroke-width="9"/>'


def standing(colours, line, rows, metal):
    wall = ellipse(0, BASE - 13, BASE - 13)
    return (f'<g fill="none"><path d="{wall}" stroke="{colours[3]}" stroke-width="28"/><path d="{wall}" stroke="url(#wall)" stroke-width="26"/>'
            f'{"".join(line.format(ellipse(0, BASE - row, BASE - row)) for row in rows)}{edge(ellipse(0, RIM - 5, RIM - 5), metal, colours[3])}</g>')


def tipped(colours, line, rows, metal):
    """The foot is wider than the mouth, as it shows from above."""
    def band(x):
        half = RIM - 5 + (BASE - RIM) * (x + 50) / 112
        return f"M{x} {-half:.1f}A{half * .4:.1f} {half:.1f} 0 0 1 {x} {half:.1f}"

    mouth = ellipse(-50, 27, RIM - 5)
    barrel = f"M-50 {-RIM}L62 {-BASE}A36 {BASE} 0 0 1 62 {BASE}L-50 {RIM}A30 {RIM} 0 0 1 -50 {-RIM}Z"
    lines = "".join(line.format(band(x)) for row in rows for x in (row - 40, 62 - row))
    return (f'<path d="{barrel}{mouth}" fill-rule="evenodd" fill="url(#barrel)" stroke="{colours[3]}" stroke-width="2"/>'
            f'<g fill="none">{lines}{edge(mouth, metal, colours[3])}</g>')


def hollow(x, rx, ry):
    return f'<path d="{ellipse(x, rx, ry)}" fill="url(#hollow)"/><path d="{ellipse(x + rx * .08, rx * .86, ry * .86)}" fill="url(#deep)"/>'


def pictures():
    made = {"shadow": picture(SIZE * 1.4, SIZE * 1.4, '<ellipse cx="20" cy="28" rx="92" ry="88" fill="#080302" opacity=".6" filter="url(#soft-14)"/>', density=1)}
    for name, design in DESIGNS.items():
        lying = '<g transform="rotate(-24) scale(.9)">{}</g>'.format
        layers = {"standing": standing(*design), "standing-inside": hollow(0, RIM - 6, RIM - 6),
                  "tipped": lying(tipped(*design)), "tipped-inside": lying(hollow(-50, 26, RIM - 6))}
        layers["store"] = layers["tipped-inside"] + layers["tipped"]
        for layer, body in layers.items():
            made[f"{name}-{layer}"] = picture(SIZE, SIZE, materials(design[0]) + body, density=1.5)
    return made
