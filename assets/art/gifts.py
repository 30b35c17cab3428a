"""Presents, from a parcel to a grand one: NAME is closed, NAME-open has its lid off and shines."""

from drawing import gradient, picture, use

# Wrapping from light to shade and its outline, ribbon, half the width and the height of the box.
GIFTS = {
    "parcel": (["#E9C796", "#C08E5A", "#865629", "#4A2B12"], "garnet", 42, 54),
    "present": (["#6DB3A3", "#2C6B5F", "#1A443B", "#0A211C"], "leaf-gold", 50, 62),
    "grand": (["#B4648A", "#702E4A", "#3F1526", "#22070F"], "leaf-gold", 58, 70),
}


def box(half, top, colours, ribbon):
    return (f'<path d="M{-half} {top}H{half}L{half - 3} 58H{3 - half}Z" fill="url(#paper)" stroke="{colours[3]}" stroke-width="2.5" stroke-linejoin="round"/>'
            f'<path d="M-9 {top}H12V58H-9Z" fill="{colours[3]}" opacity=".4"/><path d="M-9 {top}H9V57H-9Z" fill="url(#{ribbon})"/>')


def lid(half, y, colours, ribbon):
    return (f'<rect x="{-half - 6}" y="{y - 10}" width="{2 * half + 12}" height="21" rx="5" fill="url(#paper)" stroke="{colours[3]}" stroke-width="2.5"/>'
            f'<path d="M{-half - 2} {y - 7}H{half + 1}" stroke="{colours[0]}" stroke-width="3" stroke-linecap="round"/>'
            f'<path d="M-9 {y - 9}H9V{y + 10}H-9Z" fill="url(#{ribbon})"/>{bow(y - 14, colours[3], ribbon)}')


def bow(y, outline, ribbon):
    """Tied, and closed with the seal of the vale."""
    loop = '<path d="M0 2C-8 -26 -44 -34 -44 -14C-44 4 -16 8 0 2Z"/><path d="M-6 -2C-14 -14 -30 -20 -34 -13C-34 -6 -18 -2 -6 -2Z" fill="#1E0F07" fill-opacity=".4" stroke="none"/>'
    return (f'<g transform="translate(0 {y})" stroke="{outline}" stroke-width="2" stroke-linejoin="round" fill="url(#{ribbon})">'
            f'<path d="M-2 0L-30 16L-18 18L-15 27L4 4ZM2 0L30 16L18 18L15 27L-4 4Z"/>{loop}<g transform="scale(-1 1)">{loop}</g></g>{use("seal", 0, y, 30)}')


def closed(colours, ribbon, half, height):
    top = 58 - height
    under_lid = f'<path d="M{4 - half} {top + 12}H{half - 4}" stroke="{colours[3]}" stroke-opacity=".45" stroke-width="9"/>'
    return use("ground-shadow", 5, 57, half * 2.55, 38) + box(half, top, colours, ribbon) + under_lid + lid(half, top, colours, ribbon)


def opened(colours, ribbon, half, height):
    top = 58 - height + 16
    return (use("ground-shadow", 5, 57, half * 2.55, 38) + f'<circle cy="{top - 8}" r="64" fill="url(#glow)"/>'
            f'<ellipse cy="{top}" rx="{half}" ry="9" fill="{colours[3]}"/><ellipse cy="{top}" rx="{half - 3}" ry="6.5" fill="#FFF6D8"/>'
            + box(half, top, colours, ribbon) + f'<g transform="translate({half * .4:g} {top - 32}) rotate(20) scale(.78)">{lid(half, 0, colours, ribbon)}</g>')


def pictures():
    made = {}
    for name, gift in GIFTS.items():
        paper = gradient("paper", gift[0][:3])
        made[name], made[f"{name}-open"] = picture(160, 160, paper + closed(*gift)), picture(160, 160, paper + opened(*gift))
    return made
