"""The engines that players have, each as a Selenium browser: Chromium, Firefox, and WebKit, which all iPhones use."""

import json
import os
import shutil
import socket
import subprocess
import tempfile
from pathlib import Path

from selenium import webdriver
from selenium.webdriver.chrome.service import Service
from selenium.webdriver.support.ui import WebDriverWait


class Marionette:
    """Debian has no driver for Firefox, but Firefox understands the same commands under names of its own."""

    NAMES = {"get": "Navigate", "goBack": "Back", "w3cExecuteScriptAsync": "ExecuteAsyncScript",
             "screenshot": "TakeScreenshot", "actions": "PerformActions", "clickElement": "ElementClick",
             "sendKeysToElement": "ElementSendKeys"}

    def __init__(self, **settings):
        self.folder = tempfile.TemporaryDirectory(ignore_cleanup_errors=True)
        profile = Path(self.folder.name)
        settings |= {"marionette.port": 0, "remote.prefs.recommended": True}
        (profile / "user.js").write_text("".join(
            f"user_pref({json.dumps(name)}, {json.dumps(value)});\n" for name, value in settings.items()))
        self.process = subprocess.Popen(["firefox-esr", "--marionette", "--no-remote", "--profile", profile],
                                        stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        port = WebDriverWait(profile / "MarionetteActivePort", 240).until(
            lambda file: file.exists() and file.read_text())
        self.socket = socket.create_connection(("127.0.0.1", int(port)))
        self.answers = self.socket.makefile("rb")
        self.read()

    def read(self):
        size = b""
        while not size.endswith(b":"):
            size += self.answers.read(1)
        return json.loads(self.answers.read(int(size[:-1])))

    def execute(self, command, values):
        values = {name: value for name, value in values.items() if name != "sessionId"}
        command = self.NAMES.get(command, command.removeprefix("w3c"))
        name = "WebDriver:" + command[0].upper() + command[1:]
        if command == "quit":
            name, values = "Marionette:Quit", {"flags": ["eForceQuit"]}
        if name.endswith("Script"):
            values["sandbox"] = None
        message = json.dumps([0, 1, name, values])
        self.socket.sendall(f"{len(message)}:{message}".encode())
        _, _, error, answer = self.read()
        if error:
            return {"status": 500, "value": json.dumps({"value": error})}
        is_wrapped = isinstance(answer, dict) and "value" in answer
        return answer if is_wrapped or command == "newSession" else {"value": answer}

    def close(self):
        self.answers.close()
        self.socket.close()
        self.process.wait()
        self.folder.cleanup()


def chromium(density):
    options = webdriver.ChromeOptions()
    for argument in ("headless=new", "use-gl=angle", "use-angle=swiftshader", "enable-unsafe-swiftshader",
                     "ignore-gpu-blocklist", "disable-dev-shm-usage", "no-first-run", "disable-sync",
                     "disable-background-networking", "disable-component-update", "hide-scrollbars",
                     f"force-device-scale-factor={density}", *(["no-sandbox"] if os.geteuid() == 0 else [])):
        options.add_argument("--" + argument)
    return webdriver.Chrome(service=Service(shutil.which("chromedriver")), options=options)


def firefox(density):
    settings = {"webgl.force-enabled": True, "layout.css.devPixelsPerPx": str(density)}
    return webdriver.Remote(command_executor=Marionette(**settings), options=webdriver.FirefoxOptions())


def webkit(density):
    os.environ["GDK_SCALE"] = str(density)
    return webdriver.WebKitGTK(service_log_path=os.devnull)


ENGINES = {"chromium": chromium, "firefox": firefox, "webkit": webkit}


def open_browser(width, height, density):
    """The one that PIPVALE_BROWSER names. Firefox and WebKit need a screen, if only that of xvfb-run."""
    browser = ENGINES[os.environ.get("PIPVALE_BROWSER", "chromium")](density)
    # What the window has around the page comes on top.
    outer = browser.get_window_size()
    inner_width, inner_height = browser.execute_script("return [innerWidth, innerHeight]")
    browser.set_window_size(outer["width"] - inner_width + width, outer["height"] - inner_height + height)
    return browser
