"""The spin wheel, from the back to the front: rim, 8 or 16 slices that turn about their points, light, hub, pointer.

The prizes stand on the slices; slice-SIZE-gold is for the greatest. small is the whole wheel on a button."""

from drawing import picture, polar, use

RADIUS, RIM = 300, 340
COLOURS = {"vellum": ("#F8EACB", "#DDC391"), "pine": ("#37796B", "#1F5146"), "garnet": ("#BE4A39", "#86261B"), "amber": ("#F8B54C", "#D98420"), "gold": ("#FFE28C", "#F0A92E")}


def sector(radius, degrees):
    (x, y) = polar(radius, degrees / 2)
    return f"M0 0L{-x:.2f} {y:.2f}A{radius} {radius} 0 0 1 {x:.2f} {y:.2f}Z"


def slice_of(count, colour):
    """Lit evenly, since it turns: what light the wheel has lies over it."""
    angle = 360 / count
    light, dark = COLOURS[colour]
    shade = f'<radialGradient id="cloth" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="{RADIUS}"><stop offset=".2" stop-color="{dark}"/><stop offset="1" stop-color="{light}"/></radialGradient>'
    x, y = polar(RADIUS, angle / 2)
    edge = f'<path d="M{-x:.2f} {y:.2f}L0 0L{x:.2f} {y:.2f}" fill="none" stroke="#6B4318" stroke-width="5"/><path d="M{-x:.2f} {y:.2f}L0 0L{x:.2f} {y:.2f}" fill="none" stroke="#E9C377" stroke-width="2.5"/>'
    rays = "".join(f'<path d="{sector(RADIUS, angle / 9)}" fill="#FFF6D2" opacity=".5" transform="rotate({turn * angle / 4.5:.2f})"/>' for turn in (-1, 0, 1)) if colour == "gold" else ""
    return picture(2 * x + 6, RADIUS + 4, f'{shade}<path d="{sector(RADIUS, angle)}" fill="url(#cloth)"/>{rays}{edge}', f"{-x - 3:.2f} {-RADIUS - 2} {2 * x + 6:.2f} {RADIUS + 4}", 1)


def rim():
    studs = "".join(f'<g transform="translate({x:.1f} {y:.1f})"><circle cx="1.5" cy="2" r="10" fill="#3F240C"/><circle r="8.5" fill="#FFC65C"/><circle cx="-2.5" cy="-3" r="3.5" fill="#FFF4CF"/></g>'
                    for x, y in (polar(RADIUS + 20, 11.25 + i * 22.5) for i in range(16)))
    return (f'<circle cx="14" cy="24" r="{RIM - 8}" fill="#080302" opacity=".6" filter="url(#soft-14)"/><circle r="{RIM}" fill="#2B1608"/><circle r="{RIM - 2}" fill="url(#walnut)"/>'
            f'<circle r="{RIM - 4}" fill="none" stroke="url(#brass)" stroke-width="6"/><circle r="{RADIUS + 4}" fill="#1E0F07" stroke="url(#brass)" stroke-width="7"/>{studs}')


def light():
    return (f'<defs><radialGradient id="lamp" gradientUnits="userSpaceOnUse" cx="-150" cy="-190" r="560"><stop offset="0" stop-color="#FFE9B8" stop-opacity=".45"/><stop offset=".45" stop-color="#FFE9B8" stop-opacity="0"/>'
            f'<stop offset=".55" stop-color="#1B0D06" stop-opacity="0"/><stop offset="1" stop-color="#1B0D06" stop-opacity=".45"/></radialGradient></defs><circle r="{RADIUS}" fill="url(#lamp)"/>'
            f'<clipPath id="disc"><circle r="{RADIUS}"/></clipPath><g clip-path="url(#disc)"><circle cx="9" cy="13" r="{RADIUS + 12}" fill="none" stroke="#080302" stroke-opacity=".5" stroke-width="26" filter="url(#soft-6)"/></g>')


def hub():
    return ('<circle cx="5" cy="9" r="60" fill="#080302" opacity=".55" filter="url(#soft-6)"/><circle r="62" fill="#3F240C"/><circle r="60" fill="url(#brass)"/><circle r="48" fill="#6B4318"/>'
            + use("coin", 0, 0, 94))


def pointer():
    return ('<path d="M-34 -46H42L6 54Z" fill="#080302" opacity=".55" filter="url(#soft-6)"/><path d="M-38 -50A8 8 0 0 1 -30 -58H30A8 8 0 0 1 38 -50L5 46A5 5 0 0 1 -5 46Z" fill="#3F240C"/>'
            '<path d="M-35 -50A5 5 0 0 1 -30 -55H30A5 5 0 0 1 35 -50L3 43A3 3 0 0 1 -3 43Z" fill="url(#brass)"/><path d="M-24 -46H24L0 26Z" fill="#5C1710"/><path d="M-22 -45H22L0 23Z" fill="url(#garnet)"/><path d="M-20 -44H16L-2 10Z" fill="#fff" opacity=".18"/>')


def small():
    colours = ("garnet", "vellum", "pine", "amber") * 2
    slices = "".join(f'<path d="{sector(RADIUS, 45)}" fill="{COLOURS[colour][0]}" stroke="#6B4318" stroke-width="8" transform="rotate({i * 45})"/>' for i, colour in enumerate(colours))
    return f'<g transform="translate(-1 4) scale(.2)">{rim()}{slices}{light()}<g transform="scale(1.5)">{hub()}</g></g>'


def small_pointer():
    return f'<g transform="translate(-1 -57) scale(.36)">{pointer()}</g>'


def pictures():
    made = {f"slice-{count}-{colour}": slice_of(count, colour) for count in (8, 16) for colour in COLOURS}
    made.update({"rim": picture(760, 760, rim(), density=1), "light": picture(604, 604, light(), density=1), "hub": picture(170, 170, hub(), density=1.5),
                 "pointer": picture(110, 140, pointer(), density=1.5), "small": picture(160, 160, small() + small_pointer())})
    return made
