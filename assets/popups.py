"""What comes with the game as bundles: the first board, and one for each popup, named after it. The same for all screens."""

import re
import runpy
from pathlib import Path


def is_driven(view):
    """Whether the popup's class stands in its file. Without one it would load but never show, and the game would wait."""
    return re.search(r"<\w+(Popup|PopupView|WidgetView)\b", view.read_text())


def bundles():
    views = filter(is_driven, (Path(__file__).parent / "views/popups").glob("*.xml"))
    board = runpy.run_path(str(Path(__file__).parent / "bundles.py"))["board"]
    return {"locations/mossford": board("mossford"),
            **{f"popups/{view.stem.lower()}_{screen}": {"view": f"views/popups/{view.stem}"}
               for view in sorted(views) for screen in ("mobile", "web")}}
