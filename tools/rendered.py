"""Pictures and sounds are rendered once on this machine, whichever checkout needs them."""

import hashlib
import os
import shutil
import tempfile
from pathlib import Path

RENDERED = Path(os.environ.get("XDG_CACHE_HOME") or Path.home() / ".cache") / "pipvale"


def render_once(target, recipe, render):
    """Calls render(path) only when nothing was made from this recipe before."""
    recipe = hashlib.sha256(recipe.encode()).hexdigest()
    stamp = target.with_suffix(".stamp")
    if target.exists() and stamp.exists() and stamp.read_text() == recipe:
        return
    rendered = RENDERED / (recipe + target.suffix)
    if not rendered.exists():
        RENDERED.mkdir(parents=True, exist_ok=True)
        with tempfile.TemporaryDirectory(dir=RENDERED) as folder:
            unfinished = Path(folder) / target.name
            render(unfinished)
            unfinished.replace(rendered)
    stamp.unlink(missing_ok=True)
    target.parent.mkdir(parents=True, exist_ok=True)
    shutil.copyfile(rendered, target)
    stamp.write_text(recipe)
