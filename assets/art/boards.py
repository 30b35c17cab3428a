"""The boards: one frame for all, and a felt for every place that the game lays under it.

frame           walnut, bar, hinges, trays and brass pips; the two fields are open
NAME-felt       felt and points, on the same centre as the frame
NAME-small      the whole board on the place's card; a locked place's card is tinted #808090
pip-lit         laid over a pip: a checker may land here, or just did
pip-moved       laid over a pip: a checker moved from here
tray-lit        laid over a tray: a checker was borne off
"""

IVORY, EBONY = "#F1E1BF", "#3B2023"

FELTS = {  # felt, light points, dark points
    "mossford": ("#5B8574", "#D9AC74", "#24473F"),
    "heatherdown": ("#907498", "#E2C096", "#4B2B55"),
    "ambergate": ("#B3704A", "#EBC88C", "#6A2B27"),
    "saltmere": ("#5C8399", "#E6D2A6", "#22425C"),
    "highfell": ("#70828F", "#E9E2D2", "#344653"),
    "rosehallow": ("#B56A84", "#F0CFC0", "#6B2444"),
    "starholm": ("#6B7AB8", "#E3D3A8", "#2B2F66"),
    "kingsfall": ("#9E782E", "#FFE7AE", "#5E1F22"),
    "quickbell": ("#BE6258", "#EFD2A0", "#1F4A4E"),
    "lanternhollow": ("#2F8A90", "#F2C184", "#5A2350"),
}

# On the 1920 x 1080 screen.
LEFT, TOP, WIDTH, HEIGHT, RIM = 308, 24, 1304, 1032, 30
POINT, BAR, TRAY, PIP = 88, 84, 104, 426
FIELD = 6 * POINT
FIELD_TOP, FIELD_HEIGHT = TOP + RIM, HEIGHT - 2 * RIM
OUTER = LEFT + RIM
BAR_LEFT = OUTER + FIELD
HOME = BAR_LEFT + BAR
TRAY_LEFT = HOME + FIELD
SHADOW = 96

POINT_SHAPE = "M4 0H84L46 410Q44 416 42 410Z"


def luminance(colour):
    channels = [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    red, green, blue = [c / 12.92 if c <= .03928 else ((c + .055) / 1.055) ** 2.4 for c in channels]
    return .2126 * red + .7152 * green + .0722 * blue


def contrast(one, other):
    dark, light = sorted((luminance(one), luminance(other)))
    return (light + .05) / (dark + .05)


def check_contrast(place, felt, light, dark):
    for what, found, needed in (("felt and ivory", contrast(felt, IVORY), 3), ("felt and ebony", contrast(felt, EBONY), 3),
                                ("the points", contrast(light, dark), 4.5)):
        if found < needed:
            raise ValueError(f"boards: {place}: contrast of {what} is {found:.2f}, less than {needed}")


def picture(left, top, width, height, body, outset=0):
    """A rectangle of the drawing, with room for shadow round it."""
    w, h = width + 2 * outset, height + 2 * outset
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}" viewBox="{left - outset} {top - outset} {w} {h}" '
            f'data-outset="{outset}">{body}</svg>')


def rect(x, y, width, height, attributes):
    return f'<rect x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}" {attributes}/>'


def points():
    """Every point of a field: how to place a drawing of 88 wide, and whether it is a light one."""
    for column in range(6):
        yield f"translate({column * POINT} 0)", column % 2 == 0
        yield f"translate({column * POINT} {FIELD_HEIGHT}) scale(1 -1)", column % 2 == 1


def felt(colour, light, dark):
    field = f'<g id="field"><path d="M0 0H{FIELD}V{FIELD_HEIGHT}H0Z" fill="{colour}"/>'
    for place, is_light in points():
        stitches = ("#FFE6BC", "#6E4420") if is_light else ("#CFE4DC", "#000")
        field += (f'<g transform="{place}"><path d="{POINT_SHAPE}" fill="#000" opacity=".28" transform="translate(2.5 0)"/>'
                  f'<path d="{POINT_SHAPE}" fill="{light if is_light else dark}"/><path d="{POINT_SHAPE}" fill="url(#point-shade)"/>'
                  f'<g stroke-width="1.6" stroke-dasharray="7 6" stroke-opacity=".4"><path d="M11 0L43.5 396" stroke="{stitches[0]}"/>'
                  f'<path d="M77 0L44.5 396" stroke="{stitches[1]}"/></g></g>')
    return picture(0, 0, WIDTH - 2 * RIM, FIELD_HEIGHT, f'{field}</g><use href="#field" x="{FIELD + BAR}"/>')


def field_light(x):
    """What the frame and the evening do to the felt: its nap, and the shadow of the rim on its top and left."""
    holes = ""
    for column in range(6):
        for start, end in ((0, 410), (FIELD_HEIGHT, FIELD_HEIGHT - 410)):
            holes += f"M{column * POINT + 4} {start}h80L{column * POINT + 44} {end}Z"
    return (f'<g transform="translate({x} {FIELD_TOP})"><path d="M0 0H{FIELD}V{FIELD_HEIGHT}H0Z{holes}" fill-rule="evenodd" filter="url(#felt-nap)"/>'
            + rect(0, 0, FIELD, 30, 'fill="url(#recess-top)"') + rect(0, 0, 26, FIELD_HEIGHT, 'fill="url(#recess-left)"')
            + f'<path d="M{FIELD - 1} 0V{FIELD_HEIGHT - 1}H0" fill="none" stroke="#FFDFA8" stroke-opacity=".35" stroke-width="2"/></g>')


def box(radius, attributes="", inset=0):
    """The outline of the whole board, or one inside it."""
    return rect(LEFT + inset, TOP + inset, WIDTH - 2 * inset, HEIGHT - 2 * inset, f'rx="{radius}" {attributes}')


def rim():
    right, bottom = LEFT + WIDTH, TOP + HEIGHT
    sides = ((f"M{LEFT} {TOP}l{RIM} {RIM}V{bottom - RIM}L{LEFT} {bottom}Z", "#8B5934", "wood-v"),
             (f"M{right} {TOP}l{-RIM} {RIM}V{bottom - RIM}L{right} {bottom}Z", "#5E3A22", "wood-v"),
             (f"M{LEFT} {TOP}H{right}l{-RIM} {RIM}H{LEFT + RIM}Z", "#925E38", "wood-h"),
             (f"M{LEFT} {bottom}H{right}l{-RIM} {-RIM}H{LEFT + RIM}Z", "#643E25", "wood-h"))
    mitres = "".join(f"M{x} {y}l{dx} {dy}" for x, dx in ((LEFT, RIM), (right, -RIM)) for y, dy in ((TOP, RIM), (bottom, -RIM)))
    return (f'<clipPath id="outline">{box(22)}</clipPath><g clip-path="url(#outline)">'
            + "".join(f'<path d="{shape}" fill="{colour}" filter="url(#{grain})"/>' for shape, colour, grain in sides)
            + f'<path d="{mitres}" stroke="#1E0F07" stroke-opacity=".6" stroke-width="1.5"/></g>'
            + box(20.5, 'fill="none" stroke="#E5B079" stroke-opacity=".45" stroke-width="2"', inset=1.5)
            + box(9, 'fill="none" stroke="url(#brass)" stroke-width="3"', inset=14))


def bar():
    middle = BAR_LEFT + BAR / 2
    body = rect(BAR_LEFT, FIELD_TOP, BAR, FIELD_HEIGHT, 'fill="url(#bar-wood)" filter="url(#wood-v)"')
    for x, colour, opacity, width in ((BAR_LEFT + 1, "#F0BE88", .5, 2), (middle, "#1B0D06", .8, 2.5), (middle + 2, "#E2AC78", .3, 1.5)):
        body += f'<path d="M{x:g} {FIELD_TOP}v{FIELD_HEIGHT}" stroke="{colour}" stroke-opacity="{opacity}" stroke-width="{width}"/>'
    for y in (FIELD_TOP + 64, FIELD_TOP + FIELD_HEIGHT - 128):
        body += f'<use href="#hinge" x="{BAR_LEFT}" y="{y}" width="{BAR}" height="64"/>'
    return body


def trays():
    x = TRAY_LEFT + 8
    body = (rect(TRAY_LEFT, FIELD_TOP, TRAY, FIELD_HEIGHT, 'fill="#6B4228" filter="url(#wood-v)"')
            + f'<path d="M{TRAY_LEFT + 1} {FIELD_TOP}v{FIELD_HEIGHT}" stroke="#F0BE88" stroke-opacity=".45" stroke-width="2"/>')
    for y in (FIELD_TOP + 10, FIELD_TOP + FIELD_HEIGHT - 410):
        body += (rect(x, y, 90, 400, 'rx="10" fill="#22463F" filter="url(#nap)"') + rect(x, y, 90, 26, 'rx="10" fill="url(#recess-top)"')
                 + rect(x, y, 18, 400, 'rx="9" fill="url(#recess-left)"') + rect(x, y, 90, 400, 'rx="10" fill="none" stroke="url(#brass)" stroke-width="2"'))
    return body


def pip(x, y, size=13):
    return f'<use href="#brass-pip" x="{x - size / 2:g}" y="{y - size / 2:g}" width="{size}" height="{size}"/>'


def frame():
    outside = (f"M{LEFT - SHADOW} {TOP - SHADOW}h{WIDTH + 2 * SHADOW}v{HEIGHT + 2 * SHADOW}h{-WIDTH - 2 * SHADOW}Z"
               f"M{LEFT + 22} {TOP + 22}v{HEIGHT - 44}h{WIDTH - 44}v{44 - HEIGHT}Z")
    shadow = 'filter="url(#shadow-3)"'
    pips = "".join(pip(x + (column + .5) * POINT, y) for x in (OUTER, HOME) for column in range(6)
                   for y in (FIELD_TOP + PIP, FIELD_TOP + FIELD_HEIGHT - PIP))
    return picture(LEFT, TOP, WIDTH, HEIGHT,
                   f'<clipPath id="outside"><path clip-rule="evenodd" d="{outside}"/></clipPath>'
                   f'<g clip-path="url(#outside)">{box(22, shadow)}</g>'
                   + field_light(OUTER) + field_light(HOME) + rim() + bar() + trays() + pips
                   + box(22, 'fill="url(#evening)"'), SHADOW)


def small(colour, light, dark):
    body = (rect(5, 8, 326, 250, 'rx="12" fill="#0D0604" opacity=".55" filter="url(#soft-6)"') + rect(0, 0, 326, 250, 'rx="12" fill="url(#walnut)"')
            + rect(1, 1, 324, 248, 'rx="11" fill="none" stroke="#F0BE88" stroke-opacity=".55" stroke-width="1.5"')
            + rect(6, 6, 314, 238, 'rx="6" fill="none" stroke="url(#brass)" stroke-width="2"'))
    for x in (11, 174):
        body += rect(x, 11, 141, 228, f'fill="{colour}"')
        for column in range(6):
            up, down = (dark, light) if column % 2 == 0 else (light, dark)
            body += f'<path d="M{x + column * 23.5:g} 11h23.5l-11.75 98z" fill="{down}"/><path d="M{x + column * 23.5:g} 239h23.5l-11.75 -98z" fill="{up}"/>'
        body += f'<path d="M{x} 14h141" stroke="#000" stroke-opacity=".35" stroke-width="6"/><path d="M{x + 2} 11v228" stroke="#000" stroke-opacity=".28" stroke-width="4"/>'
    return picture(0, 0, 326, 250, body + '<path d="M163 11V239" stroke="#1B0D06" stroke-width="1.5"/>' + opening(), 24)


def opening():
    """The checkers of a match that begins, each a dot."""
    dots = {IVORY: ((0, 0, 5), (4, 1, 3), (6, 1, 5), (11, 0, 2)), EBONY: ((0, 1, 5), (4, 0, 3), (6, 0, 5), (11, 1, 2))}
    rims = {IVORY: "#8A6A40", EBONY: "#D9A650"}
    body = ""
    for colour, stacks in dots.items():
        for column, isLow, count in stacks:
            x = (11 if column < 6 else 174 - 6 * 23.5) + column * 23.5 + 11.75
            for i in range(count):
                y = 228 - i * 21 if isLow else 22 + i * 21
                body += (f'<circle cx="{x + 1.5:g}" cy="{y + 2.5:g}" r="10.5" fill="#000" opacity=".4"/>'
                         f'<circle cx="{x:g}" cy="{y:g}" r="10.2" fill="{colour}"/>'
                         f'<circle cx="{x:g}" cy="{y:g}" r="5.5" fill="none" stroke="{rims[colour]}" stroke-width="1.5"/>')
    return body


def pictures():
    found = {
        "frame": frame(),
        "pip-lit": picture(-33, -33, 66, 66, '<use href="#lamp-pip" x="-33" y="-33" width="66" height="66"/>'),
        "tray-lit": picture(0, 0, 90, 400, rect(1, 1, 88, 398, 'rx="10" fill="#FFC265" fill-opacity=".3"')
                            + rect(5, 5, 80, 390, 'rx="8" fill="none" stroke="#FFC265" stroke-opacity=".6" stroke-width="7" filter="url(#soft-2)"')
                            + rect(1, 1, 88, 398, 'rx="10" fill="none" stroke="#FFE3A6" stroke-width="2"')),
        "pip-moved": picture(-14, -14, 28, 28, '<circle r="11" fill="none" stroke="#FFC65C" stroke-width="3"/>'),
    }
    for place, colours in FELTS.items():
        check_contrast(place, *colours)
        found[f"{place}-felt"] = felt(*colours)
        found[f"{place}-small"] = small(*colours)
    return found
