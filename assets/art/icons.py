"""Every icon of the kit as a white picture, which the game tints."""

import re
from pathlib import Path


def pictures():
    names = re.findall(r'id="i-([\w-]+)"', (Path(__file__).parent / "kit/icons.svg").read_text())
    return {name: f'<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" color="#fff" data-density="2">'
                  f'<use href="#i-{name}" width="48" height="48"/></svg>' for name in names}
