"""The small roulette: bowl, which rests, wheel, which turns in it, ball, and mark for the winning number on the table."""

from drawing import BRONZE, NIGHT, SHADE, around, disc, hoop, line, moved, picture, polar, shadow, shape, use

# How far each pocket is turned to the left from the top.
ANGLES = {0: -41, 2: -14, 12: 13, 6: 41, 10: 69, 4: 97, 5: 125, 9: 152, 1: 180, 11: 208, 3: 236, 7: 264, 8: 291}
RED = {1, 3, 5, 8, 10, 12}
OUTER, INNER = 166, 92


def pocket(number):
    colour = "#2C6B5F" if number == 0 else "#A8382A" if number in RED else "#2B1810"
    (outer_x, outer_y), (inner_x, inner_y) = polar(OUTER, 180 / 13), polar(INNER, 180 / 13)
    field = (f"M{-outer_x:.1f} {outer_y:.1f}A{OUTER} {OUTER} 0 0 1 {outer_x:.1f} {outer_y:.1f}"
             f"L{inner_x:.1f} {inner_y:.1f}A{INNER} {INNER} 0 0 0 {-inner_x:.1f} {inner_y:.1f}Z")
    return (shape(field, colour, "#E9C377") + shape("M-19 -97A99 99 0 0 1 19 -97L21 -115A116 116 0 0 0 -21 -115Z", "#0D0503", extra='opacity=".45"')
            + f'<text y="-136" text-anchor="middle" font-family="Lato" font-weight="900" font-size="32" fill="#FBF1DC">{number}</text>')


def bowl():
    return (shadow(disc(205, SHADE, 10, 17), 14) + disc(208, NIGHT) + disc(206, "url(#walnut)")
            + hoop(203, "url(#brass)", 5) + disc(180, "url(#walnut-dark)"))


def wheel():
    spoke = line("M0 0V-50", BRONZE, 12) + line("M0 0V-50", "#DDAE58", 8) + disc(9, BRONZE, 0, -52) + disc(7, "#F0CD83", 0, -52)
    return (disc(171, BRONZE) + disc(169, "#CF9C45") + "".join(moved(pocket(number), turn=-angle) for number, angle in ANGLES.items())
            + disc(INNER, BRONZE) + disc(90, "url(#brass)") + disc(84, "url(#walnut)") + hoop(60, NIGHT, 3, 'opacity=".5"')
            + around(4, spoke, 45) + disc(22, BRONZE) + disc(20, "url(#brass)") + disc(8, "#F8E3A8"))


def ball():
    return shadow(disc(12, SHADE, 2.5, 4), 2) + disc(12, "#6E5232") + disc(11, "url(#iv-rim)") + disc(4, "#fff", -3.5, -4)


def pictures():
    return {"bowl": picture(500, 500, bowl(), density=1.5), "wheel": picture(344, 344, wheel(), density=1.5),
            "ball": picture(44, 44, ball()), "mark": picture(80, 80, use("lamp-pip", 0, 0, 78))}
