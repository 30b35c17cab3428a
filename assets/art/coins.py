"""Coins in seven steps, from 1, a single one, to 7, a chest that will not close."""

from drawing import picture, use


def lying(x, y, width=44, turn=0):
    return f'<g transform="translate({x:g} {y:g}) rotate({turn:g})">{use("coin-lying", 0, 0, width, width * .56)}</g>'


def stack(x, y, count, width=44):
    """Coins one on the other, none quite straight; y is the lowest."""
    return "".join(lying(x + (0, 1.5, -1, .8)[i % 4], y - i * width * .13, width) for i in range(count))


def heap(rows, width=40):
    """Rows of lying coins from the back to the front: half width, height of the middle, of the ends, coins."""
    drawn = ""
    for half, middle, ends, count in rows:
        for i in sorted(range(count), key=lambda i: -abs(i - (count - 1) / 2)):
            place = 2 * i / (count - 1) - 1 if count > 1 else 0
            drawn += lying(half * place, middle + (ends - middle) * place ** 2 + (i * 5 % 4 - 1.5), width, place * 18 + (i * 7 % 5 - 2) * 5)
    return drawn


def shadow(y, width=150):
    return use("ground-shadow", 4, y, width, 40)


HEAP = heap([(14, -18, -14, 2), (34, -8, 6, 4), (48, 6, 22, 5), (56, 22, 36, 6), (50, 38, 44, 5)])


def wood(outline, fill="url(#walnut)"):
    return f'<path d="{outline}" fill="#1E0F07" stroke="#1E0F07" stroke-width="4" stroke-linejoin="round"/><path d="{outline}" fill="{fill}"/>'


def strap(outline):
    return f'<path d="{outline}" fill="#3F240C" stroke="#3F240C" stroke-width="2.5"/><path d="{outline}" fill="url(#brass)"/>'


def casket():
    return (shadow(50, 146) + wood("M-44 -14L-52 -58H52L44 -14Z", "#2E1A10") + '<path d="M-44 -14L-50 -54H50L44 -14Z" fill="#702E4A"/>'
            + heap([(30, -22, -14, 4), (40, -12, -6, 5)], 34) + wood("M-54 -8H54L48 50H-48Z")
            + strap("M-54 -8H54L53 0H-53Z") + strap("M-49 42H49L48 50H-48Z")
            + '<rect x="-11" y="-6" width="22" height="24" rx="5" fill="#3F240C"/><rect x="-9.5" y="-4.5" width="19" height="21" rx="4" fill="url(#brass)"/><circle cy="4" r="3.5" fill="#2B1810"/><path d="M-1.8 5H1.800L2.8 12H-2.800Z" fill="#2B1810"/>')


def chest():
    return (shadow(58) + wood("M-60 -12C-66 -40 -58 -68 -44 -70H44C58 -68 66 -40 60 -12Z") + '<path d="M-52 -12C-56 -36 -50 -58 -40 -60H40C50 -58 56 -36 52 -12Z" fill="#24130B"/>'
            + strap("M-40 -71H-28L-30 -58H-40ZM40 -71H28L30 -58H40Z") + heap([(20, -44, -38, 3), (36, -34, -22, 5), (46, -20, -10, 6), (50, -8, -2, 6)], 34)
            + wood("M-64 0H64L60 56H-60Z") + '<path d="M-62 18H62M-61 37H61" stroke="#1E0F07" stroke-opacity=".6" stroke-width="2.5"/>'
            + strap("M-65 -3H65V6H-65Z") + strap("M-46 6H-32L-31 57H-44ZM46 6H32L31 57H44Z")
            + '<rect x="-14" y="-6" width="28" height="30" rx="6" fill="#3F240C"/><rect x="-12.5" y="-4.5" width="25" height="27" rx="5" fill="url(#brass)"/><circle cy="7" r="4.5" fill="#2B1810"/><path d="M-2.4 8H2.400L3.6 17H-3.600Z" fill="#2B1810"/>'
            + lying(-58, 62, 32, -8) + lying(50, 64, 34, 5))


STEPS = [
    use("piece-shadow", 0, 0, 140) + use("coin", 0, 0, 116),
    shadow(44) + use("coin", 10, -12, 80) + lying(-24, 34, 68, -4) + lying(34, 42, 64, 6),
    shadow(44) + stack(-4, 10, 10, 54) + stack(-38, 30, 5, 54) + stack(32, 36, 7, 54),
    shadow(46) + HEAP,
    use("pouch", 0, -8, 156) + use("coin", 0, 4, 52) + lying(-50, 52, 42, -8) + lying(46, 50, 44, 6) + lying(18, 60, 42, -3),
    casket(),
    chest(),
]


def pictures():
    return {str(number): picture(160, 160, body) for number, body in enumerate(STEPS, 1)}
