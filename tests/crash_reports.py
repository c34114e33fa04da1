#!/usr/bin/env python3
"""tests/crash_reports.py <game> <server>: lets a real game crash in several ways, starts it again after each, and looks
for the report at the server."""

import os
import re
import signal
import subprocess
import sys
import tempfile
import time
from pathlib import Path

# The signal that the game must end by, and what its report must say beside the release and the log.
CRASHES = {
    "signal": (signal.SIGSEGV, "crash::WriteToNothing()", "velkor::FrameLoop::RunInRealTime(", " main\n"),
    "signal in a thread": (signal.SIGSEGV, "crash::WriteToNothing()"),
    "overflow": (signal.SIGSEGV, "crash::Overflow(int)"),
    "error": (signal.SIGABRT, "CRASH: thrown for", "crash::Throw()"),
    "error in a thread": (signal.SIGABRT, "CRASH: thrown for", "crash::Throw()"),
    "memory": (signal.SIGABRT, "Out of memory", "crash::FillMemory()"),
}
HANGS = 300  # seconds

game, server = sys.argv[1:]
release = subprocess.run([game, "--version"], check=True, capture_output=True, text=True).stdout.strip()
faults = []
with tempfile.TemporaryDirectory() as folder:
    folder = Path(folder)
    library, profile, reports = folder / "crash.so", folder / "profile", folder / "data/crash-reports"
    subprocess.run(["clang++-19", "-std=c++20", "-shared", "-fPIC", "-w", Path(__file__).with_suffix(".cpp"), "-o", library],
                   check=True)  # fmt: skip
    host = subprocess.Popen([server, "--port", "0", "--data", folder / "data"], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL,
                            text=True)  # fmt: skip
    try:
        play = [game, "--headless", "--profile", profile, "--server", host.stdout.readline().split()[-1]]
        subprocess.run([*play, "--quit-at-home"], check=True, capture_output=True)
        secrets = re.findall(r'"([^"]{8,})"(?! *:)', (profile / "credentials.json").read_text())
        for kind, (number, *expected) in CRASHES.items():
            before = set(reports.glob("*"))
            crashed = subprocess.run(play, env=os.environ | {"LD_PRELOAD": str(library), "CRASH": kind}, capture_output=True,
                                     text=True, errors="replace", timeout=HANGS)  # fmt: skip
            if crashed.returncode != -number:
                faults.append(f"{kind}: the game ended with {crashed.returncode}, not by {number.name}")
            again = subprocess.Popen(play, stderr=subprocess.DEVNULL)
            deadline = time.monotonic() + HANGS
            while list(profile.glob("crash-*")) and time.monotonic() < deadline:
                time.sleep(0.05)
            again.terminate()
            if again.wait(HANGS):
                faults.append(f"{kind}: the next start ended with {again.returncode}")
            new = set(reports.glob("*")) - before
            if len(new) != 1:
                faults.append(f"{kind}: {len(new)} reports have arrived")
                continue
            report = new.pop().read_text()
            missing = [text for text in (release, *expected, "NETWORK: [SERVER RESPONSE SUCCESS]") if text not in report]
            told = [text for text in (*secrets, "anna@example.org") if text in report]
            if missing or told:
                faults.append(f"{kind}: the report lacks {missing} and tells {told}:\n{report}")
    finally:
        host.terminate()
if faults:
    sys.exit("\n".join(faults))
print(f"The reports of {len(CRASHES)} crashes have arrived.")
