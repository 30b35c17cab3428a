"""Dice: DESIGN-1 to DESIGN-6 lie flat, DESIGN-tumble-1 to DESIGN-tumble-6 are frames of one turning in the air,
shadow lies under each; DESIGN-store is a pair for the store. cube-1 to cube-64 is the doubling cube."""

from math import cos, radians, sin

from drawing import SHADE, gradient, moved, picture, plate, shadow, shape, star, use

SIZE = 80

PIPS = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, -1), (-1, 1), (1, 1)],
        5: [(-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)], 6: [(-1, -1), (1, -1), (-1, 0), (1, 0), (-1, 1), (1, 1)]}

ROUND, DIAMOND, STAR = "M0 -9A9 9 0 1 1 -.01 -9Z", "M0 -11L11 0L0 11L-11 0Z", star(5, 13, 6)
DESIGNS = {  # light, middle, shade and outline of the body; dark and light of the pips; their shape
    "ivory": (["#FFFDF5", "#F6E9CC", "#C2A373", "#735531"], ["#2A120C", "#6B3A2A"], ROUND),
    "garnet": (["#E07A66", "#B03A2C", "#7C2219", "#3A0C08"], ["#F0DDB4", "#FFFDF0"], ROUND),
    "ebony": (["#7B5353", "#3B2426", "#201114", "#0D0507"], ["#D9A04A", "#FFE9AE"], DIAMOND),
    "walnut": (["#9C6A42", "#5E3820", "#371E0F", "#180A04"], ["#E4CDA0", "#FFF8E6"], ROUND),
    "heather": (["#F3E4FB", "#CDA9E2", "#8D5FAE", "#432358"], ["#33154A", "#6A3B86"], STAR),
    "gold": (["#FFF6CC", "#FBCD5F", "#B9771B", "#5E3608"], ["#3F0F0A", "#7A2B1E"], ROUND),
}

# Frames of a roll: how far the die leans towards the viewer and to the side.
TUMBLE = [(-45, 12), (-95, 40), (-150, 62), (-205, 35), (-260, -12), (-315, -30)]
# Each face: where it looks, and the directions of its columns and rows.
FACES = {1: ((0, 0, 1), (0, 1, 0), (-1, 0, 0)), 6: ((0, 0, -1), (0, -1, 0), (-1, 0, 0)), 2: ((0, 1, 0), (1, 0, 0), (0, 0, -1)),
         5: ((0, -1, 0), (-1, 0, 0), (0, 0, -1)), 3: ((1, 0, 0), (0, 0, 1), (0, -1, 0)), 4: ((-1, 0, 0), (0, 0, -1), (0, -1, 0))}


def materials(body, dots):
    return gradient("side", body[:3]) + gradient("top", body[:2], "") + gradient("hole", dots)


def pips(face, dot, step):
    """Sunk into the face: their lower right edges catch the light."""
    pip = shape(dot, "#fff", extra='opacity=".6" transform="translate(.9 1.2)"') + shape(dot, "url(#hole)")
    return "".join(moved(pip, x * step, y * step) for x, y in PIPS[face])


def flat(face, body, dots, dot):
    return (materials(body, dots) + plate(-49, -49, 98, 98, 21, body[3]) + plate(-48, -48, 96, 96, 20, "url(#side)")
            + plate(-42, -43, 83, 83, 23, "url(#top)") + moved(pips(face, dot, 23), -.5, -1.5))


def turned(point, pitch, yaw):
    x, y, z = point
    x, z = x * cos(yaw) + z * sin(yaw), z * cos(yaw) - x * sin(yaw)
    return x, y * cos(pitch) - z * sin(pitch), z * cos(pitch) + y * sin(pitch)


def tumbling(lean, body, dots, dot):
    """A rounded cube from the faces that can be seen, each in one tone by how it looks to the light."""
    light, middle, shade, outline = body
    lean = [radians(angle) for angle in lean]
    faces = ""
    for face, directions in FACES.items():
        (x, y, z), (column_x, column_y, _), (row_x, row_y, _) = (turned(direction, *lean) for direction in directions)
        if z < .06:
            continue
        lit = .45 * z - .5 * x - .6 * y
        tone = light if lit > .5 else middle if lit > .05 else shade
        faces += (f'<g transform="matrix({column_x:.3f} {column_y:.3f} {row_x:.3f} {row_y:.3f} {x * 40:.1f} {y * 40:.1f})">'
                  f'{plate(-36, -36, 72, 72, 15, tone, tone, 4)}{pips(face, dot, 20)}</g>')
    corners = [turned((x, y, z), *lean) for x in (-31, 31) for y in (-31, 31) for z in (-31, 31)]
    edges = "".join(f"M{a[0]:.1f} {a[1]:.1f}L{b[0]:.1f} {b[1]:.1f}L{c[0]:.1f} {c[1]:.1f}Z"
                    for i, a in enumerate(corners) for j, b in enumerate(corners[:i]) for c in corners[:j])
    return materials(body, dots) + shape(edges, outline, outline, 22) + shape(edges, middle, middle, 19) + faces


def resting(body, x, y, turn, scale):
    """A die or the cube with the shadow it throws."""
    return moved(moved(shadow(plate(-48, -46, 98, 98, 20, SHADE)), 8, 10, turn) + moved(body, turn=turn), x, y, scale=scale)


def pair(design):
    return resting(tumbling(TUMBLE[5], *design), 26, -26, 0, .66) + resting(tumbling(TUMBLE[0], *design), -24, 22, 0, .78)


def doubling(number):
    size, base = (54, 18) if number < 10 else (45, 15.5)
    return use("cube", 0, 0, 100) + (f'<text x="-.5" y="{base}" font-family="Lato" font-weight="900" font-size="{size}" '
                                     f'text-anchor="middle" fill="#FFEFC9">{number}</text>')


def pictures():
    made = {"shadow": picture(SIZE * 1.5, SIZE * 1.5, shadow(plate(-44, -40, 100, 100, 20, SHADE)), "-75 -75 150 150")}
    for name, design in DESIGNS.items():
        for face in PIPS:
            made[f"{name}-{face}"] = picture(SIZE, SIZE, flat(face, *design), "-50 -50 100 100")
        for frame, lean in enumerate(TUMBLE, 1):
            made[f"{name}-tumble-{frame}"] = picture(SIZE * 1.5, SIZE * 1.5, tumbling(lean, *design), "-75 -75 150 150")
        made[f"{name}-store"] = picture(160, 160, pair(design))
    for number in (1, 2, 4, 8, 16, 32, 64):
        made[f"cube-{number}"] = picture(74, 74, doubling(number), "-50 -50 100 100")
    return made
