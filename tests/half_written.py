#!/usr/bin/env python3
"""half_written.py <velkor-content> <content folder> <build folder> [<rounds> [<first round>]]

Damages a file of each kind in copies of the content, at any place, as if somebody were still writing it. The check must
end, and name each file that can't be read with its line. The same round damages the same places.
"""

import json
import os
import random
import re
import shutil
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

KINDS = ["documents/**/*.json", "documents/**/*.lua", "parts/**/*.json", "texts/*.json", "rules/**/*.json",
         "bundles/*.json", "editions/*.json", "*.json", "resources/**/*.json", "resources/**/*.template",
         "resources/**/*.animation", "resources/**/*.font", "resources/**/*.material"]
SECONDS = 1800  # only ends a hang: a slow machine may take minutes


def cut(text, random):
    return text[:random.randrange(len(text))]


def drop_sign(text, random):
    place = random.choice([match.start() for match in re.finditer(r'[]{}",:[]', text)])
    return text[:place] + text[place + 1:]


def add_sign(text, random):
    place = random.randrange(len(text))
    return text[:place] + random.choice('{}[]",:') + text[place:]


def change_kind(text, random):
    """Of a value, so that the file can still be read."""
    values = list(re.finditer(r'(?<=: )("[^"]*"|[-0-9.]+|true|false)(?=[,\s}])', text))
    match = random.choice(values) if values else re.match("", text)
    return text[:match.start()] + random.choice(["0", '""', "[]", "{}", "null", "[{}]", "-1e9", "999999999"]) + text[match.end():]


def open_script(text, random):
    ending = random.choice(["function EVENT_Half", "local x = ", "Ombr.PlaySound(", 'x = "', "if x then", "--[["])
    return cut(text, random) + "\n" + ending


def can_be_read(file, text):
    if file.suffix == ".lua":
        return False
    try:
        json.loads(text)
        return True
    except ValueError:
        return False


def find_faults(round, program, content, build):
    chance = random.Random(round)
    is_readable = round % 2 == 0  # then the check looks further
    unreadable = []
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy, copy_function=os.symlink)
        for kind in KINDS:
            file = chance.choice(sorted(path for path in copy.glob(kind) if path.exists()))
            if is_readable and file.suffix == ".lua":
                continue
            damage = (change_kind if is_readable else open_script if file.suffix == ".lua" else
                      chance.choice([cut, drop_sign, add_sign, change_kind]))
            text = damage(file.read_text(), chance)
            file.unlink()
            file.write_text(text)
            if not can_be_read(file, text):
                unreadable.append(str(file.relative_to(copy)))
        try:
            result = subprocess.run([program, copy, build], capture_output=True, text=True, timeout=SECONDS)
        except subprocess.TimeoutExpired:
            return [f"round {round}: the check doesn't end"]
    lines = result.stdout.splitlines()
    if not lines or not re.fullmatch(r"\d+ mistakes?", lines[-1]):
        return [f"round {round}: the check ends with status {result.returncode}: {result.stderr[-1000:]}"]
    return [f"round {round}: {file} isn't named with its line" for file in unreadable
            if not any(re.match(re.escape(file) + r": (.*\bline |\w+:)\d+", line) for line in lines)]


def main(program, content, build, rounds=4, first=1):
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        faults = sum(pool.map(lambda round: find_faults(round, program, content, build),
                              range(int(first), int(first) + int(rounds))), [])
    print("\n".join(faults + [f"{len(faults)} faults"]))
    return bool(faults)


sys.exit(main(*map(os.path.abspath, sys.argv[1:4]), *sys.argv[4:]))
