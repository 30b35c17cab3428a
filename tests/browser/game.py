"""Pipvale in a browser, with a practice server of its own. It is looked at as testers do: by the list of what is on the
screen."""

import base64
import subprocess
import tempfile
import time
import xml.etree.ElementTree as xml
from pathlib import Path

from selenium.webdriver.common.actions.action_builder import ActionBuilder
from selenium.webdriver.common.actions.pointer_input import PointerInput
from selenium.webdriver.common.by import By
from selenium.webdriver.support.ui import WebDriverWait

from engines import open_browser

PROJECT = Path(__file__).resolve().parents[2]
PICTURES = PROJECT / "build-web" / "pictures"
# Seconds that anything may take: other work on the machine can make it ten times slower.
PATIENCE = 240


class Server:
    def __init__(self, *commands):
        self.commands = commands
        self.folder = tempfile.TemporaryDirectory()
        self.port = 0
        self.start()

    def start(self):
        self.process = subprocess.Popen(
            [PROJECT / "build/pipvale-server", "--port", str(self.port), "--data", self.folder.name,
             "--page", PROJECT / "build-web/page"], stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)
        self.port = int(self.process.stdout.readline().rsplit(":", 1)[1])
        # Another name than the server calls itself by.
        self.address = f"http://localhost:{self.port}"
        for command in (f"turn {PATIENCE}", *self.commands):
            self.tell(command)

    def tell(self, command):
        self.process.stdin.write(command + "\n")
        self.process.stdin.flush()

    def stop(self):
        self.process.terminate()
        self.process.communicate()


class Game:
    def __init__(self, server, width=1280, height=720, is_phone=False):
        self.browser = open_browser(width, height, 2 if is_phone else 1)
        self.browser.set_script_timeout(PATIENCE)
        self.is_phone = is_phone
        self.server = server
        self.open()

    def open(self):
        self.browser.get(self.server.address + "/#testers")
        self.element("#splash.is-over")

    def reload(self):
        self.browser.refresh()
        self.element("#splash.is-over")

    def element(self, selector):
        """Of the page around the game."""
        return WebDriverWait(self.browser, PATIENCE).until(lambda page: page.find_element(By.CSS_SELECTOR, selector))

    def has_fetched(self, name):
        return self.browser.execute_script("""
            return performance.getEntriesByType('resource').some(file => file.name.endsWith(arguments[0]))""", name)

    def objects(self):
        """What is on the screen, each with its place in pixels of the game."""
        text = self.browser.execute_async_script("""
            page.testing.setHierarchy = arguments[0];
            page.swf.testing().getHierarchy();""")
        return list(xml.fromstring(base64.b64decode(text)).iter())

    def find(self, name, objects=None):
        """The topmost object that has this name or text."""
        return next((each for each in reversed(objects or self.objects()) if name in (each.tag, each.get("text"))), None)

    def wait_for(self, name):
        self.wait(lambda: self.find(name) is not None, name)

    def wait(self, is_done, what):
        end = time.monotonic() + PATIENCE
        while not is_done():
            if time.monotonic() > end:
                self.picture(f"missing-{self.browser.name}")
                raise AssertionError(f"There is no {what}")
            time.sleep(0.1)

    def tap(self, name, then):
        """Until the other thing is there: after some taps the game takes no further ones for a moment."""
        next_tap = 0

        def is_done():
            nonlocal next_tap
            objects = self.objects()
            if self.find(then, objects) is not None:
                return True
            found = self.find(name, objects)
            if found is not None and time.monotonic() > next_tap:
                self.press(found)
                next_tap = time.monotonic() + 5
            return False
        self.wait(is_done, f"{then} after {name}")

    def go_back(self, name):
        """By the phone's key, until the thing has gone: what has only begun to show doesn't hear it."""
        next_key = 0

        def is_gone():
            nonlocal next_key
            if self.find(name) is None:
                return True
            if time.monotonic() > next_key:
                self.browser.back()
                next_key = time.monotonic() + 5
            return False
        self.wait(is_gone, f"way back from {name}")

    def press(self, found):
        density = self.browser.execute_script("return devicePixelRatio")
        has_touch = self.is_phone and self.browser.name != "MiniBrowser"
        finger = ActionBuilder(self.browser, PointerInput("touch" if has_touch else "mouse", "finger"), duration=0)
        x, y = (float(found.get(side)) / density for side in ("x", "y"))
        finger.pointer_action.move_to_location(x, y).pointer_down().pointer_up()
        finger.perform()

    def text_of(self, name):
        return self.find(name).get("text") or ""

    def type(self, field, text, then):
        """As keyboards on phones do, which write for the page's own field only."""
        def is_focused():
            self.press(self.find(field))
            return self.browser.find_elements(By.CSS_SELECTOR, ".typing:focus")
        self.wait(is_focused, "keyboard")
        self.browser.switch_to.active_element.send_keys(text)
        self.wait_for(then)

    def picture(self, name):
        PICTURES.mkdir(parents=True, exist_ok=True)
        self.browser.save_screenshot(str(PICTURES / f"{name}.png"))

    def close(self):
        self.browser.quit()
