"""The checkers of the collection, from the plainest to the grandest, and what all of them share.

White pieces are turned or carved from one pale material, black ones carry a ring of bright metal:
the two are told apart by shape as well as by colour.

For each design: DESIGN-white and DESIGN-black from above, the same with -side for the trays and with -flat
for the bar and wherever a checker is small. In the collection a design goes by its place: 1 to 10 show both
pieces, 1-border to 10-border are frames for portraits.
"""

from drawing import around, gradient, picture, polar, polygon, star, use

SIZE = 82


def carved(shape, width=0):
    """Paths standing out of the dish as one: light on the top left edges, shade on the others."""
    look = 'fill="none" stroke-linecap="round" stroke-linejoin="round" stroke' if width else "fill"
    return "".join(f'<g {look}="{colour}" stroke-width="{width}" transform="translate({x} {y})">{shape}</g>'
                   for colour, x, y in (("var-shade", 1.6, 2), ("var-light", -1, -1.3), ("var-face", 0, 0)))


def path(outline):
    return f'<path d="{outline}"/>'


def ring(radius):
    return f"M0 {-radius}A{radius} {radius} 0 1 1 -.01 {-radius}Z"


def inlay(path, width=4.4, metal="url(#metal)"):
    """A line of metal let into the dish."""
    return (f'<g fill="none" stroke-linejoin="round" stroke-linecap="round"><path d="{path}" stroke="var-shade" stroke-width="{width + 2.8}"/>'
            f'<path d="{path}" stroke="{metal}" stroke-width="{width}"/></g>')


def blossom():
    petal = path("M0 -6C-15 -12 -13 -32 0 -31C13 -32 15 -12 0 -6Z")
    return carved(around(5, petal)) + carved(path(ring(6)))


def seeds():
    return inlay(ring(27)) + around(5, '<path d="M0 -4C-7 -9 -4.5 -17 0 -20C4.5 -17 7 -9 0 -4Z" fill="url(#metal)"/>')


def ammonite():
    points = (polar(30 - turn * 10.5, -turn * 360) for turn in (i / 30 for i in range(80)))
    return carved(path("M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in points)), 5.5)


def hexagon():
    return inlay(polygon(6, 28)) + f'<path d="{polygon(6, 10)}" fill="url(#metal)"/>'


def scallop():
    ribs = [polar(29, angle) for angle in (-72, -43, -14, 14, 43, 72)]
    edge = "".join(f"A8 8 0 0 1 {x:.1f} {y + 5:.1f}" for x, y in ribs[1:])
    shell = path(f"M-7 27L-7 21L{ribs[0][0]:.1f} {ribs[0][1] + 5:.1f}{edge}L7 21L7 27Z")
    grooves = "".join(f"M0 20L{x * .93:.1f} {y * .93 + 5:.1f}" for x, y in ribs[1:-1])
    return carved(shell) + f'<path d="{grooves}" stroke="var-shade" stroke-opacity=".75" stroke-width="2.4" stroke-linecap="round"/>'


def compass():
    return inlay(ring(29), 4) + f'<path d="{star(4, 23, 6)}" fill="url(#metal)"/>'


def millstone():
    return carved(around(9, path("M0 -14C6 -19 6 -25 0 -32")), 5) + carved(path(polygon(4, 11, 45)))


def cogwheel():
    teeth = around(8, '<rect x="-5" y="-34" width="10" height="10" rx="2" fill="url(#metal)"/>')
    return teeth + inlay(ring(22), 6) + f'<path d="{polygon(4, 8, 45)}" fill="url(#metal)"/>'


def comb():
    cells = [(0, 0)] + [polar(20.5, 30 + i * 60) for i in range(6)]
    return carved("".join(f'<g transform="translate({x:.1f} {y:.1f})">{path(polygon(6, 10))}</g>' for x, y in cells))


def bee():
    return (inlay(polygon(6, 31, 30), 4) + '<g fill="url(#metal)"><ellipse cx="-11" cy="-8" rx="9" ry="5.5" transform="rotate(28 -11 -8)"/>'
            '<ellipse cx="11" cy="-8" rx="9" ry="5.5" transform="rotate(-28 11 -8)"/><ellipse cy="5" rx="8" ry="14"/></g>'
            '<path d="M-7.5 3H7.500M-7 10H7" stroke="var-shade" stroke-width="3.2"/>')


def foils():
    return carved(around(4, path("M0 -5C-18 -11 -16 -31 0 -31C16 -31 18 -11 0 -5Z"), 45)) + carved(path(ring(7)))


def tracery():
    return inlay(ring(31), 3.6) + around(4, f'<g transform="translate(0 -14)">{inlay(ring(9.5), 3.6)}</g>')


def hammered():
    return carved(around(10, '<circle cy="-29" r="5"/>')) + carved(path(ring(17))) + carved(path(ring(8)))


def horseshoe():
    nails = "".join(f'<circle cx="{x:.1f}" cy="{y:.1f}" r="2" fill="var-shade"/>' for x, y in (polar(21, a) for a in (-105, -65, -25, 25, 65, 105)))
    return inlay("M-11 20C-28 10 -25 -21 0 -21C25 -21 28 10 11 20", 9) + nails.replace("var-shade", "#22100A")


def sun():
    return carved(around(12, path("M-4.5 -20L0 -34L4.5 -20Z"))) + carved(path(ring(15)))


def moon():
    stars = "".join(f'<path d="{star(4, 6, 2)}" fill="url(#metal)" transform="translate({x} {y})"/>' for x, y in ((13, -9), (17, 9), (3, 2)))
    return f'<path d="M8 -30A30 30 0 1 0 30 8A25 25 0 1 1 8 -30Z" fill="url(#metal)"/>{stars}'


def laurel():
    leaf = "M0 -11C-8 -4 -7 6 0 10C7 6 8 -4 0 -11Z"
    leaves = "".join(f'<path d="{leaf}" transform="translate({side * x:.1f} {y:.1f}) rotate({side * (angle - 74)})"/>'
                     for side in (-1, 1) for angle in (36, 76, 116, 156) for x, y in (polar(26, angle),))
    return carved(leaves) + carved(path(ring(9)))


def crown():
    return inlay(ring(31), 4) + '<path d="M-18 12L-21 -11L-9.5 -2L0 -17L9.5 -2L21 -11L18 12Z" fill="url(#metal)" stroke="url(#metal)" stroke-width="3" stroke-linejoin="round"/>'


BRASS = ["#FFF0BF", "#E5B75F", "#A8732F", "#F0CD83"]
PEWTER = ["#FFFFFF", "#C9D2D6", "#84919A", "#DDE5E8"]
COPPER = ["#FFDCC0", "#E08F5E", "#9C4F2B", "#EFA77B"]

# Design: the white piece's colours from light to shade and its carving; the same and the metal of the black one.
# The carving may be a piece of the kit.
DESIGNS = {
    "inn": (["#FFFDF4", "#F3E4C4", "#D6BA8A", "#7C5D3A"], "checker-ivory", ["#9A6862", "#4E2A2B", "#2B1517", "#12070A"], "checker-ebony", BRASS),
    "orchard": (["#FFF3DC", "#F3DCB4", "#D3AE79", "#96683A"], blossom, ["#A87552", "#50301D", "#2C170D", "#170A05"], seeds, BRASS),
    "quarry": (["#FFFFFB", "#ECEBE2", "#C3C2B6", "#85857B"], ammonite, ["#84919C", "#38444E", "#1E272F", "#0E1419"], hexagon, PEWTER),
    "harbour": (["#FFFBF6", "#F9E4DA", "#DDB5A8", "#9E7068"], scallop, ["#6C86AC", "#253A60", "#14213D", "#0A1122"], compass, BRASS),
    "mill": (["#FDF9EF", "#E5DFD0", "#BDB4A0", "#7C7462"], millstone, ["#8B8580", "#3D3937", "#221F1E", "#100E0E"], cogwheel, BRASS),
    "hive": (["#FFF8D9", "#FCE6A4", "#DDB75C", "#976C1C"], comb, ["#A5743A", "#4B2D0F", "#2A1705", "#150A02"], bee, ["#FFE9A8", "#FFC247", "#C47A12", "#FFD678"]),
    "abbey": (["#FFFFFF", "#DEEFE4", "#A9CBBB", "#5F8878"], foils, ["#A86A93", "#4D1F42", "#2A0E25", "#150612"], tracery, BRASS),
    "forge": (["#FFFFFF", "#E2E7EA", "#AEB8BE", "#68747C"], hammered, ["#83706A", "#3A2D2A", "#1F1715", "#0E0908"], horseshoe, COPPER),
    "sky": (["#FFFFFF", "#E0EAF7", "#A9BDDA", "#627BA2"], sun, ["#6F73BE", "#262A66", "#14163E", "#090A20"], moon, ["#FFFBE2", "#FFE391", "#D7A43E", "#FFEDB0"]),
    "crown": (["#FFFCE6", "#FCE7AF", "#DBB25A", "#94661B"], laurel, ["#C45A58", "#651519", "#380A0E", "#1C0406"], crown, ["#FFF7CF", "#FFD560", "#C98A1E", "#FFE594"]),
}


def materials(colours, metal):
    light, middle, shade, deep = colours
    if not metal:
        return gradient("white-rim", colours) + gradient("white-dish", [shade, middle, light])
    return (gradient("black-rim", colours) + gradient("black-dish", [deep, shade, middle])
            + gradient("metal", metal, 'gradientUnits="userSpaceOnUse" x1="-28" y1="-28" x2="28" y2="28"'))


def carve(carving, colours):
    return carving().replace("var-light", colours[0]).replace("var-face", colours[1]).replace("var-shade", colours[3])


def top(colours, carving, metal):
    if isinstance(carving, str):
        return use(carving, 0, 0, 100)
    kind, outline = "black" if metal else "white", colours[3]
    return (f'{materials(colours, metal)}<circle r="49.5" fill="{outline}"/><circle r="48.5" fill="url(#{kind}-rim)"/><circle r="45" fill="none" stroke="{outline}" stroke-opacity=".25"/>'
            f'<circle r="40" fill="{outline}"/><circle r="39" fill="url(#{kind}-dish)"/>{carve(carving, colours)}'
            f'<path d="M0 0L-42 -16A45 45 0 0 1 -16 -42ZM0 0L42 16A45 45 0 0 1 16 42Z" fill="url(#ray)" opacity="{.25 if metal else .45}" filter="url(#soft-2)"/>')


def flat(colours, carving, metal):
    """Without dish and gloss: what is left reads at a third of the size."""
    if isinstance(carving, str):
        return use(carving, 0, 0, 100)
    return (f'{materials(colours, metal)}<circle r="49.5" fill="{colours[3]}"/><circle r="45.5" fill="{colours[1]}"/>'
            f'<g transform="scale(1.16)">{carve(carving, colours)}</g>')


def side(colours, metal):
    light, middle, shade, deep = colours
    band = (f'<path d="M1 11.5H83" stroke="{metal[1]}" stroke-width="3.5"/>' if metal else
            f'<path d="M1 8.5H83M1 14.5H83" stroke="{shade}" stroke-width="2"/>')
    return (gradient("edge", [shade, light, middle, shade] if not metal else [shade, colours[0], middle, deep], "")
            + f'<rect width="84" height="23" rx="6" fill="{deep}"/><rect x=".8" y=".8" width="82.4" height="21" rx="5.5" fill="url(#edge)"/>'
            f'{band}<path d="M5 3H79" stroke="#fff" stroke-opacity="{.25 if metal else .6}" stroke-width="1.4"/>')


def border(white, black, metal):
    """A portrait's frame made from both pieces."""
    return (materials(black, metal) + f'<g fill="none"><circle cx="3" cy="5" r="69" stroke="#080302" stroke-opacity=".5" stroke-width="18" filter="url(#soft-2)"/>'
            f'<circle r="69" stroke="{black[3]}" stroke-width="19"/><circle r="69" stroke="url(#black-rim)" stroke-width="16"/><circle r="61" stroke="{black[3]}" stroke-width="6"/><circle r="61" stroke="{metal[1]}" stroke-width="3.5"/></g>'
            + "".join(f'<g transform="translate({x:.1f} {y:.1f})">{use("piece-shadow", 0, 0, 24)}<circle r="9" fill="{white[3]}"/><circle r="7.5" fill="{white[1]}"/><circle cx="-2" cy="-2.5" r="3" fill="{white[0]}"/></g>'
                      for x, y in (polar(69, 45 + i * 90) for i in range(4))))


def checker(body):
    return picture(SIZE, SIZE, body, "-50 -50 100 100")


def both(white, black):
    """The design in the collection: the white piece before the black one."""
    return "".join(f'<g transform="translate({x} {y})">{use("piece-shadow", 0, 0, size * 1.2)}<svg x="{-size / 2}" y="{-size / 2}" width="{size}" height="{size}" viewBox="-50 -50 100 100">{body}</svg></g>'
                   for x, y, size, body in ((29, -27, 88, black), (-26, 24, 94, white)))


def pictures():
    made = {
        "shadow-rest": picture(SIZE * 1.2, SIZE * 1.2, use("piece-shadow", 0, 0, 120), "-60 -60 120 120"),
        "shadow-lifted": picture(SIZE * 1.6, SIZE * 1.6, '<circle cx="9" cy="15" r="48" fill="#0d0604" opacity=".5" filter="url(#soft-6)"/>', "-80 -80 160 160"),
        "lit": picture(SIZE * 1.3, SIZE * 1.3, '<g fill="none"><circle r="51" stroke="#FFB348" stroke-width="9" opacity=".6" filter="url(#soft-2)"/>'
                       '<circle r="50" stroke="#FFD27B" stroke-width="4.5"/></g>', "-65 -65 130 130"),
        "landing": checker('<circle r="46" fill="#FFF3D6" opacity=".28"/><g fill="none" stroke="#FFF3D6"><circle r="46" stroke-width="3" stroke-dasharray="10 8" opacity=".9"/>'
                           '<circle r="30" stroke-width="2" opacity=".4"/></g>'),
    }
    for place, (name, (white, carving, black, emblem, metal)) in enumerate(DESIGNS.items(), 1):
        for colour, piece in (("white", (white, carving, None)), ("black", (black, emblem, metal))):
            made[f"{name}-{colour}"] = checker(top(*piece))
            made[f"{name}-{colour}-flat"] = checker(flat(*piece))
            made[f"{name}-{colour}-side"] = picture(84, 24, side(piece[0], piece[2]), "0 0 84 24")
        made[f"{place}"] = picture(160, 160, both(top(white, carving, None), top(black, emblem, metal)))
        made[f"{place}-border"] = picture(160, 160, border(white, black, metal), "-84 -84 168 168")
    return made
