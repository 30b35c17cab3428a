"""Shaking cups: NAME-store for the store; standing, seen from above, and tipped towards the board.

A cup that holds dice is drawn in this order: shadow, NAME-standing-inside, the dice, NAME-standing; the same
with -tipped, where a die that has left the cup comes last.
"""

from drawing import SHADE, gradient, line, moved, picture, shadow, shape

SIZE = 220
MOUTH, FOOT = 71, 90  # radii

# Lines that run round the cup: colour, width, dashes.
STITCHES = (("#CDA27F", 2.4, "8 7"),)
GROOVE = (("#B8875B", 4.5, ""), ("#241208", 2.5, ""))
DENTS = (("#FFD5B4", 10, "0 14"), ("#A9552D", 8.5, "0 14"))
STUDS = (("#1B0612", 10, "0 18"), ("#F2C974", 7.5, "0 18"))

DESIGNS = {  # colours of the wall from light to shade; its lines and how far they lie from the foot; the rim
    "leather": (["#B9714F", "#7C3D28", "#421A10", "#200A05"], STITCHES, (10,), "brass"),
    "walnut": (["#B47C4C", "#6F4425", "#3C2110", "#1A0C05"], GROOVE, (5, 12), "iv-rim"),
    "copper": (["#F2AE7C", "#B5602F", "#6E3015", "#3B1709"], DENTS, (10,), "brass"),
    "velvet": (["#A05578", "#6A2947", "#38102A", "#1B0612"], STUDS, (10,), "brass"),
}


def materials(colours):
    light, middle, shade, deep = colours
    return (gradient("wall", [light, middle, shade]) + gradient("barrel", [middle, light, middle, shade, deep], 'x2="0" y2="1"')
            + gradient("hollow", [deep, shade, middle])
            + '<radialGradient id="deep"><stop offset=".2" stop-color="#0D0503"/><stop offset="1" stop-color="#0D0503" stop-opacity="0"/></radialGradient>')


def ellipse(x, rx, ry):
    return f"M{x:g} {-ry:g}A{rx:g} {ry:g} 0 1 1 {x:g} {ry:g}A{rx:g} {ry:g} 0 1 1 {x:g} {-ry:g}Z"


def ornament(lines, path):
    return "".join(line(path, colour, width, f'stroke-dasharray="{dashes}"') for colour, width, dashes in lines)


def rim(path, metal, outline):
    return line(path, outline, 12) + line(path, f"url(#{metal})", 9)


def standing(colours, lines, rows, metal):
    wall = ellipse(0, FOOT - 13, FOOT - 13)
    return (line(wall, colours[3], 28) + line(wall, "url(#wall)", 26) + "".join(ornament(lines, ellipse(0, FOOT - row, FOOT - row)) for row in rows)
            + rim(ellipse(0, MOUTH - 5, MOUTH - 5), metal, colours[3]))


def tipped(colours, lines, rows, metal):
    """The foot is wider than the mouth, as it shows from above."""
    def band(x):
        half = MOUTH - 5 + (FOOT - MOUTH) * (x + 50) / 112
        return f"M{x} {-half:.1f}A{half * .4:.1f} {half:.1f} 0 0 1 {x} {half:.1f}"

    mouth = ellipse(-50, 27, MOUTH - 5)
    barrel = f"M-50 {-MOUTH}L62 {-FOOT}A36 {FOOT} 0 0 1 62 {FOOT}L-50 {MOUTH}A30 {MOUTH} 0 0 1 -50 {-MOUTH}Z"
    return (shape(barrel + mouth, "url(#barrel)", colours[3], 2, 'fill-rule="evenodd"')
            + "".join(ornament(lines, band(x)) for row in rows for x in (row - 40, 62 - row)) + rim(mouth, metal, colours[3]))


def hollow(x, rx, ry):
    return shape(ellipse(x, rx, ry), "url(#hollow)") + shape(ellipse(x + rx * .08, rx * .86, ry * .86), "url(#deep)")


def layers(design):
    made = {"standing": standing(*design), "standing-inside": hollow(0, MOUTH - 6, MOUTH - 6),
            "tipped": moved(tipped(*design), turn=-24, scale=.9), "tipped-inside": moved(hollow(-50, 26, MOUTH - 6), turn=-24, scale=.9)}
    made["store"] = made["tipped-inside"] + made["tipped"]
    return {layer: materials(design[0]) + body for layer, body in made.items()}


def pictures():
    made = {f"{name}-{layer}": picture(SIZE, SIZE, body, density=1.5) for name, design in DESIGNS.items() for layer, body in layers(design).items()}
    return made | {"shadow": picture(SIZE * 1.4, SIZE * 1.4, shadow(f'<ellipse cx="20" cy="28" rx="92" ry="88" fill="{SHADE}"/>', 14), density=1)}
