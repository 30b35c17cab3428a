#!/usr/bin/env python3
"""Two games meet on one server: play/steps/host invites, and play/steps/guest comes. It is told the build's folder."""

import re
import subprocess
import sys
import tempfile
from pathlib import Path

BUILD = Path(sys.argv[1]).resolve()
STEPS = Path(__file__).resolve().parent / "play/steps"
# Nobody is hurried on a busy machine, and nobody else takes the invitation.
COMMANDS = ("turn 600", "guests off", "offers off",
            *(f"switch {feature} off" for feature in ("welcome", "sales", "tutorials", "achievements")))
running = []


def start(program, *arguments):
    running.append(subprocess.Popen([BUILD / program, *arguments], stdin=subprocess.PIPE, stdout=subprocess.PIPE,
                                    text=True))
    return running[-1]


def play(script, *words):
    return start("drive", "--host", url, "--pictures", BUILD / "pictures", STEPS / script, *words)


def invitation():
    for line in host.stdout:
        if code := re.search(r'"MatchingInviteCode": {"Value":"(\d+)"', line):
            return code[1]
    sys.exit("Nobody has been invited.")


with tempfile.TemporaryDirectory() as folder:
    try:
        server = start("pipvale-server", "--data", folder)
        url = server.stdout.readline().strip()
        print(*COMMANDS, sep="\n", file=server.stdin, flush=True)
        host = play("host")
        guest = play("guest", invitation())
        sys.exit(guest.wait() or host.wait())
    finally:
        for process in running:
            process.kill()
            process.wait()
