"""What a quest or challenge asks for, named as the kinds of quests are."""

import cards
import cups
import dice
from drawing import SHADE, line, moved, picture, plate, shadow, use

IVORY = dice.DESIGNS["ivory"]


def checker(colour, x, y, size):
    return use("piece-shadow", x, y, size * 1.2) + use(f"checker-{colour}", x, y, size)


def won(*places):
    """A game won is worth one checker, a gammon two, a backgammon three."""
    return use("laurel", 0, 0, 160) + "".join(checker("ivory", *place) for place in places)


def strokes(path):
    return line(path, "#5E3A10", 17) + line(path, "#FFCB50", 10)


def card(rank, suit, x, turn):
    return moved(shadow(plate(-62, -88, 138, 194, 13, SHADE), strength=.5) + cards.card(rank, suit), x, 0, turn, .62)


PLAY = use("little-board", 0, -4, 156, 117) + checker("ivory", -34, 34, 48) + checker("ebony", 32, 28, 48)

QUESTS = {
    "WinXGames": won((0, -6, 84)),
    "PlayXGames": PLAY,
    "PlayXTimes": PLAY,
    "WinGammonXTimes": won((17, -24, 64), (-15, 8, 64)),
    "WinBackgammonXTimes": won((0, -36, 56), (28, 8, 56), (-28, 8, 56)),
    "DoubleOfferXTimes": dice.resting(dice.doubling(2), -18, 12, -8, .92) + strokes("M12 -46C32 -62 53 -50 55 -22M40 -31L56 -17L69 -33"),
    "DoubleAcceptXTimes": dice.resting(dice.doubling(2), -6, -6, -8, 1.02) + use("tick", 46, 44, 54),
    "BlockOpponentCheckers": checker("ebony", -34, 0, 78) + checker("ivory", 38, -36, 70) + checker("ivory", 38, 36, 70) + use("cross", -34, 40, 54),
    "CaptureXCheckers": checker("ebony", 24, 24, 84) + checker("ivory", -26, -22, 76) + strokes("M42 -38L51 -51M55 -21L69 -28M-36 36L-50 48M-16 50L-24 66"),
    "InviteFriends": use("letter", 0, 0, 156, 117),
    "CollectXQuests": moved(use("scroll", 0, 0, 160), 16, -10, 14, .78) + use("scroll", -16, 4, 134) + use("tick", 48, 46, 54),
    "DiceRoll": dice.pair(IVORY),
    "VirtualItemUsage": use("ground-shadow", 10, 52, 138, 44) + moved(cups.layers(cups.DESIGNS["leather"])["store"], 14, -10, scale=.64) + dice.resting(dice.flat(6, *IVORY), -42, 42, -14, .44),
    "WinBlackJackInARow": card("jack", "spade", -22, -12) + card("ace", "heart", 21, 10),
}


def pictures():
    return {name: picture(160, 160, body) for name, body in QUESTS.items()}
