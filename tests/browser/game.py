"""Pipvale in a headless browser, with a practice server of its own. It is looked at as testers do: by the list of what
is on the screen."""

import base64
import os
import shutil
import subprocess
import tempfile
import time
import xml.etree.ElementTree as xml
from pathlib import Path

from selenium import webdriver
from selenium.webdriver.chrome.service import Service
from selenium.webdriver.common.by import By
from selenium.webdriver.support.ui import WebDriverWait

PROJECT = Path(__file__).resolve().parents[2]
PICTURES = PROJECT / "build-web" / "pictures"


class Server:
    def __init__(self):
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

    def tell(self, command):
        self.process.stdin.write(command + "\n")
        self.process.stdin.flush()

    def stop(self):
        self.process.terminate()
        self.process.communicate()


class Game:
    def __init__(self, server, width=1280, height=720, is_phone=False):
        options = webdriver.ChromeOptions()
        for argument in ("headless=new", "use-gl=angle", "use-angle=swiftshader", "enable-unsafe-swiftshader",
                         "ignore-gpu-blocklist", "disable-dev-shm-usage", "no-first-run", "disable-sync",
                         "disable-background-networking", "disable-component-update",
                         *(["no-sandbox"] if os.geteuid() == 0 else [])):
            options.add_argument("--" + argument)
        self.browser = webdriver.Chrome(service=Service(shutil.which("chromedriver")), options=options)
        self.browser.set_script_timeout(20)
        self.is_phone = is_phone
        self.command("Emulation.setDeviceMetricsOverride", width=width, height=height,
                     deviceScaleFactor=2 if is_phone else 1, mobile=is_phone)
        self.command("Emulation.setTouchEmulationEnabled", enabled=is_phone)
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
        return WebDriverWait(self.browser, 60).until(lambda page: page.find_element(By.CSS_SELECTOR, selector))

    def command(self, name, **values):
        return self.browser.execute_cdp_cmd(name, values)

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
        end = time.monotonic() + 60
        while not is_done():
            if time.monotonic() > end:
                self.picture("missing")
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

    def press(self, found):
        density = self.browser.execute_script("return devicePixelRatio")
        place = {side: float(found.get(side)) / density for side in ("x", "y")}
        if self.is_phone:
            self.command("Input.dispatchTouchEvent", type="touchStart", touchPoints=[place])
            self.command("Input.dispatchTouchEvent", type="touchEnd", touchPoints=[])
            return
        for kind in ("mouseMoved", "mousePressed", "mouseReleased"):
            self.command("Input.dispatchMouseEvent", type=kind, button="left", clickCount=1, **place)

    def type(self, field, text):
        """As keyboards on phones do, which write for the page's own field only."""
        def is_focused():
            self.press(self.find(field))
            return self.browser.find_elements(By.CSS_SELECTOR, ".typing:focus")
        self.wait(is_focused, "keyboard")
        self.command("Input.insertText", text=text)
        self.wait_for(text)

    def picture(self, name):
        PICTURES.mkdir(parents=True, exist_ok=True)
        self.browser.save_screenshot(str(PICTURES / f"{name}.png"))

    def close(self):
        self.browser.quit()
