#!/usr/bin/env python3
"""alike_tunes.py <velkor-sounds>

Requires that the comparison of scores names tunes that a listener would take for one another, and no others.
"""

import subprocess
import sys
import tempfile
from pathlib import Path

TUNE = "flute 0.6  0 0.25  D5 . . E5 F#5 . A5 . . . F#5 . G5 . . F#5 E5 . C#5"
CASES = {
    "the same in G, slower and lower": ("string 0.5  0 0.4  G3 . . A3 B3 . D4 . . . B3 . C4 . . B3 A3 . F#3", True),
    "in D minor": ("flute 0.6  0 0.25  D5 . . E5 F5 . A5 . . . F5 . G5 . . F5 E5 . C#5", True),
    "with an upbeat and a chord": ("organ 0.6  0 0.25  A4 . D4+D5 . . E5 F#5 . A5 . . . F#5 . G5 . . F#5 E5 . D5", True),
    "softer than a tune": ("flute 0.3  0 0.25  D5 . . E5 F#5 . A5 . . . F#5 . G5 . . F#5 E5 . C#5", False),
    "in another rhythm": ("flute 0.6  0 0.25  D5 . E5 . F#5 . A5 . F#5 . G5 . F#5 . E5 . C#5", False),
    "to another melody": ("flute 0.6  0 0.25  D5 . . A4 F#4 . A4 . . . D5 . E5 . . F#5 G5 . E5", False),
}
# A shanty of scales and broken chords, beside effects that are made of the same.
RUNS = ("flute 0.6  0 0.25  D4 F#4 A4 F#4 D4 E4 F#4 G4 A4 B4 A4 G4 F#4 E4 D4",
        "bell 0.6  0 0.1  G5 B5 D6 B5 G5 A5 B5 C6 D6 E6 D6 C6 B5 A5 G5")


def compare(program, first, second):
    with tempfile.TemporaryDirectory() as folder:
        for name, phrase in {"moor": first, "quay": second}.items():
            (Path(folder) / name).mkdir()
            # As editors under Windows write it.
            (Path(folder) / name / "Music.score").write_text(f"loop\t8\n{phrase}\n", "utf-8-sig", newline="\r\n")
        return subprocess.run([program, "compare", folder], capture_output=True, text=True, check=True).stdout


def main(program):
    faults = [f"{name}: {said or 'nothing is said'}" for name, (phrase, is_alike) in CASES.items()
              if ("moor/Music.score" in (said := compare(program, TUNE, phrase))) != is_alike]
    if said := compare(program, *RUNS):
        faults.append(f"scales and broken chords: {said}")
    print("\n".join(faults), end="\n" if faults else "")
    return bool(faults)


sys.exit(main(sys.argv[1]))
