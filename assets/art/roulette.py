"""The small roulette: bowl, which rests, wheel, which turns in it, ball, and mark for the winning number on the table."""

from drawing import around, picture, polar, use

# From the top, turning left, as the table model has them.
ANGLES = {0: -41, 2: -14, 12: 13, 6: 41, 10: 69, 4: 97, 5: 125, 9: 152, 1: 180, 11: 208, 3: 236, 7: 264, 8: 291}
RED = {1, 3, 5, 8, 10, 12}


def pocket(number, angle):
    colour = "#2C6B5F" if number == 0 else "#A8382A" if number in RED else "#2B1810"
    (ax, ay), (bx, by) = polar(166, -13.9), polar(166, 13.9)
    (cx, cy), (dx, dy) = polar(92, 13.9), polar(92, -13.9)
    return (f'<g transform="rotate({-angle})"><path d="M{ax:.1f} {ay:.1f}A166 166 0 0 1 {bx:.1f} {by:.1f}L{cx:.1f} {cy:.1f}A92 92 0 0 0 {dx:.1f} {dy:.1f}Z" fill="{colour}" stroke="#E9C377" stroke-width="2.5"/>'
            f'<text y="-136" text-anchor="middle" font-family="Lato" font-weight="900" font-size="32" fill="#FBF1DC">{number}</text>'
            '<path d="M-19 -97A99 99 0 0 1 19 -97L21 -115A116 116 0 0 0 -21 -115Z" fill="#0D0503" opacity=".45"/></g>')


def bowl():
    return ('<circle cx="10" cy="17" r="205" fill="#080302" opacity=".6" filter="url(#soft-14)"/><circle r="208" fill="#1E0F07"/><circle r="206" fill="url(#walnut)"/><circle r="203" fill="none" stroke="url(#brass)" stroke-width="5"/>'
            '<circle r="180" fill="url(#walnut-dark)"/>')


def wheel():
    spoke = '<path d="M0 0V-50" stroke="#3F240C" stroke-width="12" stroke-linecap="round"/><path d="M0 0V-50" stroke="#DDAE58" stroke-width="8" stroke-linecap="round"/><circle cy="-52" r="9" fill="#3F240C"/><circle cy="-52" r="7" fill="#F0CD83"/>'
    return ('<circle r="171" fill="#3F240C"/><circle r="169" fill="#CF9C45"/>'
            + "".join(pocket(*place) for place in ANGLES.items())
            + '<circle r="92" fill="#3F240C"/><circle r="90" fill="url(#brass)"/><circle r="84" fill="url(#walnut)"/><circle r="60" fill="none" stroke="#1E0F07" stroke-opacity=".5" stroke-width="3"/>'
            + around(4, spoke, 45) + '<circle r="22" fill="#3F240C"/><circle r="20" fill="url(#brass)"/><circle r="8" fill="#F8E3A8"/>')


def ball():
    return ('<radialGradient id="pearl" cx=".34" cy=".3" r=".75"><stop offset="0" stop-color="#fff"/><stop offset=".5" stop-color="#F3E4C4"/><stop offset="1" stop-color="#9A7547"/></radialGradient>'
            '<circle cx="2.5" cy="4" r="12" fill="#080302" opacity=".6" filter="url(#soft-2)"/><circle r="12" fill="#6E5232"/><circle r="11" fill="url(#pearl)"/>')


def mark():
    return use("lamp-pip", 0, 0, 78)


def pictures():
    return {"bowl": picture(500, 500, bowl(), density=1.5), "wheel": picture(344, 344, wheel(), density=1.5), "ball": picture(44, 44, ball()), "mark": picture(80, 80, mark())}
