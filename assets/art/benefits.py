"""What a checker of the collection brings its owner, named as the kinds of benefits are."""

import gifts
import vault
import wheel
from drawing import gradient, picture, use

BENEFITS = {
    "VaultCapMultiplier": f'<g transform="scale(.48)">{vault.wall()}{vault.closed_door()}</g>',
    "FriendBonusMultiplier": use("letter", -6, -8, 144, 108) + use("coin", 44, 36, 58),
    "SpinWheelMultiplier": wheel.small() + wheel.small_pointer(),
    "PremiumSpinWheelMultiplier": f'<g transform="translate(0 13) scale(.8)">{wheel.small()}</g>' + use("crown", 0, -50, 70, 56),
    "OneTimeReward": gradient("paper", gifts.GIFTS["grand"][0][:3]) + gifts.closed(*gifts.GIFTS["grand"]),
}


def pictures():
    return {name: picture(160, 160, body) for name, body in BENEFITS.items()}
