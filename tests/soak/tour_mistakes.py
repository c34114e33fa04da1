#!/usr/bin/env python3
"""tour_mistakes.py <velkor-soak> <content folder>

Shuts a part of the game in a copy of the content, and requires that the soak test's tour names it; then the next. Run it
with the release build after a change to the tour: minutes there are hours under the sanitizers.
"""

import shutil
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

# The file, what it says, what it says then, and what the tour must print.
MISTAKES = [
    ("documents/onboarding/AgeGate.json", '"PassingAge": 18', '"PassingAge": 100', "A new player doesn't reach the lobby"),
    ("documents/player/FeaturesUnlock.json", '"OwlHours", "LevelMin": 1, "LevelMax": 9999',
     '"OwlHours", "LevelMin": 1, "LevelMax": 4', "OwlHours/Card does nothing"),
    ("documents/belfry/BelfryEvents.lua", "Ombr.Sleep(650)", "Ombr.Sleep(400000)", "Belfry: the spin Ropes doesn't end"),
    ("documents/campaigns/TessivarEvents.json", '"CountCondition": { "Max": 0 }', '"CountCondition": { "Min": 1 }',
     "nobody ever gets triggeredaward/Welcome"),
    ("documents/store/OfferDialog.json", '"Frame/Body/Offer/Buy"', '"Frame/Body/Offer/Picture"',
     "Offer/Buy does nothing"),
    ("documents/collections/CollectionBookDialog.json", "CloseCurrentDialog", "None", "CollectionBookDialog stays open"),
    ("documents/hud/HudMeta.json", "[-76, -64, -200]", "[-76, 200, -200]", "MenuButton is off the screen"),
    ("documents/hud/HudMeta.json", "[80, -184, -200]", "[-200, -184, -200]", "There is no way back from"),
    ("documents/saga/SagaMapClient.json", '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 2000',
     '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 200', "z1_n1: the map's stop can't be tapped"),
    ("resources/Hud/MainMenu.template", '"Name": "Settings",', '"Name": "Settings", "Scale": 0.001,',
     "ui/Settings has no size"),
    ("resources/FoxHollow/Board.template", '"Chests", "Active": false, "Position": [0, 0',
     '"Chests", "Active": false, "Position": [0, -1500', "LanternMoor: the spin FoxHollow doesn't end"),
    ("resources/InboxRow.template", '"Position": [420, 0, -2]', '"Position": [4200, 0, -2]', "what is in a letter"),
    ("resources/Overlays/HourlyBonus.template", "[330, 144, 0]", "[0, 0, 0]", "nobody ever gets hourlybonus/collect"),
    ("rules/Levels.json", '"PointsPerCredit": 0.01', '"PointsPerCredit": 0.00000001', "nobody reaches level"),
    ("rules/LoyaltyMeter.json", '"SpinsPerCoin": 16', '"SpinsPerCoin": 160000', "don't fill the bar"),
    ("rules/TriggeredAwards.json", '"MostBets": 5', '"MostBets": 0.01', "isn't helped out"),
    ("rules/Rewards.json", '"Cost": ', '"Cost": 1000000', "nobody ever gets rewards/v2/purchase"),
    ("rules/Saga.json", '"Type": "Spin", "Goal": 5 }', '"Type": "Win", "Goal": 15 }', "the challenge d1 of z1_n1 is won in"),
    ("rules/Store.json", '"FoxFire": 3', '"FoxFire": 1', "promises 3 FoxFire and gives 1"),
    ("rules/Quests.json", '"1.00:00:00"', '"00:00:01"', "nobody reaches the last of its Milestones"),
    ("rules/Slots/MoonWheel.json", '"Chance": 0.035', '"Chance": 0', "the bonus game Carousel is never won"),
    ("rules/Dice.json", '"Price": 1,', '"Price": 100000,', "Nothing can be played in LuckyDice"),
    ("parts/Slots/Common/PayTable.json", '"Duration": 160', '"Duration": 160000000', "PayTable stays open"),
]


def find(program, content, mistake):
    """What is missing in the tour's output, with that."""
    file, old, new, expected = mistake
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy)
        text = (copy / file).read_text()
        assert old in text, f"{file} doesn't say {old}"
        (copy / file).write_text(text.replace(old, new))
        output = subprocess.run([program, "--tour", "--content", copy], capture_output=True, text=True).stdout
        return "" if expected in output else f"{file}: the tour should say: {expected}\n{output}"


def main(program, content):
    with ThreadPoolExecutor(4) as threads:
        missing = [*filter(None, threads.map(lambda mistake: find(program, content, mistake), MISTAKES))]
    print(*missing, f"{len(MISTAKES) - len(missing)} of {len(MISTAKES)} mistakes were named.", sep="\n")
    return bool(missing)


sys.exit(main(*sys.argv[1:]))
