"""Dice: DESIGN-1 to DESIGN-6 lie flat, DESIGN-tumble-1 to DESIGN-tumble-6 are frames of one turning in the air,
shadow lies under each; DESIGN-store is a pair for the store. cube-1 to cube-64 is the doubling cube."""

from math import cos, radians, sin

from drawing import gradient, picture, star, use

SIZE = 80

PIPS = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, -1), (-1, 1), (1, 1)],
        5: [(-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)], 6: [(-1, -1), (1, -1), (-1, 0), (1, 0), (-1, 1), (1, 1)]}
FACES = {1: (0, 0, 1), 6: (0, 0, -1), 2: (0, 1, 0), 5: (0, -1, 0), 3: (1, 0, 0), 4: (-1, 0, 0)}  # and where each looks

# Design: light, middle, shade and outline of the body; light and dark of the pips; their shape.
ROUND = '<circle r="9"/>'
DESIGNS = {
    "ivory": (["#FFFDF5", "#F6E9CC", "#C2A373", "#735531"], ["#6B3A2A", "#2A120C"], ROUND),
    "garnet": (["#E07A66", "#B03A2C", "#7C2219", "#3A0C08"], ["#FFFDF0", "#F0DDB4"], ROUND),
    "ebony": (["#7B5353", "#3B2426", "#201114", "#0D0507"], ["#FFE9AE", "#D9A04A"], '<path d="M0 -11L11 0L0 11L-11 0Z"/>'),
    "walnut": (["#9C6A42", "#5E3820", "#371E0F", "#180A04"], ["#FFF8E6", "#E4CDA0"], ROUND),
    "heather": (["#F3E4FB", "#CDA9E2", "#8D5FAE", "#432358"], ["#6A3B86", "#33154A"], f'<path d="{star(5, 13, 6)}"/>'),
    "gold": (["#FFF6CC", "#FBCD5F", "#B9771B", "#5E3608"], ["#7A2B1E", "#3F0F0A"], ROUND),
}


def materials(body, pips):
    return gradient("side", body[:3]) + gradient("top", [body[0], body[1]], "") + gradient("hole", pips[::-1])


def pip(x, y, shape):
    """Sunk into the face: its lower right edge catches the light."""
    return (f'<g transform="translate({x:g} {y:g})"><g fill="#fff" opacity=".6" transform="translate(.9 1.2)">{shape}</g>'
            f'<g fill="url(#hole)">{shape}</g></g>')


def pips(face, shape, step=23):
    return "".join(pip(x * step, y * step, shape) for x, y in PIPS[face])


def flat(face, body, dots, shape):
    return (materials(body, dots) + f'<rect x="-49" y="-49" width="98" height="98" rx="21" fill="{body[3]}"/>'
            '<rect x="-48" y="-48" width="96" height="96" rx="20" fill="url(#side)"/><rect x="-42" y="-43" width="83" height="83" rx="23" fill="url(#top)"/>'
            f'<g transform="translate(-.5 -1.5)">{pips(face, shape)}</g>')


def turned(point, pitch, yaw):
    """A point of the die after leaning towards the viewer by pitch and sideways by yaw."""
    x, y, z = point
    x, z = x * cos(yaw) + z * sin(yaw), z * cos(yaw) - x * sin(yaw)
    return x, y * cos(pitch) - z * sin(pitch), z * cos(pitch) + y * sin(pitch)


def tumbling(pitch, yaw, body, dots, shape):
    """The die in the air, drawn from the faces that can be seen; the one that looks to the top left is the lightest."""
    light, middle, shade, outline = body
    pitch, yaw, half, drawn = radians(pitch), radians(yaw), 40, []
    for face, normal in FACES.items():
        nx, ny, nz = turned(normal, pitch, yaw)
        if nz < .06:
            continue
        across = (normal[1], normal[2], normal[0])
        down = (normal[1] * across[2] - normal[2] * across[1], normal[2] * across[0] - normal[0] * across[2], normal[0] * across[1] - normal[1] * across[0])
        (ax, ay, _), (dx, dy, _) = turned(across, pitch, yaw), turned(down, pitch, yaw)
        lit = .45 * nz - .5 * nx - .6 * ny
        colour = light if lit > .5 else middle if lit > .05 else shade
        drawn.append(f'<g transform="matrix({ax:.3f} {ay:.3f} {dx:.3f} {dy:.3f} {nx * half:.1f} {ny * half:.1f})">'
                     f'<rect x="-36" y="-36" width="72" height="72" rx="15" fill="{colour}" stroke="{colour}" stroke-width="4"/>{pips(face, shape, 20)}</g>')
    corners = [turned((x, y, z), pitch, yaw) for x in (-31, 31) for y in (-31, 31) for z in (-31, 31)]
    hull = "".join(f"M{a[0]:.1f} {a[1]:.1f}L{b[0]:.1f} {b[1]:.1f}L{c[0]:.1f} {c[1]:.1f}Z"
                   for i, a in enumerate(corners) for j, b in enumerate(corners[:i]) for c in corners[:j])
    return (materials(body, dots) + f'<g stroke-linejoin="round"><path d="{hull}" fill="{outline}" stroke="{outline}" stroke-width="22"/>'
            f'<path d="{hull}" fill="{middle}" stroke="{middle}" stroke-width="19"/></g>{"".join(drawn)}')


TUMBLE = [(-45, 12), (-95, 40), (-150, 62), (-205, 35), (-260, -12), (-315, -30)]


def resting(x, y, scale, turn, body):
    """A die or the cube with the shadow it throws."""
    shadow = f'<rect x="-48" y="-46" width="98" height="98" rx="20" fill="#0d0604" opacity=".6" filter="url(#soft-6)" transform="translate(8 10) rotate({turn})"/>'
    return f'<g transform="translate({x} {y}) scale({scale})">{shadow}<g transform="rotate({turn})">{body}</g></g>'


def pair(design):
    return resting(26, -26, .66, 0, tumbling(*TUMBLE[5], *design)) + resting(-24, 22, .78, 0, tumbling(*TUMBLE[0], *design))


def doubling(number):
    return use("cube", 0, 0, 100) + (f'<text x="-.5" y="{18 if number < 10 else 15.5}" font-family="Lato" font-weight="900" font-size="{54 if number < 10 else 45}" '
                                     f'text-anchor="middle" fill="#FFEFC9">{number}</text>')


def pictures():
    made = {"shadow": picture(SIZE * 1.5, SIZE * 1.5, '<rect x="-44" y="-40" width="100" height="100" rx="20" fill="#0d0604" opacity=".6" filter="url(#soft-6)"/>', "-75 -75 150 150")}
    for name, design in DESIGNS.items():
        for face in PIPS:
            made[f"{name}-{face}"] = picture(SIZE, SIZE, flat(face, *design), "-50 -50 100 100")
        made[f"{name}-store"] = picture(160, 160, pair(design))
        for number, lean in enumerate(TUMBLE, 1):
            made[f"{name}-tumble-{number}"] = picture(SIZE * 1.5, SIZE * 1.5, tumbling(*lean, *design), "-75 -75 150 150")
    for number in (1, 2, 4, 8, 16, 32, 64):
        made[f"cube-{number}"] = picture(74, 74, doubling(number), "-50 -50 100 100")
    return made
