"""The strong-room: closed, and with its door open on nothing, few coins, many, and as many as it holds."""

from coins import heap
from drawing import BRONZE, NIGHT, SHADE, around, disc, hoop, line, mirrored, moved, picture, plate, shadow, shape, use

SIZE, HOLE = 330, 96

FILLS = {  # rows of coins, as a heap takes them
    "empty": (),
    "few": ((46, 54, 66, 4), (62, 68, 76, 5), (50, 82, 86, 4)),
    "many": ((50, 10, 30, 4), (72, 24, 42, 6), (84, 40, 56, 7), (78, 58, 68, 6), (66, 74, 80, 5), (44, 88, 90, 3)),
    "full": ((40, -70, -56, 3), (66, -52, -34, 5), (82, -34, -16, 6), (88, -14, 2, 7), (90, 6, 18, 7), (86, 26, 38, 7),
             (80, 46, 56, 6), (68, 66, 74, 6), (48, 84, 88, 4)),
}


def wall():
    """A block of walnut with brass corners and a round way in."""
    bracket = "M-136 -92V-122A14 14 0 0 1 -122 -136H-92L-104 -112A10 10 0 0 0 -112 -104Z"
    corner = shape(bracket, BRONZE, BRONZE, 3) + shape(bracket, "url(#brass)") + disc(4.5, "#6B4318", -119, -119)
    return (shadow(plate(-136, -132, 282, 280, 26, SHADE)) + plate(-140, -140, 280, 280, 22, NIGHT)
            + plate(-138, -138, 276, 276, 20, "#7A4C2D", extra='filter="url(#wood-h)"') + plate(-138, -138, 276, 276, 20, "url(#walnut)", extra='opacity=".45"')
            + line("M-137 130V-118A19 19 0 0 1 -118 -137H130", "#D9A273", 2.5)
            + mirrored(corner + f'<g transform="scale(1 -1)">{corner}</g>')
            + disc(HOLE + 20, "#2B1608") + disc(HOLE + 17, "url(#brass)") + around(12, disc(3.6, "#6B4318", 0, -HOLE - 9), 15) + disc(HOLE + 2, BRONZE))


def inside(rows):
    return (f'<clipPath id="hole">{disc(HOLE, "#000")}</clipPath><g clip-path="url(#hole)">{disc(HOLE, "#1A0E09")}'
            f'{shape("M-100 52C-60 40 60 40 100 52V100H-100Z", "#3B2316")}{heap(rows, 52)}'
            f'{moved(shadow(hoop(HOLE + 8, SHADE, 26)), 5, 8)}</g>')


def hinges(x, width):
    return "".join(plate(x, y, width, 22, 4, "url(#brass)", BRONZE, 2) for y in (-50, 28))


def open_door():
    """Seen almost from its edge."""
    return (shape("M-112 -84C-150 -92 -158 -60 -158 0S-150 92 -112 84", NIGHT)
            + shape("M-113 -81C-147 -88 -155 -58 -155 0S-147 88 -113 81C-126 60 -130 30 -130 0S-126 -60 -113 -81Z", "url(#brass)")
            + shape("M-113 -81C-126 -60 -130 -30 -130 0S-126 60 -113 81C-108 60 -106 30 -106 0S-108 -60 -113 -81Z", "url(#leather)", "#0A1B18", 2)
            + hinges(-114, 16))


def closed_door():
    spoke = line("M0 0V-58", BRONZE, 15) + line("M0 0V-58", "#DDAE58", 10) + disc(10, BRONZE, 0, -60) + disc(8, "#F0CD83", 0, -60)
    return (disc(HOLE, "#0A1B18") + disc(HOLE - 2, "url(#leather)") + hoop(HOLE - 12, "#A9D0C0", 2.5, 'stroke-opacity=".45" stroke-dasharray="9 7"')
            + moved(shadow(around(6, line("M0 0V-62", SHADE, 16), 30), 2, .5), 6, 10) + around(6, spoke, 30)
            + disc(33, BRONZE) + use("coin", 0, 0, 62) + hinges(-122, 20))


def pictures():
    bodies = {name: inside(rows) + open_door() for name, rows in FILLS.items()} | {"closed": closed_door()}
    return {name: picture(SIZE, SIZE, wall() + body, density=1.5) for name, body in bodies.items()}
