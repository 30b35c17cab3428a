"""The checkers of the collection, from the plainest to the grandest, and what all of them share.

White pieces are turned or carved from one pale material, black ones carry a ring of bright metal:
the two are told apart by shape as well as by colour.

Matches are played with those of the inn: inn-white and inn-black from above, the same with -side for the trays. In
the collection a design goes by its place: 1 to 10 show both pieces, 1-border to 10-border are frames for portraits.
"""

from drawing import SHADE, around, disc, gradient, hoop, line, moved, picture, plate, polar, polygon, shadow, shape, star, use

SIZE = 82
METAL = "url(#metal)"


def ring(radius):
    return f"M0 {-radius}A{radius} {radius} 0 1 1 -.01 {-radius}Z"


# The white pieces. Of their colours a carving knows light, face and shade.


def carved(body, width=0):
    """Paths standing out of the dish as one: light on the top left edges, shade on the others."""
    look = 'fill="none" stroke-linecap="round" stroke-linejoin="round" stroke' if width else "fill"
    return "".join(f'<g {look}="{colour}" stroke-width="{width}" transform="translate({x} {y})">{body}</g>'
                   for colour, x, y in (("shade", 1.6, 2), ("light", -1, -1.3), ("face", 0, 0)))


def bare(path):
    return f'<path d="{path}"/>'


def blossom():
    return carved(around(5, bare("M0 -6C-15 -12 -13 -32 0 -31C13 -32 15 -12 0 -6Z"))) + carved(bare(ring(6)))


def ammonite():
    points = (polar(30 - turn * 10.5, -turn * 360) for turn in (i / 30 for i in range(80)))
    return carved(bare("M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in points)), 5.5)


def scallop():
    ribs = [polar(29, angle) for angle in (-72, -43, -14, 14, 43, 72)]
    edge = "".join(f"A8 8 0 0 1 {x:.1f} {y + 5:.1f}" for x, y in ribs[1:])
    grooves = "".join(f"M0 20L{x * .93:.1f} {y * .93 + 5:.1f}" for x, y in ribs[1:-1])
    return carved(bare(f"M-7 27V21L{ribs[0][0]:.1f} {ribs[0][1] + 5:.1f}{edge}L7 21V27Z")) + line(grooves, "shade", 2.4, 'opacity=".75"')


def millstone():
    return carved(around(9, bare("M0 -14C6 -19 6 -25 0 -32")), 5) + carved(bare(polygon(4, 11, 45)))


def comb():
    cells = [(0, 0)] + [polar(20.5, 30 + i * 60) for i in range(6)]
    return carved("".join(moved(bare(polygon(6, 10)), x, y) for x, y in cells))


def foils():
    return carved(around(4, bare("M0 -5C-18 -11 -16 -31 0 -31C16 -31 18 -11 0 -5Z"), 45)) + carved(bare(ring(7)))


def hammered():
    return carved(around(10, '<circle cy="-29" r="5"/>')) + carved(bare(ring(17))) + carved(bare(ring(8)))


def sun():
    return carved(around(12, bare("M-4.5 -20L0 -34L4.5 -20Z"))) + carved(bare(ring(15)))


def laurel():
    leaf = bare("M0 -11C-8 -4 -7 6 0 10C7 6 8 -4 0 -11Z")
    leaves = "".join(moved(leaf, *polar(26, side * angle), side * (angle - 74)) for side in (-1, 1) for angle in (36, 76, 116, 156))
    return carved(leaves) + carved(bare(ring(9)))


# The black pieces, with their metal.


def inlay(path, width=4.4):
    return line(path, "shade", width + 2.8) + line(path, METAL, width)


def seeds():
    return inlay(ring(27)) + around(5, shape("M0 -4C-7 -9 -4.5 -17 0 -20C4.5 -17 7 -9 0 -4Z", METAL))


def hexagon():
    return inlay(polygon(6, 28)) + shape(polygon(6, 10), METAL)


def compass():
    return inlay(ring(29), 4) + shape(star(4, 23, 6), METAL)


def cogwheel():
    return around(8, plate(-5, -34, 10, 10, 2, METAL)) + inlay(ring(22), 6) + shape(polygon(4, 8, 45), METAL)


def bee():
    wings = "".join(moved(f'<ellipse rx="9" ry="5.5" fill="{METAL}"/>', side * 11, -8, side * -28) for side in (-1, 1))
    return inlay(polygon(6, 31, 30), 4) + wings + f'<ellipse cy="5" rx="8" ry="14" fill="{METAL}"/>' + shape("M-8 1.5H8V4.5H-8ZM-8 8.5H8V11.5H-8Z", "shade")


def tracery():
    return inlay(ring(31), 3.6) + around(4, moved(inlay(ring(9.5), 3.6), 0, -14))


def horseshoe():
    nails = "".join(disc(2, "#22100A", *polar(21, angle)) for angle in (-105, -65, -25, 25, 65, 105))
    return inlay("M-11 20C-28 10 -25 -21 0 -21C25 -21 28 10 11 20", 9) + nails


def moon():
    return shape("M8 -30A30 30 0 1 0 30 8A25 25 0 1 1 8 -30Z", METAL) + "".join(moved(shape(star(4, 6, 2), METAL), *place) for place in ((13, -9), (17, 9), (3, 2)))


def crown():
    return inlay(ring(31), 4) + shape("M-18 12L-21 -11L-9.5 -2L0 -17L9.5 -2L21 -11L18 12Z", METAL, METAL, 3)


BRASS = ["#FFF0BF", "#E5B75F", "#A8732F", "#F0CD83"]
AMBER = ["#FFE9A8", "#FFC247", "#C47A12", "#FFD678"]
PEWTER = ["#FFFFFF", "#C9D2D6", "#84919A", "#DDE5E8"]
COPPER = ["#FFDCC0", "#E08F5E", "#9C4F2B", "#EFA77B"]
GOLD = ["#FFF7CF", "#FFD560", "#C98A1E", "#FFE594"]

# Colours from light to shade and the carving of the white piece, then of the black one, and its metal.
# A carving that is a name is a whole piece of the kit.
DESIGNS = {
    "inn": (["#FFFDF4", "#F3E4C4", "#D6BA8A", "#7C5D3A"], "checker-ivory", ["#9A6862", "#4E2A2B", "#2B1517", "#12070A"], "checker-ebony", BRASS),
    "orchard": (["#FFF3DC", "#F3DCB4", "#D3AE79", "#96683A"], blossom, ["#A87552", "#50301D", "#2C170D", "#170A05"], seeds, BRASS),
    "quarry": (["#FFFFFB", "#ECEBE2", "#C3C2B6", "#85857B"], ammonite, ["#84919C", "#38444E", "#1E272F", "#0E1419"], hexagon, PEWTER),
    "harbour": (["#FFFBF6", "#F9E4DA", "#DDB5A8", "#9E7068"], scallop, ["#6C86AC", "#253A60", "#14213D", "#0A1122"], compass, BRASS),
    "mill": (["#FDF9EF", "#E5DFD0", "#BDB4A0", "#7C7462"], millstone, ["#8B8580", "#3D3937", "#221F1E", "#100E0E"], cogwheel, BRASS),
    "hive": (["#FFF8D9", "#FCE6A4", "#DDB75C", "#976C1C"], comb, ["#A5743A", "#4B2D0F", "#2A1705", "#150A02"], bee, AMBER),
    "abbey": (["#FFFFFF", "#DEEFE4", "#A9CBBB", "#5F8878"], foils, ["#A86A93", "#4D1F42", "#2A0E25", "#150612"], tracery, BRASS),
    "forge": (["#FFFFFF", "#E2E7EA", "#AEB8BE", "#68747C"], hammered, ["#83706A", "#3A2D2A", "#1F1715", "#0E0908"], horseshoe, COPPER),
    "sky": (["#FFFFFF", "#E0EAF7", "#A9BDDA", "#627BA2"], sun, ["#6F73BE", "#262A66", "#14163E", "#090A20"], moon, GOLD),
    "crown": (["#FFFCE6", "#FCE7AF", "#DBB25A", "#94661B"], laurel, ["#C45A58", "#651519", "#380A0E", "#1C0406"], crown, GOLD),
}


def materials(colours, metal):
    light, middle, shade, deep = colours
    if not metal:
        return gradient("white-rim", colours) + gradient("white-dish", [shade, middle, light])
    return (gradient("black-rim", colours) + gradient("black-dish", [deep, shade, middle])
            + gradient("metal", metal, 'gradientUnits="userSpaceOnUse" x1="-28" y1="-28" x2="28" y2="28"'))


def carve(carving, colours):
    body = carving()
    for name, colour in (("light", colours[0]), ("face", colours[1]), ("shade", colours[3])):
        body = body.replace(f'="{name}"', f'="{colour}"')
    return body


def top(colours, carving, metal=None):
    if isinstance(carving, str):
        return use(carving, 0, 0, 100)
    kind, gloss, outline = ("black", .25, colours[3]) if metal else ("white", .45, colours[3])
    return (materials(colours, metal) + disc(49.5, outline) + disc(48.5, f"url(#{kind}-rim)") + hoop(45, outline, 1, 'opacity=".25"')
            + disc(40, outline) + disc(39, f"url(#{kind}-dish)") + carve(carving, colours)
            + shape("M0 0L-42 -16A45 45 0 0 1 -16 -42ZM0 0L42 16A45 45 0 0 1 16 42Z", "url(#ray)", extra=f'opacity="{gloss}" filter="url(#soft-2)"'))


def border(white, black, metal):
    """A portrait's frame in the colours of both pieces."""
    stud = use("piece-shadow", 0, 0, 24) + disc(9, white[3]) + disc(7.5, white[1]) + disc(3, white[0], -2, -2.5)
    return (materials(black, metal) + moved(shadow(hoop(69, SHADE, 18), 2, .5), 3, 5) + hoop(69, black[3], 19) + hoop(69, "url(#black-rim)", 16)
            + hoop(61, black[3], 6) + hoop(61, metal[1], 3.5) + "".join(moved(stud, *polar(69, angle)) for angle in (45, 135, 225, 315)))


def both(white, black):
    return "".join(moved(use("piece-shadow", 0, 0, 120) + body, x, y, scale=size) for x, y, size, body in ((29, -27, .88, black), (-26, 24, .94, white)))


def piece(body):
    return picture(SIZE, SIZE, body, "-50 -50 100 100")


def pictures():
    made = {
        "shadow-rest": picture(SIZE * 1.2, SIZE * 1.2, use("piece-shadow", 0, 0, 120), "-60 -60 120 120"),
        "shadow-lifted": picture(SIZE * 1.6, SIZE * 1.6, shadow(disc(48, SHADE, 9, 15), strength=.5), "-80 -80 160 160"),
        "lit": picture(SIZE * 1.3, SIZE * 1.3, hoop(51, "#FFB348", 9, 'opacity=".6" filter="url(#soft-2)"') + hoop(50, "#5E3A10", 7.5, 'opacity=".6"') + hoop(50, "#FFD27B", 4.5), "-65 -65 130 130"),
        "threatened": picture(SIZE * 1.6, SIZE * 1.6, hoop(52, "#C8503D", 9, 'opacity=".45" filter="url(#soft-2)"') + around(4, shape("M-7 -65H7L0 -53Z", "#C8503D", "#3A0F0A", 2.5), 45)
                              + hoop(51, "#3A0F0A", 7, 'opacity=".6"') + hoop(51, "#C8503D", 4.5), "-80 -80 160 160"),
        "wave": picture(SIZE * 2.6, SIZE * 2.6, hoop(109, SHADE, 8, 'opacity=".3" filter="url(#soft-2)"') + hoop(101, "#FFF3D6", 6, 'opacity=".7" filter="url(#soft-2)"'), "-130 -130 260 260"),
        "landing": piece(disc(46, "#FFF3D6", extra='opacity=".28"') + hoop(46, SHADE, 5, 'opacity=".4"') + hoop(46, "#FFF3D6", 3, 'stroke-dasharray="10 8" opacity=".9"') + hoop(30, "#FFF3D6", 2, 'opacity=".4"')),
    }
    for colour, material in (("white", "ivory"), ("black", "ebony")):
        made[f"inn-{colour}"] = piece(use(f"checker-{material}", 0, 0, 100))
        made[f"inn-{colour}-side"] = picture(84, 24, use(f"edge-{material}", 42, 12, 84, 24), "0 0 84 24")
    for place, (white, carving, black, emblem, metal) in enumerate(DESIGNS.values(), 1):
        made[f"{place}"] = picture(160, 160, both(top(white, carving), top(black, emblem, metal)))
        made[f"{place}-border"] = picture(160, 160, border(white, black, metal), "-84 -84 168 168")
    return made
