#!/usr/bin/python3
"""What players in a browser wait for and load, in a window of 1280 x 720 with the software renderer. Build the game with
"./web", then run "bench/page.py". Other work on the machine makes it slower: the best of some starts counts."""

import sys
import time
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "tests/browser"))
from game import Game, Server

STARTS = 6
SLOW_LINE = {"offline": False, "latency": 150, "downloadThroughput": 200_000, "uploadThroughput": 90_000}
LOADED = """
    const loaded = ['navigation', 'resource'].flatMap(kind => performance.getEntriesByType(kind));
    return loaded.filter(({ name }) => name.includes(arguments[0])).reduce((sum, file) => sum + file.transferSize, 0)"""


def start(game):
    """Seconds until the splash screen, and until the player may sign in."""
    game.browser.get("about:blank")
    game.open()
    game.wait_for("PlayAsGuest")
    return game.browser.execute_script(
        "return [performance.getEntriesByName('splash')[0].startTime / 1000, performance.now() / 1000]")


def warm_start(server):
    """The best of some starts of a guest who doesn't sign in; the first one fills the cache."""
    game = Game(server)
    try:
        game.wait_for("PlayAsGuest")
        return map(min, zip(*(start(game) for _ in range(STARTS))))
    finally:
        game.close()


def first_visit(server):
    """Seconds until newcomers on a slow line, 1.6 Mbit/s, may sign in: the best of some."""
    game = Game(server)

    def visit():
        game.browser.execute_cdp_cmd("Network.clearBrowserCache", {})
        return start(game)[1]
    try:
        game.browser.execute_cdp_cmd("Network.enable", {})
        game.browser.execute_cdp_cmd("Network.emulateNetworkConditions", SLOW_LINE)
        return min(visit() for _ in range(STARTS))
    finally:
        game.close()


def first_evening(server):
    """Megabytes of the program, and of all until the lobby is there."""
    game = Game(server)
    try:
        game.browser.execute_script("performance.setResourceTimingBufferSize(5000)")
        game.tap("PlayAsGuest", "Accept")
        game.tap("Accept", "PlayWithFriendButton")
        time.sleep(5)  # until the pictures are there
        return [game.browser.execute_script(LOADED, name) / 1e6 for name in ("pipvale.wasm", "")]
    finally:
        game.close()


def main():
    server = Server()
    try:
        splash, sign_in = warm_start(server)
        slow_sign_in = first_visit(server)
        program, everything = first_evening(server)
    finally:
        server.stop()
    print(f"splash from the cache   {splash:5.2f} s   at most 1")
    print(f"sign-in from the cache  {sign_in:5.2f} s   at most 3")
    print(f"sign-in on a slow line {slow_sign_in:5.2f} s   at most 10")
    print(f"loaded until the lobby  {everything:5.2f} MB  at most 8")
    print(f"the program of that     {program:5.2f} MB  at most 2")


if __name__ == "__main__":
    main()
