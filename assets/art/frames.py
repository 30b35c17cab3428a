"""The frames of every widget: panels, buttons, fields, bars, rings. The game adds the words and icons.

A widget's rectangle has its top left corner at 0 0. Around it the picture has room for shadow and
glow, told by data-outset (left top right bottom): the game draws the picture that much larger than
the widget. data-tile="1" says that the stretching parts repeat, as stitches must.
Names ending in "-light" are for vellum, those in "-dark" for leather and walnut.
"""

from math import ceil, pi

RESTING, RAISED, LIFTED = (3.5, 3, 5), (9, 7, 12), (26, 14, 26)  # shadow-1 to 3: blur, right, down
KEYS = {  # face, lip, rim
    "primary": ("amber", "#A65510", "#FFE9B0"),
    "secondary": ("pine", "#123A32", "#8FCBB8"),
    "danger": ("garnet", "#5C1710", "#F0A493"),
}
STATES = "rest", "hover", "pressed", "disabled"
MOODS = {"rest": "", "hover": 'fill="#fff" opacity=".07"', "pressed": 'fill="#1B0D06" opacity=".16"'}


def room(shadow):
    """How far a shadow reaches beyond its thing, with the light at the top left."""
    blur, right, down = shadow
    return [max(2, ceil(2.5 * blur + side)) for side in (-right, -down, right, down)]


def picture(width, height, body, outset=0, corners=None, tile=False, density=1.5):
    """Corners are measured from the widget's edge: one number, or across and down."""
    left, top, right, bottom = outset if isinstance(outset, list) else [outset] * 4
    w, h = width + left + right, height + top + bottom
    extra = ""
    if corners is not None:
        across, down = corners if isinstance(corners, tuple) else (corners, corners)
        extra = f' data-slice="{left + across:g} {top + down:g} {right + across:g} {bottom + down:g}"'
    if tile:
        extra += ' data-tile="1"'
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{w:g}" height="{h:g}" viewBox="{-left:g} {-top:g} {w:g} {h:g}"'
            f' data-outset="{left:g} {top:g} {right:g} {bottom:g}"{extra} data-density="{density:g}">{body}</svg>')


def box(x, y, w, h, r, paint):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" {paint}/>'


def line(x, y, w, h, r, width, paint):
    """A line just inside a box."""
    return box(x + width / 2, y + width / 2, w - width, h - width, r - width / 2, f'fill="none" stroke-width="{width}" {paint}')


def disc(x, y, r, paint):
    return f'<circle cx="{x:g}" cy="{y:g}" r="{r:g}" {paint}/>'


def use(name, x, y, size):
    """A thing of the kit by its centre; icons are ivory."""
    return f'<use href="#{name}" x="{x - size / 2:g}" y="{y - size / 2:g}" width="{size:g}" height="{size:g}" color="#FBF1DC"/>'


def shaded(level, body):
    return f'<g filter="url(#shadow-{level})">{body}</g>'


# Leather, wood, vellum

def leather(w, h, r, corners):
    body = shaded(2, box(0, 0, w, h, r, 'fill="#0F2421"')) + box(0, 0, w, h, r, 'fill="url(#leather)" filter="url(#hide)"')
    return picture(w, h, body + line(0, 0, w, h, r, 3, 'stroke="url(#brass)"'), room(RAISED), corners)


def stitching(h, r, corners):
    """A seam 11 inside the edge, one stitch of 16 in the middle of each side."""
    w = 2 * corners[0] + 16
    turn = r - 11
    length = w / 2 - r + h / 2 - r + pi / 2 * turn
    unit = length / round(length / 16) / 16
    seam = f'<path d="M11 {h / 2:g}V{r}A{turn} {turn} 0 0 1 {r} 11H{w / 2:g}"/>'
    half = f'{seam}<g transform="matrix(-1 0 0 1 {w} 0)">{seam}</g>'
    thread = (f'fill="none" stroke="#C9B27A" stroke-width="2" stroke-linecap="round" opacity=".38"'
              f' stroke-dasharray="{9 * unit:.2f} {7 * unit:.2f}" stroke-dashoffset="{4.5 * unit:.2f}"')
    return picture(w, h, f'<g {thread}>{half}<g transform="matrix(1 0 0 -1 0 {h})">{half}</g></g>', 0, corners, tile=True)


def popup():
    w, h = 480, 400
    x, y = 1012, 388  # where the grain is fine
    sides = f'M{x} {y + 40}h24v{h - 80}h-24ZM{x + w} {y + 40}h-24v{h - 80}h24Z'
    wood = box(x, y, w, h, 40, 'fill="#87562F" filter="url(#wood-h)"') + f'<path d="{sides}" fill="#80502C" filter="url(#wood-v)"/>'
    return picture(w, h, shaded(3, box(0, 0, w, h, 40, 'fill="#3B2114"')) + f'<g transform="translate({-x} {-y})">{wood}</g>'
                   + box(2, 2, w - 4, h - 4, 38, 'fill="none" stroke="#F3C592" stroke-opacity=".6" stroke-width="3"')
                   + box(18, 18, w - 36, h - 36, 25, 'fill="url(#brass)"') + box(22, 22, w - 44, h - 44, 21, 'fill="#B08A55"')
                   + box(25, 26, w - 48, h - 49, 19, 'fill="url(#vellum)"'), room(LIFTED), 96)


def ribbon():
    """The widget is the band; the tails lie in the outset."""
    w, h = 240, 108
    tails = f'M44 26H-62L-30 78L-62 132H44ZM{w - 44} 26H{w + 62}L{w + 30} 78L{w + 62} 132H{w - 44}Z'
    away = f'M-62 26H0V132H-62L-30 78ZM{w + 62} 26H{w}V132H{w + 62}L{w + 30} 78Z'
    return picture(w, h, shaded(1, f'<path d="{tails}" fill="url(#silk)"/>') + f'<path d="{away}" fill="#2A0818" opacity=".28"/>'
                   + f'<path d="M0 {h}H44V132ZM{w} {h}H{w - 44}V132Z" fill="#2F0C1D"/>' + shaded(2, box(0, 0, w, h, 5, 'fill="url(#silk)"'))
                   + f'<path d="M2 2H{w - 2}" stroke="#E7A3BF" stroke-opacity=".6" stroke-width="2"/>'
                   + f'<path d="M0 11H{w}M0 {h - 11}H{w}" stroke="#EBC37A" stroke-width="2.5" stroke-opacity=".85"/>', [70, 12, 76, 40], (80, 50))


def card(lit):
    """A board card of walnut; the place shows through its window of 390 x 270 at 20 20."""
    w, h = 430, 690
    window = "M36 20H394A16 16 0 0 1 410 36V274A16 16 0 0 1 394 290H36A16 16 0 0 1 20 274V36A16 16 0 0 1 36 20Z"
    glow = box(-14, -14, w + 28, h + 28, 46, 'fill="#FFB54A" opacity=".75" filter="url(#soft-14)"') if lit else ""
    edge = line(-.5, -.5, w + 1, h + 1, 32.5, 5, 'stroke="#FFD27B"') if lit else line(0, 0, w, h, 32, 4, 'stroke="url(#brass)"')
    return picture(w, h, f'''<clipPath id="wood"><path clip-rule="evenodd" d="M-100 -100H600V900H-100Z{window}"/></clipPath>
<linearGradient id="down" x2="0" y2="1"><stop stop-color="#0B0503" stop-opacity=".6"/><stop offset="1" stop-color="#0B0503" stop-opacity="0"/></linearGradient>
<linearGradient id="across"><stop stop-color="#0B0503" stop-opacity=".5"/><stop offset="1" stop-color="#0B0503" stop-opacity="0"/></linearGradient>
<g clip-path="url(#wood)">{glow}{shaded(3, box(0, 0, w, h, 32, 'fill="#3B2114"'))}{box(0, 0, w, h, 32, 'fill="url(#walnut)" filter="url(#wood-v)"')}</g>{edge}
<clipPath id="window"><path d="{window}"/></clipPath><g clip-path="url(#window)"><rect x="20" y="20" width="390" height="26" fill="url(#down)"/><rect x="20" y="20" width="20" height="270" fill="url(#across)"/></g>
<path d="{window}" fill="none" stroke="url(#brass)" stroke-width="2.5"/>''', [max(sides) for sides in zip(room(LIFTED), [50] * 4)])


# Things to press

def key(kind, state):
    """A key of enamel with a lip of 8; pressed, it sinks by 6."""
    w, h, r, lip = 200, 96, 30, 8
    if state == "disabled":
        return button(w, h, box(0, 0, w, h, r, 'fill="#12211F" fill-opacity=".78"') + line(0, 0, w, h, r, 2, 'stroke="#8B8064" stroke-opacity=".5"'))
    face, under, edge = KEYS[kind]
    down = 6 if state == "pressed" else 0
    high = h - down - 2 if down else h - lip
    body = shaded(1 if down else 2, box(0, down, w, h - down, r, f'fill="{under}"')) + box(0, down, w, high, r, f'fill="url(#{face})"')
    if kind == "primary" and not down:
        body = box(-4, -2, w + 8, h + 8, r + 6, f'fill="#FFB348" opacity="{.75 if state == "hover" else .5}" filter="url(#soft-14)"') + body
    if MOODS[state]:
        body += box(0, down, w, high, r, MOODS[state])
    body += box(1.5, down + 1.5, w - 3, high - 3, r - 1.5, f'fill="none" stroke="{edge}" stroke-opacity=".85" stroke-width="2.5"')
    if not down:
        body += box(8, 6, w - 16, high * .4, r - 8, 'fill="url(#gloss)" opacity=".5"')
    return button(w, h, body)


def quiet(light, state):
    fill, edge = ("#fff", "#7A4D1C") if light else ("#0C1F1C", "url(#brass)")
    strength = {"rest": .4, "hover": .62, "pressed": .85, "disabled": .14}[state]
    paint = f'fill="{fill}" fill-opacity="{strength}" stroke="{edge}" stroke-width="3" stroke-opacity="{.35 if state == "disabled" else 1}"'
    return button(200, 96, box(1.5, 1.5, 197, 93, 30, paint))


def button(w, h, body):
    """All buttons have the same room, enough for the glow of the primary one."""
    return picture(w, h, body, 44, (46, 40))


def tool(state):
    """A disc of leather in a brass ring."""
    if state == "disabled":
        return picture(96, 96, disc(48, 48, 48, 'fill="#12211F" fill-opacity=".78"') + disc(48, 48, 46.5, 'fill="none" stroke="#8B8064" stroke-opacity=".5" stroke-width="3"'), room(RAISED))
    return round_key(96, "#0F2421", disc(48, 48, 43, 'fill="#0E2320"') + disc(48, 49, 41, 'fill="url(#leather)"'), 41, state)


def close(state):
    return round_key(88, "#4A120C", disc(44, 44, 39, 'fill="#4A120C"') + disc(44, 43, 37.5, 'fill="url(#garnet)"') + use("i-close", 44, 44, 49), 37.5, state)


def round_key(d, under, face, inner, state):
    c = d / 2
    mood = disc(c, c, inner, MOODS[state]) if MOODS[state] else ""
    return picture(d, d, shaded(1 if state == "pressed" else 2, disc(c, c, c, f'fill="{under}"')) + disc(c, c, c, 'fill="url(#brass)"') + face + mood, room(RAISED))


def add(state):
    """The green disc beside the coins."""
    y = 33 if state == "pressed" else 31
    mood = disc(32, y, 31, MOODS[state]) if MOODS[state] else ""
    return picture(64, 64, shaded(1, disc(32, 33, 31, 'fill="#123A32"')) + disc(32, y, 31, 'fill="url(#pine)"') + mood
                   + disc(32, y, 29.5, 'fill="none" stroke="#8FCBB8" stroke-width="2.5"') + use("i-plus", 32, y, 38), room(RESTING))


# Controls

def toggle(on):
    mark = use("i-check", 32, 30, 34) if on else disc(80, 30, 9, 'fill="none" stroke="#F7EBD0" stroke-width="5"')
    return picture(112, 60, box(0, 0, 112, 60, 30, f'fill="{"url(#pine)" if on else "#7D6B55"}" stroke="#3B2A1A" stroke-opacity=".6" stroke-width="2"')
                   + '<path d="M3 22A27 27 0 0 1 30 3H82A27 27 0 0 1 109 22Q108 19 98 19H14Q4 19 3 22Z" fill="#000" opacity=".2"/>' + mark, 2)


def knob():
    return picture(60, 60, use("piece-shadow", 30, 30, 72) + use("checker-ivory", 30, 30, 60), [4, 4, 10, 12], density=2)


def groove(light):
    fill, edge = ("#B99B69", "#8A6636") if light else ("#0A1B18", "#C9A35C")
    return picture(72, 32, box(0, 0, 72, 32, 16, f'fill="{fill}" stroke="{edge}" stroke-opacity=".7" stroke-width="2"'), 2, 16)


def rod(colour):
    return picture(72, 26, box(0, 0, 72, 26, 13, f'fill="url(#{colour})"') + box(6, 2, 60, 9, 4, 'fill="#fff" opacity=".4"'), 0, 13)


def field(focus):
    ring = box(-4, -4, 208, 96, 26, 'fill="none" stroke="#D9821C" stroke-width="5"') if focus else ""
    return picture(200, 88, ring + box(0, 0, 200, 88, 22, 'fill="#FFFBF0" stroke="#8A6636" stroke-width="2.5"')
                   + '<path d="M20 4H180" stroke="#8A6636" stroke-opacity=".35" stroke-width="4" stroke-linecap="round"/>', 8, 32)


def tab_key():
    return picture(160, 72, shaded(1, box(0, 0, 160, 72, 21, 'fill="url(#pine)"')) + box(1.5, 1.5, 157, 69, 19.5, 'fill="none" stroke="#8FCBB8" stroke-width="2"'), room(RESTING), 28)


def badge():
    return picture(56, 40, shaded(1, box(0, 0, 56, 40, 20, 'fill="url(#garnet)" stroke="#FBF1DC" stroke-width="3"')), [8, 6, 14, 16], 20)


def tooltip():
    return picture(96, 64, shaded(2, box(0, 0, 96, 64, 16, 'fill="url(#vellum)" stroke="#8A6636" stroke-width="2"')), room(RAISED), 30)


def tooltip_tail():
    """Hangs below the slip, whose lowest 2 it covers."""
    return picture(32, 18, shaded(1, '<path d="M1 2L16 17L31 2Z" fill="#EEDDB8"/>') + '<path d="M-1 -1H33V1H32L16 17L0 1H-1Z" fill="#EEDDB8"/>'
                   '<path d="M0 1L16 17L32 1" fill="none" stroke="#8A6636" stroke-width="2"/>', [2, 2, 10, 14])


# Players

def avatar(d):
    """Laid over a round portrait 14 smaller than itself."""
    r = d / 2
    hole = f'M{r} 7A{r - 7} {r - 7} 0 1 0 {r + .01} 7Z'
    ring = shaded(1, disc(r, r, r, 'fill="url(#brass)"')) + disc(r, r, r - 4, 'fill="#2A170D"')
    return picture(d, d, f'<clipPath id="ring"><path clip-rule="evenodd" d="M-50 -50H{d + 50}V{d + 50}H-50Z{hole}"/></clipPath>'
                   f'<g clip-path="url(#ring)">{ring}</g>'
                   + disc(r, r, r - 8, 'fill="none" stroke="#1B0D07" stroke-opacity=".4" stroke-width="4"'), room(RESTING))


def turn_ring(lit):
    """Round an avatar of 132, which is its rectangle too. The game fills it clockwise from the top."""
    ring = 'fill="none" stroke='
    body = (disc(66, 66, 79, f'{ring}"#FFB348" stroke-width="16" opacity=".6" filter="url(#soft-6)"') + disc(66, 66, 79, f'{ring}"#FFC45C" stroke-width="9"')
            if lit else disc(66, 66, 79, f'{ring}"#0A1B18" stroke-opacity=".75" stroke-width="13"'))
    return picture(132, 132, body, 38)


def turn_end():
    """Rounds off an end of the turn ring: laid over it at the top."""
    return picture(9, 9, disc(4.5, 4.5, 4.5, 'fill="#FFC45C"'), density=2)


def level_badge():
    return picture(50, 50, shaded(1, disc(25, 25, 25, 'fill="url(#brass)"')) + disc(25, 25, 21, 'fill="#5C3275"'), room(RESTING), density=2)


def score_pip(won):
    body = disc(10, 10, 8.5, 'fill="#0A1B18" stroke="#C9A35C" stroke-width="2"')
    return picture(20, 20, body + (use("brass-pip", 10, 10, 19) if won else ""), density=2)


def focus(colour, round_too):
    """Five wide, just outside the widget."""
    if round_too:
        return picture(96, 96, disc(48, 48, 52, f'fill="none" stroke="{colour}" stroke-width="5"'), 8)
    return picture(96, 96, box(-4, -4, 104, 104, 34, f'fill="none" stroke="{colour}" stroke-width="5"'), 8, 40)


def pictures():
    frames = {
        "panel": leather(400, 280, 28, 48),
        "panel-stitching": stitching(112, 28, (48, 48)),
        "plate": leather(320, 96, 48, (60, 48)),
        "plate-stitching": stitching(96, 48, (56, 48)),
        "toast": leather(320, 88, 28, (48, 44)),
        "popup": popup(),
        "ribbon": ribbon(),
        "card": card(False),
        "card-lit": card(True),
        "pill": picture(160, 78, box(1.25, 1.25, 157.5, 75.5, 37.75, 'fill="#0F2421" fill-opacity=".85" stroke="url(#brass)" stroke-width="2.5"'), 0, 39),
        "pill-locked": picture(160, 78, box(1.25, 1.25, 157.5, 75.5, 37.75, 'fill="#12100F" fill-opacity=".72" stroke="#B9AE93" stroke-opacity=".6" stroke-width="2.5"'), 0, 39),
        "pill-plain": picture(96, 46, box(0, 0, 96, 46, 23, 'fill="#0A1B18" fill-opacity=".6"'), 0, 23),
        "inset-light": picture(160, 120, box(1, 1, 158, 118, 28, 'fill="#DDBF88" fill-opacity=".42" stroke="#A8814A" stroke-opacity=".55" stroke-width="2"'), 0, 32),
        "toggle-on": toggle(True),
        "toggle-off": toggle(False),
        "knob": knob(),
        "slider-groove": picture(64, 16, box(0, 0, 64, 16, 8, 'fill="#B99B69" stroke="#7A5A30" stroke-width="2"'), 2, 8),
        "slider-fill": picture(64, 12, box(0, 0, 64, 12, 6, 'fill="url(#pine)"'), 0, 6),
        "progress-groove-dark": groove(False),
        "progress-groove-light": groove(True),
        "tabs": picture(200, 84, box(0, 0, 200, 84, 26, 'fill="#C9A66C" fill-opacity=".45" stroke="#8A6636" stroke-opacity=".6" stroke-width="2"'), 2, 32),
        "tab-key": tab_key(),
        "field": field(False),
        "field-focus": field(True),
        "badge": badge(),
        "tooltip": tooltip(),
        "tooltip-tail": tooltip_tail(),
        "hairline-dark": picture(16, 2, '<path d="M0 1H16" stroke="#C9A35C" stroke-opacity=".4" stroke-width="2"/>'),
        "hairline-light": picture(16, 2, '<path d="M0 1H16" stroke="#A8814A" stroke-opacity=".45" stroke-width="2"/>'),
        "turn-ring": turn_ring(True),
        "turn-ring-track": turn_ring(False),
        "turn-ring-end": turn_end(),
        "level-badge": level_badge(),
        "score-pip": score_pip(False),
        "score-pip-won": score_pip(True),
        "dim": picture(8, 8, '<path d="M0 0H8V8H0Z" fill="#160B14" opacity=".54"/>'),
        "glow": picture(256, 256, '<circle cx="128" cy="128" r="128" fill="url(#glow)"/>', density=1),
    }
    for state in STATES:
        frames |= {f"button-{kind}-{state}": key(kind, state) for kind in KEYS}
        frames[f"button-quiet-dark-{state}"] = quiet(False, state)
        frames[f"button-quiet-light-{state}"] = quiet(True, state)
        frames[f"tool-{state}"] = tool(state)
        if state != "disabled":
            frames[f"close-{state}"] = close(state)
            frames[f"add-{state}"] = add(state)
    frames |= {f"progress-{colour}": rod(colour) for colour in ("heather", "amber", "pine")}
    frames |= {f"avatar-{size}": avatar(size) for size in (84, 108, 132)}
    for ground, colour in (("dark", "#FFD27B"), ("light", "#D9821C")):
        frames[f"focus-{ground}"] = focus(colour, False)
        frames[f"focus-round-{ground}"] = focus(colour, True)
    return frames
