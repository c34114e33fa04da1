#!/usr/bin/env python3
"""tour_mistakes.py <velkor-soak> <content folder> [<number of the run>]

Shuts parts of the game in copies of the content, and requires that the soak test's tour names each. A run has all those
that don't hide each other.
"""

import shutil
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

# The file, what it says, what it says then, and what a line of the tour must say.
RUNS = [
    [
        ("documents/onboarding/TutorialSurvey.json", '"SpinNumber": 1', '"SpinNumber": 1000',
         "documents/onboarding/TutorialSurvey.json: Steps"),
        ("documents/player/FeaturesUnlock.json", '"OwlHours", "LevelMin": 1, "LevelMax": 9999',
         '"OwlHours", "LevelMin": 1, "LevelMax": 4', "OwlHours/Card"),
        ("documents/belfry/BelfryEvents.lua", "Ombr.Sleep(650)", "Ombr.Sleep(400000)",
         "Belfry: the spin Ropes doesn't end"),
        ("documents/campaigns/TessivarEvents.json", '"CountCondition": { "Max": 0 }', '"CountCondition": { "Min": 1 }',
         "nobody ever gets triggeredaward/Welcome (documents/campaigns/TessivarEvents"),
        ("documents/store/OfferDialog.json", '"Frame/Body/Offer/Buy"', '"Frame/Body/Offer/Picture"',
         "Offer/Buy does nothing"),
        ("documents/hud/HudMeta.json", "[-76, -64, -200]", "[-76, 200, -200]", "MenuButton is off the screen"),
        ("documents/saga/SagaMapClient.json", '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 2000',
         '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 200', "z1_n1: the map's stop can't be tapped"),
        ("resources/Hud/MainMenu.template", '"Name": "Settings",', '"Name": "Settings", "Scale": 0.001,',
         "ui/Settings (resources/Hud/MainMenu.template) has no size"),
        ("resources/InboxRow.template", '"Position": [420, 0, -2]', '"Position": [4200, 0, -2]', "what is in a letter"),
        ("resources/Overlays/HourlyBonus.template", "[330, 144, 0]", "[0, 0, 0]", "nobody ever gets hourlybonus/collect"),
        ("parts/Slots/LanternMoor/Reels.json", '"Method": "ReelsDropIn"', '"Method": "Log", "MethodParams": { "Text": "" }',
         "LanternMoor.json): the symbol in row 1 of reel 1 isn't shown"),
        ("parts/Slots/MoonWheel/Events.json", '"Target": "Name", "Active": false', '"Target": "reels", "Active": false',
         "MoonWheel.json): the symbol in row 1 of reel 1 isn't shown"),
        ("resources/PedlarsCart/Wagon.template", '"PedlarsCart/Wagon", "SortingLayer": "Background"',
         '"PedlarsCart/Wagon", "SortingLayer": "Foreground"', "is behind Wagon"),
        ("rules/Draws/MoorMachine.json", '"Premium", "Amount": ', '"Premium", "Amount": 300000', "rules/Draws/MoorMachine.json: nobody ever gets"),
        ("rules/Levels.json", '"PointsPerCredit": 0.01', '"PointsPerCredit": 0.00000001', "nobody reaches level"),
        ("rules/LoyaltyMeter.json", '"SpinsPerCoin": 16', '"SpinsPerCoin": 160000', "don't fill the bar"),
        ("rules/TriggeredAwards.json", '"MostBets": 5', '"MostBets": 0.01', "isn't helped out"),
        ("rules/Rewards.json", '"Cost": ', '"Cost": 1000000', "nobody ever gets rewards/v2/purchase"),
        ("rules/Saga.json", '"Type": "Spin", "Goal": 5 }', '"Type": "Win", "Goal": 15 }', "the challenge d1 of z1_n1 is won in"),
        ("rules/Store.json", '"FoxFire": 3', '"FoxFire": 1', "promises 3 FoxFire and gives 1"),
        ("rules/Quests.json", '"1.00:00:00"', '"00:00:01"', "Milestones: nobody reaches the last"),
        ("rules/Slots/MoonWheel.json", '"Chance": 0.035', '"Chance": 0', "Carousel: the bonus game is never won"),
        ("rules/Slots/OwlHours.json", '"LeastBetMultiplier": 50', '"LeastBetMultiplier": 50000000',
         "Jackpots.MoonPot.LeastBetMultiplier"),
        ("rules/Dice.json", '"Price": 1,', '"Price": 100000,', "Nothing can be played in LuckyDice"),
    ],
    [
        ("documents/onboarding/AgeGate.json", '"PassingAge": 18', '"PassingAge": 100',
         "A new player doesn't reach the lobby"),
        ("resources/FoxHollow/Board.template", '"Chests", "Active": false, "Position": [0, 0',
         '"Chests", "Active": false, "Position": [0, -1500', "LanternMoor: the spin FoxHollow doesn't end"),
        ("documents/collections/CollectionBookDialog.json", "CloseCurrentDialog", "None",
         "CollectionBookDialog (documents/collections/CollectionBookDialog.json) stays open"),
        ("documents/hud/HudMeta.json", "[80, -184, -200]", "[-200, -184, -200]", "There is no way back from"),
        ("parts/Slots/Common/PayTable.json", '"Duration": 160', '"Duration": 160000000', "stays open"),
    ],
]


def find(program, content, mistakes):
    """What is missing in the tour's output, with those."""
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy)
        for file, old, new, _ in mistakes:
            text = (copy / file).read_text()
            assert old in text, f"{file} doesn't say {old}"
            (copy / file).write_text(text.replace(old, new))
        output = subprocess.run([program, "--tour", "--content", copy], capture_output=True, text=True).stdout
    missing = [f"{file}: the tour should say: {expected}" for file, _, _, expected in mistakes if expected not in output]
    return missing and [*missing, output]


def main(program, content, *runs):
    runs = [RUNS[int(run)] for run in runs] or RUNS
    with ThreadPoolExecutor() as threads:
        missing = sum(threads.map(lambda mistakes: find(program, content, mistakes), runs), [])
    print(*missing, sep="\n")
    return bool(missing)


sys.exit(main(*sys.argv[1:]))
