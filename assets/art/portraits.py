"""Folk of the vale, one a player: busts from the front, shown inside the round avatar frame.

Drawn from -100 to 100. A shape is given once, for the left, and mirrored; its colour runs over the
whole face from the light at the top left, so the mirrored half still lies in the shade.
"""

import re
from math import cos, pi, sin

NIGHT = "#2B140E"
GROUNDS = {  # behind the head: top left, middle, bottom right
    "dusk": ("#F2B56B", "#B9655A", "#5B3A5E"),
    "mint": ("#BFD6A8", "#5F9484", "#2B4F5B"),
    "river": ("#C6DCD6", "#6E9DB0", "#2E4A6B"),
    "heath": ("#E9C3C8", "#A477A8", "#4E3768"),
    "field": ("#FBE3A0", "#D9A34E", "#8C5530"),
}


def mirrored(path):
    """The path seen in a mirror; it may use M, L, C, Q and Z."""
    return re.sub(r"(-?[\d.]+) (-?[\d.]+)", lambda point: f"{-float(point[1]):g} {point[2]}", path)


def one(path, fill, extra=""):
    return f'<path d="{path}" fill="{fill}" {extra}/>'


def two(path, fill, extra=""):
    return one(path + mirrored(path), fill, extra)


def lines(path, colour, width, extra=""):
    return f'<path d="{path}{mirrored(path)}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" {extra}/>'


def oval(x, y, rx, ry, fill, extra=""):
    return f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}" fill="{fill}" {extra}/>'


def eyes(x, y, size=9, iris=None):
    """Both catch the light at the top left."""
    drawing = ""
    for centre in (-x, x):
        if iris:
            drawing += oval(centre, y, size * 1.45, size * 1.45, iris)
        drawing += oval(centre, y, size * .9, size * 1.1, NIGHT) + oval(centre - size * .35, y - size * .45, size * .36, size * .36, "#fff")
    return drawing


def nose(y, size=12, fill=NIGHT):
    return (one(f"M{-size} {y}C{-size * .7:g} {y - size * .55:g} {size * .7:g} {y - size * .55:g} {size} {y}C{size * .8:g} {y + size * .8:g} {size * .3:g} {y + size * 1.1:g} 0 {y + size * 1.1:g}"
                f"C{-size * .3:g} {y + size * 1.1:g} {-size * .8:g} {y + size * .8:g} {-size} {y}Z", fill) + oval(-size * .35, y, size * .32, size * .16, "#fff", 'opacity=".6"'))


def smaller(scale, body):
    """For heads with something high on them."""
    return f'<g transform="translate(0 {70 * (1 - scale):g}) scale({scale})">{body}</g>'


def coat(fill, collar=None):
    """Shoulders, with a collar or scarf if it has a colour."""
    body = one("M-80 110C-72 62 -36 46 0 46C36 46 72 62 80 110Z", fill)
    return body + (one("M-48 56C-26 84 26 84 48 56L56 73C28 104 -28 104 -56 73Z", collar) if collar else "")


def badger():
    return "field", {"grey": ("#8F8A86", "#5E5A5B", "#35333A"), "face": ("#FFFDF4", "#F3E9D8", "#BFAE9C")}, (
        coat("#702E4A", "#E9C377")
        + two("M-44 -50C-58 -76 -80 -66 -74 -42C-71 -28 -60 -24 -50 -30Z", "#3A3438") + two("M-55 -58C-66 -68 -76 -58 -72 -42C-68 -50 -62 -54 -55 -58Z", "#F3E9D8")
        + one("M0 -72C42 -72 72 -44 72 -6C72 30 36 66 0 72C-36 66 -72 30 -72 -6C-72 -44 -42 -72 0 -72Z", "url(#face)")
        + two("M-18 -70C-44 -66 -58 -44 -58 -14C-57 14 -40 36 -19 50C-13 34 -14 12 -15 -10C-16 -32 -12 -54 -18 -70Z", "#2F2A30")
        + eyes(33, -2, 9, "#6B5A52") + nose(42, 15) + lines("M0 58Q-8 64 -16 60", "#5E4A44", 3.5))


def bear():
    return "mint", {"fur": ("#B57B4B", "#85522F", "#4B2A1B"), "muzzle": ("#F0D2A4", "#D9AE7A", "#A97B50")}, (
        coat("url(#fur)", "#AF3B2D")
        + two("M-34 -52C-40 -86 -84 -80 -76 -40C-73 -26 -62 -20 -52 -22Z", "url(#fur)") + two("M-44 -50C-50 -70 -74 -66 -68 -42C-66 -34 -60 -32 -54 -34Z", "#4B2A1B", 'opacity=".7"')
        + one("M0 -66C44 -66 72 -38 72 0C72 42 40 70 0 70C-40 70 -72 42 -72 0C-72 -38 -44 -66 0 -66Z", "url(#fur)")
        + oval(0, 32, 36, 30, "url(#muzzle)") + eyes(30, -6, 8.5) + nose(16, 16) + lines("M0 34L0 44Q-9 52 -18 46", "#5A3420", 4))


def beaver():
    return "river", {"fur": ("#C08A56", "#8E5A34", "#54301E"), "cheek": ("#E6BE8C", "#C8935F", "#8E5F3C")}, (
        coat("#2C6B5F", "#FFE0A0")
        + two("M-40 -50C-50 -74 -78 -62 -70 -38C-66 -28 -58 -26 -50 -30Z", "url(#fur)") + two("M-50 -48C-56 -58 -68 -54 -65 -42C-62 -36 -58 -36 -54 -38Z", "#54301E")
        + one("M0 -70C40 -70 62 -46 64 -14C78 0 78 36 52 50C34 62 14 64 0 64C-14 64 -34 62 -52 50C-78 36 -78 0 -64 -14C-62 -46 -40 -70 0 -70Z", "url(#fur)")
        + '<rect x="-15" y="44" width="30" height="30" rx="5" fill="#FFF6E0"/><path d="M0 46V74" stroke="#C9A878" stroke-width="3"/>'
        + two("M0 18C-14 8 -46 8 -50 30C-50 48 -20 54 0 48Z", "url(#cheek)") + eyes(28, -12, 8.5) + nose(8, 17) + lines("M-58 26L-38 28M-56 38L-38 36", "#6B4127", 2.5, 'opacity=".7"'))


def boar():
    return "heath", {"hide": ("#8C6A58", "#5C4138", "#2F2020"), "snout": ("#E9B7A0", "#C48774", "#8A564E")}, (
        one("M-22 -62L-34 -92L-14 -78L-8 -100L4 -80L16 -98L20 -76L38 -88L26 -58Z", "#3A2622") + coat("url(#hide)", "#CF9C45")
        + two("M-30 -54C-50 -84 -78 -84 -82 -80C-82 -54 -70 -34 -54 -26Z", "url(#hide)") + two("M-44 -52C-56 -68 -70 -72 -74 -71C-72 -56 -64 -44 -54 -38Z", "#C48774", 'opacity=".75"')
        + one("M0 -66C36 -66 60 -42 62 -12C66 14 50 40 40 54C28 70 12 72 0 72C-12 72 -28 70 -40 54C-50 40 -66 14 -62 -12C-60 -42 -36 -66 0 -66Z", "url(#hide)")
        + two("M-26 56C-44 60 -54 46 -52 24C-46 32 -40 36 -28 38Z", "#FFF3DC") + oval(0, 40, 33, 26, "#6F423C") + oval(0, 37, 31, 24, "url(#snout)")
        + oval(-12, 37, 6, 9, "#5A2E2C") + oval(12, 37, 6, 9, "#5A2E2C") + eyes(30, -10, 7.5) + lines("M-44 -24L-22 -20", "#2F2020", 6))


def cat():
    return "dusk", {"fur": ("#B9B4AE", "#86828A", "#4A4858"), "face": ("#FFFBF0", "#EFE5D6", "#B5A79C")}, (
        coat("url(#fur)") + one("M-50 54C-28 80 28 80 50 54L55 66C28 94 -28 94 -55 66Z", "#AF3B2D") + oval(0, 84, 11, 11, "#94632A") + oval(-1, 83, 9.5, 9.5, "#F0C25E") + '<path d="M-5 86H5" stroke="#6B4318" stroke-width="3"/>'
        + two("M-70 -4C-78 -40 -76 -76 -68 -88C-50 -80 -30 -62 -18 -46Z", "url(#fur)") + two("M-62 -34C-66 -54 -65 -68 -62 -74C-50 -68 -40 -58 -34 -48Z", "#D99A90")
        + one("M0 -56C44 -56 74 -32 74 6C74 42 40 64 0 64C-40 64 -74 42 -74 6C-74 -32 -44 -56 0 -56Z", "url(#fur)")
        + one("M0 -55L-7 -22L7 -22Z", "#4A4858") + two("M-16 -54L-24 -28L-11 -50ZM-74 6L-50 10L-73 16ZM-71 24L-48 22L-66 34Z", "#4A4858")
        + two("M0 18C-8 6 -40 14 -38 38C-36 56 -14 62 0 62Z", "url(#face)") + oval(-31, -2, 15, 14, "#B7CF6A") + oval(31, -2, 15, 14, "#B7CF6A")
        + oval(-31, -2, 5.5, 13, NIGHT) + oval(31, -2, 5.5, 13, NIGHT) + oval(-35, -7, 3.6, 3.6, "#fff") + oval(27, -7, 3.6, 3.6, "#fff")
        + nose(20, 9, "#B5605A") + lines("M0 30Q-2 42 -14 40", "#6A5A5A", 3.5) + lines("M-30 32L-66 28M-30 40L-64 46", "#fff", 2, 'opacity=".7"'))


def duck():
    return "field", {"head": ("#4FA07E", "#1F6B57", "#0E3440"), "bill": ("#FFD66B", "#F0A733", "#B5691C"), "down": ("#B98660", "#80503A", "#4A2A24")}, (
        one("M-84 110C-74 70 -40 58 0 58C40 58 74 70 84 110Z", "url(#down)")
        + one("M0 -80C40 -80 60 -52 58 -20C57 8 46 30 44 52C44 74 -44 74 -44 52C-46 30 -57 8 -58 -20C-60 -52 -40 -80 0 -80Z", "url(#head)")
        + one("M-45 50C-24 64 24 64 45 50L50 64C26 80 -26 80 -50 64Z", "#FFF8E8")
        + eyes(37, -24, 8.5) + one("M0 -24C14 -24 18 -8 24 6C34 16 44 22 42 34C38 48 16 50 0 50C-16 50 -38 48 -42 34C-44 22 -34 16 -24 6C-18 -8 -14 -24 0 -24Z", "#8F4E18")
        + one("M0 -26C14 -26 18 -10 24 3C34 13 44 18 42 29C38 42 16 44 0 44C-16 44 -38 42 -42 29C-44 18 -34 13 -24 3C-18 -10 -14 -26 0 -26Z", "url(#bill)")
        + two("M-7 -4C-10 -2 -12 4 -10 7C-7 6 -6 0 -7 -4Z", "#8F4E18"))


def frog():
    return "heath", {"skin": ("#B5D66B", "#6FA045", "#34603A"), "throat": ("#FBF3C4", "#E6DC9A", "#A9A766")}, (
        coat("url(#skin)", "#F7AE3F")
        + oval(-38, -40, 29, 29, "url(#skin)") + oval(38, -40, 29, 29, "url(#skin)")
        + one("M0 -46C50 -46 84 -22 84 14C84 46 46 64 0 64C-46 64 -84 46 -84 14C-84 -22 -50 -46 0 -46Z", "url(#skin)")
        + one("M-76 20C-40 40 40 40 76 20C72 48 40 63 0 63C-40 63 -72 48 -76 20Z", "url(#throat)")
        + '<path d="M-77 18C-40 40 40 40 77 18" fill="none" stroke="#2F4A2A" stroke-width="5" stroke-linecap="round"/>'
        + eyes(38, -42, 13, "#FFD668") + two("M-7 -4C-11 -4 -12 2 -9 4C-6 4 -5 -2 -7 -4Z", "#2F4A2A") + oval(-58, 4, 9, 6, "#D5E88E", 'opacity=".6"'))


def hare():
    return "mint", {"fur": ("#E2B583", "#B8834F", "#755033"), "face": ("#FFF9EC", "#F3E4CB", "#BFA283")}, (
        coat("#5C3275", "#E9C377") + smaller(.8,
            two("M-8 -36C-40 -66 -56 -112 -44 -138C-20 -134 2 -88 2 -36Z", "url(#fur)") + two("M-14 -48C-34 -74 -44 -108 -38 -124C-24 -116 -8 -80 -8 -48Z", "#D08D78")
            + one("M0 -50C38 -50 62 -26 62 8C62 46 34 70 0 70C-34 70 -62 46 -62 8C-62 -26 -38 -50 0 -50Z", "url(#fur)")
            + '<rect x="-10" y="46" width="20" height="20" rx="4" fill="#fff"/><path d="M0 48V66" stroke="#C9A878" stroke-width="2.5"/>'
            + two("M0 22C-8 10 -40 14 -38 38C-36 54 -12 56 0 48Z", "url(#face)") + eyes(36, -2, 12) + nose(18, 12, "#A5574E")
            + lines("M-32 34L-70 28M-32 41L-68 48", "#fff", 2.5, 'opacity=".75"')))


def spikes(count, outer, inner, turn):
    corners = [(inner, outer)[i % 2] for i in range(2 * count)]
    angles = [pi * (i + turn) / count for i in range(2 * count)]
    return "M" + "L".join(f"{reach * cos(angle):.0f} {reach * sin(angle) - 6:.0f}" for reach, angle in zip(corners, angles)) + "Z"


def hedgehog():
    return "dusk", {"spikes": ("#A27A58", "#6B4A38", "#33221F"), "face": ("#FBE3BB", "#E6BE8E", "#A97B55")}, (
        one("M-84 110C-80 60 -40 44 0 44C40 44 80 60 84 110Z", "url(#spikes)") + one(spikes(17, 90, 70, 0), "#3B2722") + one(spikes(15, 78, 58, .5), "url(#spikes)")
        + one("M-46 110C-44 70 -22 56 0 56C22 56 44 70 46 110Z", "#F3D9AE") + two("M-44 -30C-62 -40 -68 -18 -54 -8Z", "#C48E66")
        + one("M0 -24C12 -40 52 -36 54 0C56 34 26 60 0 66C-26 60 -56 34 -54 0C-52 -36 -12 -40 0 -24Z", "url(#face)")
        + eyes(25, 4, 9) + nose(38, 13) + lines("M0 54Q-8 58 -14 52", "#7A4E38", 3))


def mouse():
    return "field", {"fur": ("#CFC6C4", "#9A9098", "#5A5266"), "ear": ("#F6C9BD", "#DE9C94", "#A0646A")}, (
        coat("#2C6B5F", "#FBF1DC") + oval(-54, -46, 38, 38, "url(#fur)") + oval(54, -46, 38, 38, "url(#fur)") + oval(-54, -44, 26, 27, "url(#ear)") + oval(54, -44, 26, 27, "url(#ear)")
        + one("M0 -48C34 -48 54 -26 54 4C54 32 24 62 0 68C-24 62 -54 32 -54 4C-54 -26 -34 -48 0 -48Z", "url(#fur)")
        + one("M0 22C16 22 26 36 22 48C16 60 6 66 0 67C-6 66 -16 60 -22 48C-26 36 -16 22 0 22Z", "#EFE6E0") + eyes(25, 4, 9.5) + nose(44, 10, "#C4605F")
        + lines("M-18 46L-56 38M-18 52L-54 56", "#fff", 2, 'opacity=".8"'))


def ram():
    horn = "M-34 -44C-66 -72 -94 -40 -82 -8C-74 14 -48 14 -48 -6"
    return "river", {"wool": ("#FFFBEE", "#F0E2C8", "#B8A48C"), "face": ("#8F7263", "#5F463E", "#33242A"), "horn": ("#F2D49A", "#C79A5C", "#7A5230")}, (
        one("M-84 110C-80 62 -40 44 0 44C40 44 80 62 84 110Z", "url(#wool)") + lines("M-62 92Q-54 82 -46 92M-36 76Q-28 66 -20 76M-24 98Q-16 88 -8 98", "#B8A48C", 4)
        + one("M0 -44C28 -44 42 -26 40 0C40 30 26 70 0 72C-26 70 -40 30 -40 0C-42 -26 -28 -44 0 -44Z", "url(#face)")
        + two("M-38 -8C-52 -10 -62 0 -66 12C-54 18 -42 12 -36 4Z", "#5F463E")
        + "".join(oval(x, y, 19, 18, "url(#wool)") for x, y in ((-30, -46), (30, -46), (-12, -58), (12, -58), (0, -40)))
        + lines(horn, "#4F3320", 25) + lines(horn, "url(#horn)", 21)
        + lines("M-50 -68L-46 -48M-76 -60L-64 -46M-92 -36L-74 -32M-92 -6L-74 -12M-72 18L-70 0", "#8A6238", 3.5)
        + eyes(21, 2, 7.5, "#F0C25E") + nose(50, 10, "#1F1418"))


def raven():
    return "dusk", {"plume": ("#6E7C9C", "#343C58", "#14162A"), "beak": ("#A9A6A8", "#5F5E6A", "#26252F")}, (
        coat("url(#plume)", "#CB5A48") + one("M-34 -56L-30 -80L-12 -72L4 -88L10 -70L26 -60Z", "#4A5473")
        + one("M0 -74C44 -74 66 -44 66 -8C66 34 36 62 0 62C-36 62 -66 34 -66 -8C-66 -44 -44 -74 0 -74Z", "url(#plume)")
        + lines("M-58 16L-46 24M-52 32L-40 36M-40 46L-30 46", "#8793B5", 4, 'opacity=".5"') + oval(-31, -16, 15, 15, "#9FB0D6") + oval(31, -16, 15, 15, "#6F7FA8") + eyes(31, -16, 12)
        + one("M0 -28C20 -26 32 -4 27 14C21 42 9 66 0 82C-9 66 -21 42 -27 14C-32 -4 -20 -26 0 -28Z", "url(#beak)") + one("M0 -28C20 -26 32 -4 27 14C21 42 9 66 0 82Z", "#14141E", 'opacity=".45"')
        + two("M-8 2C-12 4 -13 10 -10 13Z", "#14141E"))


def squirrel():
    return "river", {"fur": ("#D9794A", "#A8482A", "#5F2218"), "tail": ("#F2A96E", "#C2643A", "#6F2A1C"), "face": ("#FFF6E4", "#F7E0BE", "#C79E78")}, (
        one("M20 104C44 70 40 30 34 -10C24 -64 56 -96 84 -72C108 -50 106 40 84 104Z", "url(#tail)")
        + one("M48 90C66 50 58 10 54 -20C50 -50 62 -66 76 -58C62 -40 74 0 76 30C78 60 72 84 66 96Z", "#F6C795", 'opacity=".5"')
        + '<g transform="translate(-13 15) scale(.9)">' + coat("url(#fur)") + one("M-34 110C-34 76 -20 60 0 60C20 60 34 76 34 110Z", "url(#face)")
        + two("M-50 -22C-60 -46 -58 -62 -56 -72L-64 -92L-50 -82L-46 -96L-40 -78C-28 -68 -20 -54 -16 -40Z", "url(#fur)") + two("M-46 -36C-50 -50 -49 -58 -47 -64C-38 -58 -32 -50 -28 -42Z", "#5F2218")
        + one("M0 -52C38 -52 56 -30 58 -6C72 10 66 44 44 54C30 62 14 64 0 64C-14 64 -30 62 -44 54C-66 44 -72 10 -58 -6C-56 -30 -38 -52 0 -52Z", "url(#fur)")
        + oval(-28, -4, 18, 19, "#F3C493", 'opacity=".8"') + oval(28, -4, 18, 19, "#D99A66", 'opacity=".8"') + eyes(27, -3, 12)
        + two("M0 22C-8 14 -32 16 -32 36C-30 50 -12 54 0 50Z", "url(#face)") + '<rect x="-8" y="44" width="16" height="15" rx="3" fill="#fff"/><path d="M0 46V59" stroke="#C9A878" stroke-width="2"/>'
        + nose(19, 10, "#3A1A14") + one("M-24 78C-24 66 24 66 24 78C22 80 -22 80 -24 78Z", "#6B4127") + one("M-21 80L21 80C20 98 8 106 0 108C-8 106 -20 98 -21 80Z", "#D9A050") + "</g>")


def stag():
    antlers = "M-16 -52C-26 -70 -48 -70 -56 -98M-33 -69C-34 -80 -30 -88 -26 -96M-48 -80C-58 -78 -68 -80 -78 -90"
    return "mint", {"coat": ("#D69A62", "#A3653A", "#5E3524"), "horn": ("#F6E0B4", "#CDA670", "#87603C"), "face": ("#FFF3DE", "#EBD0A8", "#B08A64")}, (
        coat("url(#coat)", "#FFF0D0") + smaller(.84,
            lines(antlers, "#6B4A2E", 12) + lines(antlers, "url(#horn)", 8.5)
            + two("M-34 -28C-54 -50 -80 -46 -90 -38C-84 -18 -60 -8 -38 -12Z", "url(#coat)") + two("M-44 -26C-56 -38 -70 -38 -80 -35C-72 -24 -58 -18 -44 -18Z", "#F0C6A4")
            + one("M0 -60C30 -60 48 -38 48 -10C46 14 34 30 30 48C26 66 14 74 0 74C-14 74 -26 66 -30 48C-34 30 -46 14 -48 -10C-48 -38 -30 -60 0 -60Z", "url(#coat)")
            + one("M0 24C18 24 28 38 27 52C24 66 12 73 0 73C-12 73 -24 66 -27 52C-28 38 -18 24 0 24Z", "url(#face)")
            + one("M0 -50L-9 -18L0 10L9 -18Z", "#7E4A2E", 'opacity=".55"') + eyes(31, -8, 9.5) + nose(40, 15)))


FOLK = badger, bear, beaver, boar, cat, duck, frog, hare, hedgehog, mouse, ram, raven, squirrel, stag


def shading(name, colours):
    stops = "".join(f'<stop offset="{at}" stop-color="{colour}"/>' for at, colour in zip((0, .55, 1), colours))
    return f'<linearGradient id="{name}" gradientUnits="userSpaceOnUse" x1="-75" y1="-75" x2="75" y2="70">{stops}</linearGradient>'


def portrait(animal):
    ground, tones, body = animal()
    shades = "".join(shading(name, colours) for name, colours in {"ground": GROUNDS[ground], **tones}.items())
    return frame(f'{shades}<clipPath id="frame"><circle r="100"/></clipPath><g clip-path="url(#frame)"><circle r="100" fill="url(#ground)"/>{body}</g>')


def frame(body):
    return f'<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160" viewBox="-100 -100 200 200" data-density="1.5">{body}</svg>'


def pictures():
    """The fox and the owl come from the kit, where others use them too."""
    kit = {name: frame(f'<use href="#face-{name}" x="-100" y="-100" width="200" height="200"/>') for name in ("fox", "owl")}
    return {animal.__name__: portrait(animal) for animal in FOLK} | kit
