"""Pipvale in a headless browser, with a practice server of its own. It is looked at as testers do: by the list of what
is on the screen."""

import base64
import subprocess
import tempfile
import time
import xml.etree.ElementTree as xml
from pathlib import Path

from selenium import webdriver
from selenium.webdriver.chrome.service import Service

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
        self.address = self.process.stdout.readline().strip()
        self.port = int(self.address.rsplit(":", 1)[1])

    def tell(self, command):
        self.process.stdin.write(command + "\n")
        self.process.stdin.flush()

    def stop(self):
        self.process.terminate()
        self.process.communicate()


class Game:
    def __init__(self, server, width=1280, height=720, is_phone=False):
        options = webdriver.ChromeOptions()
        for argument in ("--headless=new", "--no-sandbox", "--disable-dev-shm-usage", "--use-gl=angle",
                         "--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"):
            options.add_argument(argument)
        options.set_capability("goog:loggingPrefs", {"browser": "ALL"})
        self.browser = webdriver.Chrome(service=Service("/usr/bin/chromedriver"), options=options)
        self.browser.set_script_timeout(20)
        self.is_phone = is_phone
        self.command("Emulation.setDeviceMetricsOverride", width=width, height=height,
                     deviceScaleFactor=2 if is_phone else 1, mobile=is_phone)
        self.command("Emulation.setTouchEmulationEnabled", enabled=is_phone)
        self.server = server
        self.open()

    def open(self):
        self.browser.get(self.server.address + "/#testers")

    def command(self, name, **values):
        return self.browser.execute_cdp_cmd(name, values)

    def objects(self):
        """What is on the screen, each with its place in pixels of the page."""
        text = self.browser.execute_async_script("""
            const done = arguments[0];
            page.testing.setHierarchy = done;
            page.swf.testing().getHierarchy();""")
        return list(xml.fromstring(base64.b64decode(text)).iter()) if text else []

    def find(self, name):
        """The first object that has this name or text."""
        return next((each for each in self.objects() if name in (each.tag, each.get("text"))), None)

    def wait_for(self, name, seconds=30):
        end = time.monotonic() + seconds
        while (found := self.find(name)) is None:
            if time.monotonic() > end:
                self.picture("missing")
                raise AssertionError(f"There is no {name!r}")
            time.sleep(0.2)
        return found

    def tap(self, name, seconds=30):
        found = self.wait_for(name, seconds)
        density = self.browser.execute_script("return devicePixelRatio")
        place = {"x": float(found.get("x")) / density, "y": float(found.get("y")) / density}
        if self.is_phone:
            self.command("Input.dispatchTouchEvent", type="touchStart", touchPoints=[place])
            time.sleep(0.1)
            self.command("Input.dispatchTouchEvent", type="touchEnd", touchPoints=[])
            return
        for kind in ("mouseMoved", "mousePressed", "mouseReleased"):
            self.command("Input.dispatchMouseEvent", type=kind, button="left", clickCount=1, **place)
            time.sleep(0.1)

    def picture(self, name):
        PICTURES.mkdir(parents=True, exist_ok=True)
        self.browser.save_screenshot(str(PICTURES / f"{name}.png"))

    def errors(self):
        return [entry["message"] for entry in self.browser.get_log("browser") if entry["level"] == "SEVERE"]

    def close(self):
        self.browser.quit()
