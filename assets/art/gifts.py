"""Presents, from a parcel to a grand one: NAME is closed, NAME-open has its lid off and shines."""

from drawing import disc, gradient, line, mirrored, moved, picture, plate, shape, use

FLOOR = 58

# Wrapping from light to shade and its outline, ribbon, half the width and the height of the box.
GIFTS = {
    "parcel": (["#E9C796", "#C08E5A", "#865629", "#4A2B12"], "garnet", 42, 54),
    "present": (["#6DB3A3", "#2C6B5F", "#1A443B", "#0A211C"], "leaf-gold", 50, 62),
    "grand": (["#B4648A", "#702E4A", "#3F1526", "#22070F"], "leaf-gold", 58, 70),
}


def box(half, top, outline, ribbon):
    return (use("ground-shadow", 5, FLOOR - 1, half * 2.55, 38)
            + shape(f"M{-half} {top}H{half}L{half - 3} {FLOOR}H{3 - half}Z", "url(#paper)", outline)
            + shape(f"M-9 {top}H12V{FLOOR}H-9Z", outline, extra='opacity=".4"') + shape(f"M-9 {top}H9V{FLOOR - 1}H-9Z", f"url(#{ribbon})"))


def bow(outline, ribbon):
    """Tied, and closed with the seal of the vale."""
    cloth = f"url(#{ribbon})"
    return (mirrored(shape("M-2 0L-30 16L-18 18L-15 27L4 4Z", cloth, outline, 2))
            + mirrored(shape("M0 2C-8 -26 -44 -34 -44 -14C-44 4 -16 8 0 2Z", cloth, outline, 2)
                       + shape("M-6 -2C-14 -14 -30 -20 -34 -13C-34 -6 -18 -2 -6 -2Z", outline, extra='opacity=".4"'))
            + use("seal", 0, 0, 30))


def lid(half, light, outline, ribbon):
    return (plate(-half - 6, -10, 2 * half + 12, 21, 5, "url(#paper)", outline) + line(f"M{-half - 2} -7H{half + 1}", light, 3)
            + shape("M-9 -9H9V10H-9Z", f"url(#{ribbon})") + moved(bow(outline, ribbon), 0, -14))


def closed(colours, ribbon, half, height):
    top, outline = FLOOR - height, colours[3]
    under_lid = shape(f"M{4 - half} {top + 7}H{half - 4}V{top + 17}H{4 - half}Z", outline, extra='opacity=".45"')
    return gradient("paper", colours[:3]) + box(half, top, outline, ribbon) + under_lid + moved(lid(half, colours[0], outline, ribbon), 0, top)


def opened(colours, ribbon, half, height):
    top, outline = FLOOR - height + 16, colours[3]
    light = disc(64, "url(#glow)", 0, top - 8) + moved(f'<ellipse rx="{half}" ry="9" fill="{outline}"/><ellipse rx="{half - 3}" ry="6.5" fill="#FFF6D8"/>', 0, top)
    return (gradient("paper", colours[:3]) + light + box(half, top, outline, ribbon)
            + moved(lid(half, colours[0], outline, ribbon), half * .4, top - 32, 20, .78))


def pictures():
    return ({name: picture(160, 160, closed(*gift)) for name, gift in GIFTS.items()}
            | {f"{name}-open": picture(160, 160, opened(*gift)) for name, gift in GIFTS.items()})
