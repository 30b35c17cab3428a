"""What a checker of the collection brings its owner, named as the kinds of benefits are."""

import gifts
import vault
import wheel
from drawing import moved, picture, use

BENEFITS = {
    "VaultCapMultiplier": moved(vault.wall() + vault.closed_door(), scale=.48),
    "FriendBonusMultiplier": use("letter", -6, -8, 144, 108) + use("coin", 44, 36, 58),
    "SpinWheelMultiplier": wheel.small() + wheel.small_pointer(),
    "PremiumSpinWheelMultiplier": moved(wheel.small(), 0, 13, scale=.8) + use("crown", 0, -50, 70, 56),
    "OneTimeReward": gifts.closed(*gifts.GIFTS["grand"]),
}


def pictures():
    return {name: picture(160, 160, body) for name, body in BENEFITS.items()}
