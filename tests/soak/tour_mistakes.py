#!/usr/bin/env python3
"""tour_mistakes.py <velkor-soak> <content folder>

Shuts parts of the game in a copy of the content, and requires that the soak test's tour names each. Run it with the
release build after a change to the tour: ten seconds there are minutes under the sanitizers.
"""

import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

# The file, what it says, what it says then, and what the tour must print.
MISTAKES = [
    ("documents/onboarding/AgeGate.json", '"PassingAge": 18', '"PassingAge": 100', "A new player doesn't reach the lobby"),
    ("documents/player/FeaturesUnlock.json", '"OwlHours", "LevelMin": 1, "LevelMax": 9999',
     '"OwlHours", "LevelMin": 1, "LevelMax": 4', "OwlHours doesn't open at level 100"),
    ("documents/belfry/BelfryEvents.lua", "Ombr.Sleep(650)", "Ombr.Sleep(400000)", "Belfry: the spin Ropes doesn't end"),
    ("documents/campaigns/TessivarEvents.json", '"CountCondition": { "Max": 0 }', '"CountCondition": { "Min": 1 }',
     "nobody ever gets Welcome"),
    ("documents/overlays/OfferWidget.json", '"TargetValue": { "x": 1, "y": 1', '"TargetValue": { "x": 0, "y": 0',
     "OfferWidget/Widget/Offer has no size"),
    ("rules/Saga.json", '"Type": "Spin", "Goal": 5 }', '"Type": "Win", "Goal": 15 }', "the challenge d1 of z1_n1 is won in"),
    ("rules/Store.json", '"FoxFire": 3', '"FoxFire": 1', "promises 3 FoxFire and gives 1"),
    ("rules/Quests.json", '"1.00:00:00"', '"00:00:01"', "the Duration is too short"),
    ("rules/Slots/MoonWheel.json", '"Chance": 0.035', '"Chance": 0', "the bonus game Carousel is never won"),
    ("rules/Slots/Belfry.json", '"Spins": [0, 0, 6]', '"Spins": [0, 0, 0]', "Belfry.json: free spins are never won"),
    ("rules/Dice.json", '"Price": 1,', '"Price": 100000,', "Nothing can be played in LuckyDice"),
    ("parts/Slots/Common/PayTable.json", '"Duration": 160', '"Duration": 160000000', "PayTable stays open"),
    ("rules/Letters.json", '"Level": 20', '"Level": 200', "nobody gets the letter Level20"),
]


def main(program, content):
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy)
        for file, old, new, _ in MISTAKES:
            text = (copy / file).read_text()
            assert old in text, f"{file} doesn't say {old}"
            (copy / file).write_text(text.replace(old, new))
        output = subprocess.run([program, "--tour", "--content", copy], capture_output=True, text=True).stdout
    missing = [expected for *_, expected in MISTAKES if expected not in output]
    print(output, *(f"The tour should say: {expected}" for expected in missing), sep="\n")
    return bool(missing)


sys.exit(main(*sys.argv[1:]))
