"""What the game downloads when it needs it, bundle by bundle: {"NAME": {"ASSET": "PATH"}}.

A path is a packed picture (art/...), a packed sound (sounds/...) or a view (views/...).
"""

from pathlib import Path

# Each place has its own checkers.
PLACES = {
    "ambergate": "inn", "heatherdown": "hive", "highfell": "quarry", "kingsfall": "crown", "lanternhollow": "orchard",
    "mossford": "mill", "quickbell": "forge", "rosehallow": "abbey", "saltmere": "harbour", "starholm": "sky",
}
ROLLS = ["bg_dice_roll_1", "bg_dice_roll_grass", *(f"bg_dice_roll_leather_{i}" for i in range(1, 6)), "bg_piece_dropped_leather"]


def board(place, checkers):
    pieces = {f"{colour}-piece{name}": f"art/checkers/{checkers}-{colour}{look}"
              for colour in ("white", "black") for name, look in (("", ""), ("-top-1", "-side"), ("-top-2", "-side"))}
    return {"board": f"art/boards/{place}-felt", "sound": f"sounds/music_{place}", **pieces}


def popups():
    """A bundle for each popup, named after it. The same for all screens."""
    views = (Path(__file__).parent / "views/popups").glob("*.xml")
    return {f"popups/{view.stem.lower()}_{screen}": {"view": f"views/popups/{view.stem}"}
            for view in sorted(views) for screen in ("mobile", "web")}


def bundles():
    return {
        **{f"locations/{place}": board(place, checkers) for place, checkers in PLACES.items()},
        "locations/dice_sounds": {name: f"sounds/{name}" for name in ROLLS},
        **popups(),
    }
