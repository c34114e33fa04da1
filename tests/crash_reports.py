#!/usr/bin/env python3
"""tests/crash_reports.py <game> <server>: lets a real game crash in several ways, starts it again after each, and looks
for the report at the server."""

import json
import os
import re
import signal
import subprocess
import sys
import tempfile
import time
import urllib.request
from pathlib import Path

# The signal that the game must end by, and what its report must say beside the release and the log.
CRASHES = {
    "signal": (signal.SIGSEGV, "crash::WriteToNothing()", "velkor::FrameLoop::RunInRealTime(", " main\n"),
    "signal in a thread": (signal.SIGSEGV, "crash::WriteToNothing()"),
    "overflow": (signal.SIGSEGV, "crash::Overflow(int)"),
    "error": (signal.SIGABRT, "CRASH: thrown for", "crash::Throw()", " __cxa_throw\n"),
    "error in a thread": (signal.SIGABRT, "CRASH: thrown for", "crash::Throw()"),
    "memory": (signal.SIGABRT, "Out of memory", "crash::FillMemory()"),
}
HANGS = 300  # seconds

game, server = sys.argv[1:]
release = subprocess.run([game, "--version"], check=True, capture_output=True, text=True).stdout.strip()
faults = []


def happens(check, between=lambda: time.sleep(0.05)):
    deadline = time.monotonic() + HANGS
    while not check() and time.monotonic() < deadline:
        between()
    return check()


with tempfile.TemporaryDirectory() as folder:
    folder = Path(folder)
    library, profile, reports = folder / "crash.so", folder / "profile", folder / "data/crash-reports"
    subprocess.run(["clang++-19", "-std=c++20", "-shared", "-fPIC", "-w", Path(__file__).with_suffix(".cpp"), "-o", library],
                   check=True)  # fmt: skip
    printed = folder / "server.log"
    host = subprocess.Popen([server, "--port", "0", "--data", folder / "data"], stdout=printed.open("w"),
                            stderr=subprocess.DEVNULL)  # fmt: skip
    try:
        happens(lambda: "\n" in printed.read_text())
        address = printed.read_text().splitlines()[0].split()[-1]
        show = [game, "--profile", profile, "--server", address]
        play = [*show, "--headless"]

        def crash(command, kind=""):
            return subprocess.run(command, env=os.environ | {"LD_PRELOAD": str(library), "CRASH": kind}, capture_output=True,
                                  timeout=HANGS).returncode  # fmt: skip

        def start():
            subprocess.run([*play, "--quit-at-home"], check=True, capture_output=True)

        start()
        secrets = re.findall(r'"([^"]{8,})"(?! *:)', (profile / "credentials.json").read_text())
        for kind, (number, *expected) in CRASHES.items():
            before = set(reports.glob("*"))
            if (code := crash(play, kind)) != -number:
                faults.append(f"{kind}: the game ended with {code}, not by {number.name}")
            happens(lambda: not list(profile.glob("crash-*")), start)
            new = set(reports.glob("*")) - before
            if len(new) != 1:
                faults.append(f"{kind}: {len(new)} reports have arrived")
                continue
            report = new.pop().read_text()
            missing = [text for text in (release, *expected, "NETWORK: [SERVER RESPONSE SUCCESS]") if text not in report]
            told = [text for text in (*secrets, "anna@example.org") if text in report]
            if missing or told:
                faults.append(f"{kind}: the report lacks {missing} and tells {told}:\n{report}")

        before = set(reports.glob("*"))
        if not happens(lambda: set(reports.glob("*")) - before, lambda: crash(show)):
            faults.append("No report has arrived from a game that crashes whenever it opens its window")
        happens(lambda: not list(profile.glob("crash-*")), start)

        def answer_with(status):
            trouble = {"Path": "crash-reports", "Trouble": "Status", "Status": status, "Times": 0}
            urllib.request.urlopen(address + "control/behave", b"")
            urllib.request.urlopen(address + "control/misbehave", json.dumps(trouble).encode())

        new, old = profile / "crash-2.txt", profile / "crash-3.txt"  # in the order in which they are sent
        new.write_text("new")
        old.write_text("old")
        os.utime(old, (0, 0))
        answer_with(500)
        if not happens(lambda: not old.exists(), start) or not new.exists():
            faults.append("A server that fails doesn't get a new report again, or gets an old one for ever")
        answer_with(204)
        again = subprocess.Popen(play, stderr=subprocess.DEVNULL)
        if not happens(lambda: not new.exists()):
            faults.append("A report is sent again after status 204")
        again.terminate()
        if again.wait(HANGS):
            faults.append(f"After SIGTERM the game ended with {again.returncode}")

        hung = subprocess.Popen(play, env=os.environ | {"LD_PRELOAD": str(library), "CRASH": "endless loop"}, stderr=subprocess.PIPE)
        any(b"endless loop" in line for line in hung.stderr)  # waits for that
        if not happens(lambda: hung.poll() is not None, lambda: (hung.terminate(), time.sleep(0.2))):
            faults.append("SIGTERM doesn't end a game in an endless loop")
            hung.kill()
    finally:
        host.terminate()
if faults:
    sys.exit("\n".join(faults))
print(f"The reports of {len(CRASHES)} crashes have arrived.")
