#!/usr/bin/env python3
"""tour_mistakes.py <velkor-soak> <content folder>

Shuts parts of the game in copies of the content, and requires that the soak test's tour names each. A run has all those
that don't hide each other. This takes as long as several tours, so use the release build.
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
        ("rules/Levels.json", '"PointsPerCredit": 0.01', '"PointsPerCredit": 0.00000001', "nobody reaches level"),
        ("rules/LoyaltyMeter.json", '"SpinsPerCoin": 16', '"SpinsPerCoin": 160000', "don't fill the bar"),
        ("rules/Saga.json", '"Type": "Spin", "Goal": 5 }', '"Type": "Win", "Goal": 15 }', "the challenge d1 of z1_n1 is won in"),
        ("rules/Quests.json", '"1.00:00:00"', '"00:00:01"', "Milestones: nobody reaches the last"),
        ("rules/Slots/MoonWheel.json", '"Chance": 0.035', '"Chance": 0', "Carousel: the bonus game is never won"),
        ("rules/Slots/OwlHours.json", '"LeastBetMultiplier": 50', '"LeastBetMultiplier": 50000000',
         "Jackpots.MoonPot.LeastBetMultiplier"),
        ("rules/Dice.json", '"Price": 1,', '"Price": 100000,', "Nothing can be played in LuckyDice"),
        ("documents/onboarding/TutorialSurvey.json", '"SpinNumber": 1', '"SpinNumber": 1000',
         "documents/onboarding/TutorialSurvey.json: Steps"),
        ("documents/player/FeaturesUnlock.json", '"OwlHours", "LevelMin": 1, "LevelMax": 9999',
         '"OwlHours", "LevelMin": 1, "LevelMax": 4', "OwlHours is locked at level 100"),
        ("documents/hud/HudMeta.json", "[-76, -64, -200]", "[-76, 200, -200]", ") is off the screen"),
    ],
    [
        ("documents/belfry/BelfryEvents.lua", "Ombr.Sleep(650)", "Ombr.Sleep(400000)",
         "Belfry: the spin Ropes doesn't end"),
        ("documents/campaigns/TessivarEvents.json", '"CountCondition": { "Max": 0 }', '"CountCondition": { "Min": 1 }',
         "nobody ever gets triggeredaward/Welcome (documents/campaigns/TessivarEvents"),
        ("documents/store/OfferDialog.json", '"Frame/Body/Offer/Buy"', '"Frame/Body/Offer/Picture"',
         "OfferDialog/Element/Frame/Body/Offer/Buy"),
        ("resources/InboxRow.template", '"Position": [420, 0, -2]', '"Position": [4200, 0, -2]', "what is in a letter"),
        ("parts/Slots/LanternMoor/Reels.json", '"Method": "ReelsDropIn"', '"Method": "Log", "MethodParams": { "Text": "" }',
         "LanternMoor.json): At rest, "),
        ("parts/Slots/MoonWheel/Events.json", '"Target": "Name", "Active": false', '"Target": "reels", "Active": false',
         "MoonWheel.json): At rest, "),
        ("resources/PedlarsCart/Wagon.template", '"PedlarsCart/Wagon", "SortingLayer": "Background"',
         '"PedlarsCart/Wagon", "SortingLayer": "Foreground"', "is behind Body"),
        ("rules/Draws/MoorMachine.json", '"Premium", "Amount": ', '"Premium", "Amount": 300000', "rules/Draws/MoorMachine.json: nobody ever gets"),
        ("rules/TriggeredAwards.json", '"MostBets": 5', '"MostBets": 0.01', "isn't helped out"),
        ("rules/Rewards.json", '"Cost": ', '"Cost": 1000000', "nobody ever gets rewards/v2/purchase"),
        ("rules/Store.json", '"FoxFire": 3', '"FoxFire": 1', "promises 3 FoxFire and gives 1"),
    ],
    [
        ("documents/onboarding/AgeGate.json", '"PassingAge": 18', '"PassingAge": 100',
         "A new player doesn't reach the lobby"),
        ("documents/hud/HudMeta.json", "[80, -184, -200]", "[-200, -184, -200]", "There is no way back from"),
    ],
    [
        ("parts/Slots/Common/PayTable.json", '"Duration": 160', '"Duration": 160000000',
         "PayTable.json) stays open"),
    ],
    [
        ("documents/saga/SagaMapClient.json", '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 2000',
         '"SagaPageLanternMire", "ZoneWidth": 1920, "ZoneHeight": 200', "z1_n1: the map's stop can't be tapped"),
        ("resources/Hud/MainMenu.template", '"Name": "Settings",', '"Name": "Settings", "Scale": 0.001,',
         "ui/Settings (resources/Hud/MainMenu.template) has no size"),
        ("resources/Overlays/HourlyBonus.template", "[330, 144, 0]", "[0, 0, 0]", "nobody ever gets hourlybonus/collect"),
    ],
    [
        ("documents/collections/CollectionBookDialog.json", "CloseCurrentDialog", "None",
         "CollectionBookDialog (documents/collections/CollectionBookDialog.json) stays open"),
    ],
    [
        ("resources/FoxHollow/Board.template", '"Chests", "Active": false, "Position": [0, 0',
         '"Chests", "Active": false, "Position": [0, -1500', "LanternMoor: the spin FoxHollow doesn't end"),
    ],
]


def find(program, content, mistakes):
    """What is missing in the tour's output, with those. The tour ends as soon as it has said everything."""
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy)
        for file, old, new, _ in mistakes:
            text = (copy / file).read_text()
            assert old in text, f"{file} doesn't say {old}"
            (copy / file).write_text(text.replace(old, new))
        missing = {expected: file for file, _, _, expected in mistakes}
        output = []
        with subprocess.Popen([program, "--tour", "--content", copy], stdout=subprocess.PIPE, text=True) as tour:
            for line in tour.stdout:
                output.append(line)
                missing = {expected: file for expected, file in missing.items() if expected not in line}
                if not missing:
                    tour.kill()
                    return []
    return [f"{file}: the tour should say: {expected}\n" for expected, file in missing.items()] + output


def main(program, content):
    with ThreadPoolExecutor() as threads:
        missing = sum(threads.map(lambda mistakes: find(program, content, mistakes), RUNS), [])
    print(*missing, sep="")
    return bool(missing)


sys.exit(main(*sys.argv[1:]))
