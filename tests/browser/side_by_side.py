#!/usr/bin/env python3
"""Puts pictures of the same screens side by side: the game on this machine to the left, in a browser to the right.
They are in build-web/pictures.

Run it with /usr/bin/python3, after ./test and ./web have built both. It needs the package graphicsmagick.
"""

import subprocess
import tempfile
import time
from pathlib import Path

from game import PICTURES, PROJECT, Game, Server

SIZE = (1280, 720)
COMMANDS = ("offers off", "switch tutorials off", "switch achievements off")
# Each with the tap that leads there.
SCREENS = {
    "player": "TopBarPanelView.AvatarButton",
    "settings": "TopBarPanelView.SettingsButton",
    "store": "TopBarPanelView.BuyCoins",
    "items": "TopBarPanelView.ItemsStoreButton",
    "friends": "TopBarPanelView.PlayWithFriendButton",
    "vault": "VaultWidgetView.VaultButton",
    "wheel": "MegaBonusView.SpinWheelButton",
    "board": "LobbyLevelIconListViewItem.Play 1",
    "match": "BoardDescriptionPopupView.PlayButton",
}
STAY = ("board", "match")


def on_desktop(folder):
    lines = ["wait state SignIn 60", "run 2", "picture sign-in.png", *(f"server {command}" for command in COMMANDS),
             "tap SignInView.PlayAsGuest", "wait popup ConsentPopup 20", "run 2", "picture consent.png",
             "tap ConsentPopupView.Accept", "wait state Lobby 60", "run 5", "picture lobby.png"]
    for name, tap in SCREENS.items():
        lines += [f"tap {tap}", "run 8", f"picture {name}.png"]
        lines += ["key Escape", "run 2"] if name not in STAY else []
    script = folder / "screens.play"
    script.write_text("\n".join(lines) + "\n")
    subprocess.run([PROJECT / "build/drive", "--size", "{}x{}".format(*SIZE), "--pictures", folder, script], check=True)


def in_browser():
    server = Server()
    game = Game(server, *SIZE)
    try:
        game.wait_for("PlayAsGuest")
        time.sleep(2)
        game.picture("sign-in")
        for command in COMMANDS:
            server.tell(command)
        game.tap("PlayAsGuest", "Accept")
        time.sleep(2)
        game.picture("consent")
        game.tap("Accept", "BuyCoins")
        time.sleep(8)
        game.picture("lobby")
        for name, tap in SCREENS.items():
            game.press(game.find(tap.split(".")[1].split()[0]))
            time.sleep(8)
            game.picture(name)
            if name not in STAY:
                game.press(next(each for each in reversed(game.objects()) if each.tag.startswith("Close")))
                time.sleep(3)
    finally:
        game.close()
        server.stop()


def main():
    with tempfile.TemporaryDirectory() as folder:
        on_desktop(Path(folder))
        in_browser()
        for name in ("sign-in", "consent", "lobby", *SCREENS):
            browser = PICTURES / f"{name}.png"
            subprocess.run(["gm", "montage", "-geometry", "960x540+4+4", "-tile", "2x", f"{folder}/{name}.png", browser,
                            browser], check=True)


if __name__ == "__main__":
    main()
