"""What comes with the game as bundles: one for each popup, named after it. The same for all screens."""

from pathlib import Path


def bundles():
    views = (Path(__file__).parent / "views/popups").glob("*.xml")
    return {f"popups/{view.stem.lower()}_{screen}": {"view": f"views/popups/{view.stem}"}
            for view in sorted(views) for screen in ("mobile", "web")}
