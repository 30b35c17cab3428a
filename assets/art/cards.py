"""A deck of cards: RANK-SUIT as in queen-heart, and front, back and the suits for cards that the game puts together."""

from drawing import around, picture, use

WIDTH, HEIGHT = 140, 196
RED, BLACK = "#AF3B2D", "#2B1810"
SUITS = {"spade": BLACK, "heart": RED, "diamond": RED, "club": BLACK}
RANKS = {"ace": "A", "2": "2", "3": "3", "4": "4", "5": "5", "6": "6", "7": "7", "8": "8", "9": "9", "10": "10", "jack": "J", "queen": "Q", "king": "K"}
COURT = {"jack": "face-fox", "queen": "face-owl", "king": "face-fox"}

# Where the pips lie: columns left, middle and right, rows from the top to the middle; the lower half mirrors the upper.
TOP, HIGH, MIDDLE = -62, -21, 0
LEFT, RIGHT = -21, 21
PIPS = {
    "2": [(0, TOP)], "3": [(0, TOP), (0, MIDDLE)], "4": [(LEFT, TOP), (RIGHT, TOP)], "5": [(LEFT, TOP), (RIGHT, TOP), (0, MIDDLE)],
    "6": [(LEFT, TOP), (RIGHT, TOP), (LEFT, MIDDLE), (RIGHT, MIDDLE)], "7": [(LEFT, TOP), (RIGHT, TOP), (LEFT, MIDDLE), (RIGHT, MIDDLE), (0, -31, "once")],
    "8": [(LEFT, TOP), (RIGHT, TOP), (LEFT, MIDDLE), (RIGHT, MIDDLE), (0, -31)], "9": [(LEFT, TOP), (RIGHT, TOP), (LEFT, HIGH), (RIGHT, HIGH), (0, MIDDLE)],
    "10": [(LEFT, TOP), (RIGHT, TOP), (LEFT, HIGH), (RIGHT, HIGH), (0, -42)],
}


def sheet(fill="url(#vellum)"):
    return (f'<rect x="-69" y="-97" width="138" height="194" rx="13" fill="#8A6A44"/><rect x="-68" y="-96" width="136" height="192" rx="12" fill="{fill}"/>'
            '<path d="M-66.5 80V-84A10.5 10.5 0 0 1 -56 -94.500H52" fill="none" stroke="#fff" stroke-width="2"/>')


def index(rank, suit):
    size = 29 if rank != "10" else 24
    corner = (f'<text x="-53" y="-68" font-family="Lato" font-weight="900" font-size="{size}" text-anchor="middle" letter-spacing="-1.5" fill="{SUITS[suit]}">{RANKS[rank]}</text>'
              + use(suit, -53, -53, 18))
    return corner + f'<g transform="rotate(180)">{corner}</g>'


def pips(rank, suit):
    drawn = ""
    for x, y, *once in PIPS[rank]:
        drawn += use(suit, x, y, 25)
        if y != MIDDLE and not once:
            drawn += f'<g transform="rotate(180)">{use(suit, x, y, 25)}</g>'
    return drawn


def court(rank, suit):
    """One of the folk of the vale, between two of the suit."""
    return ('<circle r="39" fill="#3F240C"/><circle r="38" fill="url(#brass)"/>' + use(COURT[rank], 0, 0, 68)
            + use(suit, 14, -64, 28) + f'<g transform="rotate(180)">{use(suit, 14, -64, 28)}</g>')


def ace(suit):
    return use("laurel", 0, 4, 100) + use(suit, 0, -2, 52)


def back():
    point = '<path d="M0 -12L-5 -46H5Z" fill="#E9C377"/><path d="M0 -12L-5 -46H5Z" fill="#CF9C45" transform="rotate(15)"/>'
    return (sheet() + '<rect x="-60" y="-88" width="120" height="176" rx="7" fill="url(#leather)"/><rect x="-55" y="-83" width="110" height="166" rx="4" fill="none" stroke="#CF9C45" stroke-width="2"/>'
            + around(12, point) + "".join(f'<g transform="scale({x} {y}) translate(-36 -64)">{around(4, "<path d=%M0 0L-4 -12H4Z% fill=%#CF9C45%/>".replace("%", chr(34)), 45)}</g>' for x in (1, -1) for y in (1, -1))
            + use("brass-pip", 0, 0, 16))


def pictures():
    def card(body):
        return picture(WIDTH, HEIGHT, body, density=1.5)

    made = {"front": card(sheet()), "back": card(back())}
    for suit in SUITS:
        made[suit] = picture(48, 48, use(suit, 0, 0, 46))
        for rank in RANKS:
            middle = ace(suit) if rank == "ace" else court(rank, suit) if rank in COURT else pips(rank, suit)
            made[f"{rank}-{suit}"] = card(sheet() + index(rank, suit) + middle)
    return made
