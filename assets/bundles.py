"""What the game downloads when it needs it, bundle by bundle: {"NAME": {"ASSET": "PATH"}}.

A path is a packed picture (art/...), a packed sound (sounds/...) or a view (views/...).
"""

from pathlib import Path

PLACES = ["ambergate", "heatherdown", "highfell", "kingsfall", "lanternhollow", "mossford", "quickbell", "rosehallow",
          "saltmere", "starholm"]


def board(place):
    """Everybody plays with the inn's checkers everywhere: they stand out from every felt."""
    pieces = {f"{colour}-piece{name}": f"art/checkers/inn-{colour}{look}"
              for colour in ("white", "black") for name, look in (("", ""), ("-top-1", "-side"), ("-top-2", "-side"))}
    return {"board": f"art/boards/{place}-felt", "room": f"art/places/{place}-room", "sound": f"sounds/music_{place}",
            **pieces}


def popups():
    """A bundle for each popup, named after it. The same for all screens."""
    views = (Path(__file__).parent / "views/popups").glob("*.xml")
    return {f"popups/{view.stem.lower()}_{screen}": {"view": f"views/popups/{view.stem}"}
            for view in sorted(views) for screen in ("mobile", "web")}


def bundles():
    return {**{f"locations/{place}": board(place) for place in PLACES}, **popups()}
