"""The spin wheel, from the back to the front: rim, 8 or 16 slices that turn about their points, light, hub, pointer.

The prizes stand on the slices; slice-COUNT-gold is for the greatest. small is the whole wheel for a button.
"""

from drawing import BRONZE, SHADE, disc, hoop, line, moved, picture, polar, shadow, shape, use

RADIUS, RIM = 300, 340
COLOURS = {"vellum": ("#F8EACB", "#DDC391"), "pine": ("#37796B", "#1F5146"), "garnet": ("#BE4A39", "#86261B"),
           "amber": ("#F8B54C", "#D98420"), "gold": ("#FFE28C", "#F0A92E")}


def sector(degrees):
    x, y = polar(RADIUS, degrees / 2)
    return f"M0 0L{-x:.2f} {y:.2f}A{RADIUS} {RADIUS} 0 0 1 {x:.2f} {y:.2f}Z"


def slice_of(count, colour):
    """Lit evenly, since it turns: what light the wheel has lies over it."""
    angle = 360 / count
    outer, inner = COLOURS[colour]
    cloth = (f'<radialGradient id="cloth" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="{RADIUS}"><stop offset=".2" stop-color="{inner}"/>'
             f'<stop offset="1" stop-color="{outer}"/></radialGradient>')
    rays = "".join(moved(shape(sector(angle / 9), "#FFF6D2", extra='opacity=".5"'), turn=turn * angle / 4.5) for turn in (-1, 0, 1))
    x, y = polar(RADIUS, angle / 2)
    seam = f"M{-x:.2f} {y:.2f}L0 0L{x:.2f} {y:.2f}"
    return picture(2 * x + 6, RADIUS + 4, cloth + shape(sector(angle), "url(#cloth)") + (rays if colour == "gold" else "") + line(seam, "#6B4318", 5) + line(seam, "#E9C377", 2.5),
                   f"{-x - 3:.2f} {-RADIUS - 2} {2 * x + 6:.2f} {RADIUS + 4}", 1)


def rim():
    stud = disc(10, BRONZE, 1.5, 2) + disc(8.5, "#FFC65C") + disc(3.5, "#FFF4CF", -2.5, -3)
    return (shadow(disc(RIM - 8, SHADE, 14, 24), 14) + disc(RIM, "#2B1608") + disc(RIM - 2, "url(#walnut)") + hoop(RIM - 4, "url(#brass)", 6)
            + disc(RADIUS + 4, "#1E0F07") + hoop(RADIUS + 4, "url(#brass)", 7)
            + "".join(moved(stud, *polar(RADIUS + 20, 11.25 + i * 22.5)) for i in range(16)))


def light():
    return (f'<radialGradient id="lamp" gradientUnits="userSpaceOnUse" cx="-150" cy="-190" r="560"><stop offset="0" stop-color="#FFE9B8" stop-opacity=".45"/>'
            '<stop offset=".45" stop-color="#FFE9B8" stop-opacity="0"/><stop offset=".55" stop-color="#1B0D06" stop-opacity="0"/>'
            f'<stop offset="1" stop-color="#1B0D06" stop-opacity=".45"/></radialGradient>{disc(RADIUS, "url(#lamp)")}'
            f'<clipPath id="disc">{disc(RADIUS, "#000")}</clipPath><g clip-path="url(#disc)">{moved(shadow(hoop(RADIUS + 12, SHADE, 26), strength=.5), 9, 13)}</g>')


def hub():
    return shadow(disc(60, SHADE, 5, 9), strength=.55) + disc(62, BRONZE) + disc(60, "url(#brass)") + disc(48, "#6B4318") + use("coin", 0, 0, 94)


def pointer():
    return (shadow(shape("M-34 -46H42L6 54Z", SHADE), strength=.55) + shape("M-32 -52H32L0 42Z", BRONZE, BRONZE, 12) + shape("M-32 -52H32L0 42Z", "url(#brass)", "url(#brass)", 6)
            + shape("M-24 -46H24L0 26Z", "#5C1710") + shape("M-22 -45H22L0 23Z", "url(#garnet)") + shape("M-20 -44H16L-2 10Z", "#fff", extra='opacity=".18"'))


def small():
    """Without its pointer."""
    colours = ("garnet", "vellum", "pine", "amber") * 2
    slices = "".join(moved(shape(sector(45), COLOURS[colour][0], "#6B4318", 8), turn=i * 45) for i, colour in enumerate(colours))
    return moved(rim() + slices + light() + moved(hub(), scale=1.5), -1, 4, scale=.2)


def small_pointer():
    return moved(pointer(), -1, -57, scale=.36)


def pictures():
    return ({f"slice-{count}-{colour}": slice_of(count, colour) for count in (8, 16) for colour in COLOURS}
            | {"rim": picture(760, 760, rim(), density=1), "light": picture(604, 604, light(), density=1), "hub": picture(170, 170, hub(), density=1.5),
               "pointer": picture(110, 140, pointer(), density=1.5), "small": picture(160, 160, small() + small_pointer())})
