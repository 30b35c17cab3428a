"""The strong-room: closed, and with its door open on nothing, few coins, many, and as many as it holds."""

from coins import heap
from drawing import around, picture, use

SIZE, HOLE = 330, 96

FILLS = {  # Rows of coins as the heap takes them.
    "empty": (),
    "few": ((46, 54, 66, 4), (62, 68, 76, 5), (50, 82, 86, 4)),
    "many": ((50, 10, 30, 4), (72, 24, 42, 6), (84, 40, 56, 7), (78, 58, 68, 6), (66, 74, 80, 5), (44, 88, 90, 3)),
    "full": ((40, -70, -56, 3), (66, -52, -34, 5), (82, -34, -16, 6), (88, -14, 2, 7), (90, 6, 18, 7), (86, 26, 38, 7), (80, 46, 56, 6), (68, 66, 74, 6), (48, 84, 88, 4)),
}


def wall():
    """A block of walnut in a leather cover, held by brass corners."""
    corner = '<path d="M-136 -92V-122A14 14 0 0 1 -122 -136H-92L-104 -112A10 10 0 0 0 -112 -104Z" fill="#3F240C" stroke="#3F240C" stroke-width="3"/><path d="M-136 -92V-122A14 14 0 0 1 -122 -136H-92L-104 -112A10 10 0 0 0 -112 -104Z" fill="url(#brass)"/><circle cx="-119" cy="-119" r="4.5" fill="#6B4318"/>'
    corners = "".join(f'<g transform="scale({x} {y})">{corner}</g>' for x in (1, -1) for y in (1, -1))
    return ('<rect x="-136" y="-132" width="282" height="280" rx="26" fill="#080302" opacity=".6" filter="url(#soft-6)"/>'
            '<rect x="-140" y="-140" width="280" height="280" rx="22" fill="#1E0F07"/><rect x="-138" y="-138" width="276" height="276" rx="20" fill="#7A4C2D" filter="url(#wood-h)"/>'
            '<rect x="-138" y="-138" width="276" height="276" rx="20" fill="url(#walnut)" opacity=".45"/><path d="M-137 130V-118A19 19 0 0 1 -118 -137H130" fill="none" stroke="#D9A273" stroke-width="2.5"/>'
            f'{corners}<circle r="{HOLE + 20}" fill="#2B1608"/><circle r="{HOLE + 17}" fill="url(#brass)"/>'
            + around(12, f'<circle cy="{-HOLE - 9}" r="3.6" fill="#6B4318"/>', 15) + f'<circle r="{HOLE + 2}" fill="#3F240C"/>')


def inside(rows):
    return (f'<clipPath id="hole"><circle r="{HOLE}"/></clipPath><g clip-path="url(#hole)"><circle r="{HOLE}" fill="#1A0E09"/>'
            '<path d="M-100 52C-60 40 60 40 100 52V100H-100Z" fill="#3B2316"/>'
            f'{heap(rows, 52)}<circle cx="7" cy="10" r="{HOLE + 8}" fill="none" stroke="#080302" stroke-width="26" opacity=".55" filter="url(#soft-6)" transform="translate(-2 -2)"/></g>')


def open_door():
    """Seen almost from its edge, hinged on the left."""
    return ('<path d="M-112 -84C-150 -92 -158 -60 -158 0S-150 92 -112 84" fill="#1E0F07"/><path d="M-113 -81C-147 -88 -155 -58 -155 0S-147 88 -113 81C-126 60 -130 30 -130 0S-126 -60 -113 -81Z" fill="url(#brass)"/>'
            '<path d="M-113 -81C-126 -60 -130 -30 -130 0S-126 60 -113 81C-108 60 -106 30 -106 0S-108 -60 -113 -81Z" fill="url(#leather)" stroke="#0A1B18" stroke-width="2"/>'
            '<rect x="-114" y="-50" width="16" height="22" rx="4" fill="url(#brass)" stroke="#3F240C" stroke-width="2"/><rect x="-114" y="28" width="16" height="22" rx="4" fill="url(#brass)" stroke="#3F240C" stroke-width="2"/>')


def closed_door():
    spoke = '<path d="M0 0V-58" stroke="#3F240C" stroke-width="15" stroke-linecap="round"/><path d="M0 0V-58" stroke="#DDAE58" stroke-width="10" stroke-linecap="round"/><circle cy="-60" r="10" fill="#3F240C"/><circle cy="-60" r="8" fill="#F0CD83"/>'
    return (f'<circle r="{HOLE}" fill="#0A1B18"/><circle r="{HOLE - 2}" fill="url(#leather)"/><circle r="{HOLE - 12}" fill="none" stroke="#A9D0C0" stroke-opacity=".45" stroke-width="2.5" stroke-dasharray="9 7"/>'
            f'<g transform="translate(6 10)" opacity=".5" filter="url(#soft-2)">{around(6, "<path d=%sM0 0V-62%s stroke=%s#080302%s stroke-width=%s16%s/>".replace("%s", chr(34)), 30)}</g>'
            f'{around(6, spoke, 30)}<circle r="33" fill="#3F240C"/>{use("coin", 0, 0, 62)}'
            '<rect x="-122" y="-50" width="20" height="24" rx="5" fill="url(#brass)" stroke="#3F240C" stroke-width="2"/><rect x="-122" y="26" width="20" height="24" rx="5" fill="url(#brass)" stroke="#3F240C" stroke-width="2"/>')


def pictures():
    made = {name: picture(SIZE, SIZE, wall() + inside(rows) + open_door(), density=1.5) for name, rows in FILLS.items()}
    made["closed"] = picture(SIZE, SIZE, wall() + closed_door(), density=1.5)
    return made
