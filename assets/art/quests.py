"""What a quest or challenge asks for, named as the kinds of quests are."""

import cards
import cups
import dice
from drawing import picture, use


def checker(colour, x, y, size):
    return use("piece-shadow", x, y, size * 1.2) + use(f"checker-{colour}", x, y, size)


def at(x, y, scale, body, turn=0):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({scale})">{body}</g>'


def won(*places):
    """A game won is worth one checker, a gammon two, a backgammon three."""
    return use("laurel", 0, 0, 160) + "".join(checker("ivory", x, y, size) for x, y, size in places)


def arrow(path):
    return (f'<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path d="{path}" stroke="#5E3A10" stroke-width="17"/>'
            f'<path d="{path}" stroke="#FFCB50" stroke-width="10"/></g>')


def cup_and_die():
    leather = cups.DESIGNS["leather"]
    tipped = f'<g transform="rotate(-24)">{cups.hollow(-50, 26, cups.RIM - 6)}{cups.tipped(*leather)}</g>'
    return use("ground-shadow", 10, 52, 138, 44) + at(14, -10, .58, cups.materials(leather[0]) + tipped) + dice.resting(-42, 42, .44, -14, dice.flat(6, *dice.DESIGNS["ivory"]))


def card(rank, suit, x, turn):
    middle = cards.ace(suit) if rank == "ace" else cards.court(rank, suit)
    shadow = '<rect x="-62" y="-88" width="138" height="194" rx="13" fill="#080302" opacity=".5" filter="url(#soft-6)"/>'
    return at(x, 0, .62, shadow + cards.sheet() + cards.index(rank, suit) + middle, turn)


PLAY = use("little-board", 0, -4, 156, 117) + checker("ivory", -34, 34, 48) + checker("ebony", 32, 28, 48)

QUESTS = {
    "WinXGames": won((0, -6, 84)),
    "PlayXGames": PLAY,
    "PlayXTimes": PLAY,
    "WinGammonXTimes": won((17, -24, 64), (-15, 8, 64)),
    "WinBackgammonXTimes": won((0, -36, 56), (28, 8, 56), (-28, 8, 56)),
    "DoubleOfferXTimes": dice.resting(-18, 12, .92, -8, dice.doubling(2)) + arrow("M12 -46C32 -62 53 -50 55 -22M40 -31L56 -17L69 -33"),
    "DoubleAcceptXTimes": dice.resting(-6, -6, 1.02, -8, dice.doubling(2)) + use("tick", 46, 44, 54),
    "BlockOpponentCheckers": checker("ebony", -34, 0, 78) + checker("ivory", 38, -36, 70) + checker("ivory", 38, 36, 70) + use("cross", -34, 40, 54),
    "CaptureXCheckers": checker("ebony", 24, 24, 84) + checker("ivory", -26, -22, 76) + arrow("M42 -38L51 -51M55 -21L69 -28M-36 36L-50 48M-16 50L-24 66"),
    "InviteFriends": use("letter", 0, 0, 156, 117),
    "CollectXQuests": at(16, -10, .78, use("scroll", 0, 0, 160), 14) + at(-16, 4, .84, use("scroll", 0, 0, 160)) + use("tick", 48, 46, 54),
    "DiceRoll": dice.pair(dice.DESIGNS["ivory"]),
    "VirtualItemUsage": cup_and_die(),
    "WinBlackJackInARow": card("jack", "spade", -22, -12) + card("ace", "heart", 22, 10),
}


def pictures():
    return {name: picture(160, 160, body) for name, body in QUESTS.items()}
