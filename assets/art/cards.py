"""A deck of cards: RANK-SUIT as in queen-heart, and front, back and the suits for cards that the game puts together."""

from drawing import around, disc, mirrored, moved, picture, plate, shape, use
from portraits import pictures as portraits

WIDTH, HEIGHT = 140, 196
SUITS = {"spade": "#2B1810", "heart": "#AF3B2D", "diamond": "#AF3B2D", "club": "#2B1810"}
RANKS = {"ace": "A", "jack": "J", "queen": "Q", "king": "K"} | {str(number): str(number) for number in range(2, 11)}
FOLK = portraits()
COURT = {"jack": "fox", "queen": "owl", "king": "stag"}

# The pips of the upper half and the middle; those of the upper half stand on their heads in the lower.
TOP, HIGH, SIDE = -62, -21, 21
SIX = [(-SIDE, TOP), (SIDE, TOP)], [(-SIDE, 0), (SIDE, 0)]
TEN = [(-SIDE, TOP), (SIDE, TOP), (-SIDE, HIGH), (SIDE, HIGH)]
PIPS = {
    "2": ([(0, TOP)], []), "3": ([(0, TOP)], [(0, 0)]), "4": (SIX[0], []), "5": (SIX[0], [(0, 0)]), "6": SIX,
    "7": (SIX[0], SIX[1] + [(0, -31)]), "8": (SIX[0] + [(0, -31)], SIX[1]), "9": (TEN, [(0, 0)]), "10": (TEN + [(0, -42)], []),
}


def twice(body):
    return body + moved(body, turn=180)


def sheet():
    return (plate(-69, -97, 138, 194, 13, "#8A6A44") + plate(-68, -96, 136, 192, 12, "url(#vellum)")
            + plate(-67, -95, 134, 190, 11, "none", "url(#gloss)", 2))


def middle(rank, suit):
    if rank == "ace":
        return use("laurel", 0, 4, 100) + use(suit, 0, -2, 52)
    if rank in COURT:
        face = moved(FOLK[COURT[rank]], -34, -34, scale=68 / 160)
        return disc(39, "#3F240C") + disc(38, "url(#brass)") + face + twice(use(suit, 14, -64, 28))
    halves, once = PIPS[rank]
    return twice("".join(use(suit, x, y, 25) for x, y in halves)) + "".join(use(suit, x, y, 25) for x, y in once)


def card(rank, suit):
    size = 24 if rank == "10" else 29
    corner = (f'<text x="-53" y="-68" font-family="Lato" font-weight="900" font-size="{size}" text-anchor="middle" '
              f'letter-spacing="-1.5" fill="{SUITS[suit]}">{RANKS[rank]}</text>{use(suit, -53, -53, 18)}')
    return sheet() + twice(corner) + middle(rank, suit)


def back():
    """Points of the board in a circle."""
    point = shape("M0 -12L-5 -46H5Z", "#E9C377") + moved(shape("M0 -12L-5 -46H5Z", "#CF9C45"), turn=15)
    cross = moved(around(4, shape("M0 0L-4 -12H4Z", "#CF9C45"), 45), -36, -64)
    return (sheet() + plate(-60, -88, 120, 176, 7, "url(#leather)") + plate(-55, -83, 110, 166, 4, "none", "#CF9C45", 2)
            + around(12, point) + use("brass-pip", 0, 0, 16) + mirrored(cross + f'<g transform="scale(1 -1)">{cross}</g>'))


def pictures():
    made = {f"{rank}-{suit}": card(rank, suit) for suit in SUITS for rank in RANKS} | {"front": sheet(), "back": back()}
    return ({name: picture(WIDTH, HEIGHT, body, density=1.5) for name, body in made.items()}
            | {suit: picture(48, 48, use(suit, 0, 0, 46)) for suit in SUITS})
