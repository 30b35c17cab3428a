"""Coins in seven steps, from 1, a single one, to 7, a chest that will not close; coin, without room around it, is for amounts."""

from drawing import BRONZE, NIGHT, disc, line, mirrored, moved, picture, plate, shape, use


def lying(x, y, width=44, turn=0):
    return moved(use("coin-lying", 0, 0, width, width * .56), x, y, turn)


def stack(x, y, count, width=54):
    """Coins one on the other, none quite straight; y is the lowest."""
    return "".join(lying(x + (0, 1.5, -1, .8)[i % 4], y - i * width * .13, width) for i in range(count))


def heap(rows, width=40):
    """Rows of coins from the back to the front: half their width, height in the middle, at the ends, number."""
    drawn = ""
    for half, middle, ends, count in rows:
        for i in sorted(range(count), key=lambda i: -abs(i - (count - 1) / 2)):
            place = 2 * i / (count - 1) - 1
            jitter, turn = i * 5 % 4 - 1.5, (i * 7 % 5 - 2) * 5
            drawn += lying(half * place, middle + (ends - middle) * place ** 2 + jitter, width, place * 18 + turn)
    return drawn


def ground(y, width=150):
    return use("ground-shadow", 4, y, width, 40)


def wood(path, fill="url(#walnut)"):
    return shape(path, NIGHT, NIGHT, 4) + shape(path, fill)


def strap(path):
    return shape(path, BRONZE, BRONZE) + shape(path, "url(#brass)")


def keyhole(y, size):
    return moved(plate(-14, -15, 28, 30, 6, BRONZE) + plate(-12.5, -13.5, 25, 27, 5, "url(#brass)")
                 + disc(4.5, "#2B1810", 0, -2) + shape("M-2.4 -1H2.4L3.6 8H-3.6Z", "#2B1810"), 0, y, scale=size)


def casket():
    lid = wood("M-44 -14L-52 -58H52L44 -14Z", "#2E1A10") + shape("M-44 -14L-50 -54H50L44 -14Z", "#702E4A")
    body = wood("M-54 -8H54L48 50H-48Z") + strap("M-54 -8H54L53 0H-53Z") + strap("M-49 42H49L48 50H-48Z")
    return ground(50, 146) + lid + heap([(30, -22, -14, 4), (40, -12, -6, 5)], 34) + body + keyhole(6, .8)


def chest():
    lid = (wood("M-60 -12C-66 -40 -58 -68 -44 -70H44C58 -68 66 -40 60 -12Z")
           + shape("M-52 -12C-56 -36 -50 -58 -40 -60H40C50 -58 56 -36 52 -12Z", "#24130B")
           + mirrored(strap("M-40 -71H-28L-30 -58H-40Z")))
    body = (wood("M-64 0H64L60 56H-60Z") + line("M-62 18H62M-61 37H61", NIGHT, 2.5, 'opacity=".6"')
            + strap("M-65 -3H65V6H-65Z") + mirrored(strap("M-46 6H-32L-31 57H-44Z")))
    coins = heap([(20, -44, -38, 3), (36, -34, -22, 5), (46, -20, -10, 6), (50, -8, -2, 6)], 34)
    return ground(58) + lid + coins + body + keyhole(9, 1) + lying(-58, 62, 32, -8) + lying(50, 64, 34, 5)


STEPS = [
    use("piece-shadow", 0, 0, 140) + use("coin", 0, 0, 116),
    ground(44) + use("coin", 10, -12, 80) + lying(-24, 34, 68, -4) + lying(34, 42, 64, 6),
    ground(44) + stack(-4, 10, 10) + stack(-38, 30, 5) + stack(32, 36, 7),
    ground(46) + heap([(14, -18, -14, 2), (34, -8, 6, 4), (48, 6, 22, 5), (56, 22, 36, 6), (50, 38, 44, 5)]),
    use("pouch", 0, -8, 156) + use("coin", 0, 4, 52) + lying(-50, 52, 42, -8) + lying(46, 50, 44, 6) + lying(18, 60, 42, -3),
    casket(),
    chest(),
]


def pictures():
    steps = {str(number): picture(160, 160, body) for number, body in enumerate(STEPS, 1)}
    return {"coin": picture(64, 64, use("coin", 0, 0, 64))} | steps
