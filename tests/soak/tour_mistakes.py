#!/usr/bin/env python3
"""tour_mistakes.py <velkor-soak> <content folder>

Shuts parts of the game in copies of the content, and requires that the soak test's tour names each. A run has all those
that don't hide each other. What is only unusual it must let pass. This takes as long as several tours, so use the
release build.
"""

import json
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
        ("rules/Levels.json", '"Level": 115 }', '"Level": 115 }, { "Multiplier": 35000000, "Level": 130 }',
         "BetTiers: no machine has 35000000"),
        ("rules/LoyaltyMeter.json", '"SpinsPerCoin": 16', '"SpinsPerCoin": 160000', "don't fill the bar"),
        ("rules/Saga.json", '"Type": "Spin", "Goal": 5 }', '"Type": "Win", "Goal": 15 }', "the challenge d1 of z1_n1 is won in"),
        ("rules/Quests.json", '"6.12:00:00"', '"00:00:01"', "Milestones: nobody reaches the last"),
        ("rules/Slots/MoonWheel.json", '"Chance": 0.035', '"Chance": 0', "Carousel: the bonus game is never won"),
        ("rules/Slots/OwlHours.json", '"LeastBetMultiplier": 50', '"LeastBetMultiplier": 50000000',
         "Jackpots.MoonPot.LeastBetMultiplier"),
        ("rules/Dice.json", '"Price": 1,', '"Price": 100000,', "Nothing can be played in LuckyDice"),
        ("documents/onboarding/TutorialSurvey.json", '"SpinNumber": 1', '"SpinNumber": 1000',
         "documents/onboarding/TutorialSurvey.json: Steps"),
        ("documents/player/FeaturesUnlock.json", '"OwlHours", "LevelMin": 1, "LevelMax": 9999',
         '"OwlHours", "LevelMin": 1, "LevelMax": 4', "OwlHours is locked at level 150"),
        ("documents/hud/HudMeta.json", "[-76, -64, -200]", "[-76, 200, -200]", ") is off the screen"),
    ],
    [
        ("documents/belfry/BelfryEvents.lua", "Ombr.Sleep(650)", "Ombr.Sleep(400000)",
         "Belfry.json): the spin Ropes"),
        ("documents/campaigns/TessivarEvents.json", '"CountCondition": { "Max": 0 }', '"CountCondition": { "Min": 1 }',
         "nobody ever gets triggeredaward/Welcome (documents/campaigns/TessivarEvents"),
        ("documents/store/OfferDialog.json", '"Frame/Body/Offer/Buy"', '"Frame/Body/Offer/Picture"',
         "OfferDialog/Element/Frame/Body/Offer/Buy"),
        ("resources/InboxRow.template", '"Position": [420, 0, -2]', '"Position": [4200, 0, -2]', "what is in a letter"),
        ("parts/Slots/LanternMoor/Reels.json", '"Method": "ReelsDropIn"', '"Method": "Log", "MethodParams": { "Text": "" }',
         "LanternMoor.json): At rest, "),
        ("parts/Slots/MoonWheel/Events.json", '"Targets": ["Name", "Cabinet/Ride"], "Active": false',
         '"Target": "reels", "Active": false',
         "MoonWheel.json): At rest, "),
        ("resources/Boosters/Timer.template", '"SortingOrder": 16', '"SortingOrder": 14',
         "is covered by Widget/Running/FoxFire/Gain"),
        ("resources/PedlarsCart/Wagon.template", '"PedlarsCart/Wagon", "SortingLayer": "Background"',
         '"PedlarsCart/Wagon", "SortingLayer": "Foreground"', "is behind Body"),
        ("rules/Draws/MoorMachine.json", '"Premium", "Amount": ', '"Premium", "Amount": 300000', "rules/Draws/MoorMachine.json: nobody ever gets"),
        ("rules/TriggeredAwards.json", '"MostBets": 5', '"MostBets": 0.01', "isn't helped out"),
        ("rules/Rewards.json", '"Cost": ', '"Cost": 1000000', "nobody ever gets rewards/v2/purchase"),
        ("documents/store/PurchasePricingPackages.json", '"Value": 1.99', '"Value": 0', 'says "$0.00"'),
        ("documents/punch_cards/PunchCardsDialog.json", '"PellaqDialog"', '"CollectionDialog"',
         "InitParamsCreator CollectionDialog"),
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
         '"Chests", "Active": false, "Position": [0, -1500', "LanternMoor.json): the spin FoxHollow"),
    ],
    [
        ("documents/campaigns/TessivarEvents.json", '"Conditions": {',
         '"Conditions": { "NextYear": { "DateTimeConditions": [{ "Min": "2025-03-01T00:00:00" }] },',
         "documents/campaigns/TessivarEvents.json: Campaigns.LowPremium: there is no way back"),
        ("documents/campaigns/TessivarEvents.json", '"Triggers": ["LowPremium"]',
         '"Triggers": ["LobbyDisplayed"], "Conditions": ["NextYear"]', "LowPremiumDialog.json) stays open"),
        ("documents/store/LowPremiumDialog.json", "CloseCurrentDialog", "CleanDialogQueue", "LowPremiumDialog"),
        ("resources/Store/LowGems.template", '"STORE/LOW_GEMS_TEXT"', '"STORE/BONUS"',
         "STORE/BONUS (resources/Store/LowGems.template) says"),
        ("resources/Store/LowGems.template", '"LocalizedText": { "Key": "STORE/LOW_GEMS_TITLE" }',
         '"Text": { "Text": "×0" }', 'says "×0"'),
        ("resources/Store/LowGems.template", '"Name": "NP-messageText", "Components": {',
         '"Name": "NP-messageText", "Components": { "Text": { "SortingLayer": "Default" },',
         "NP-messageText (resources/Store/LowGems.template) is covered by"),
        ("resources/Store/LowGems.template", '"Name": "Image",', '"Name": "Image", "Position": [-212, -270, -8],',
         "Ok (resources/Store/LowGems.template) is covered by Element/Frame/Body/Image"),
    ],
    [
        ("documents/campaigns/TessivarEvents.json", '["AskForWelcomeGift", "CountWelcome"]', '["OfferGems"]',
         "Campaigns.WelcomeGift: it comes at each visit of the lobby"),
        ("documents/campaigns/TessivarEvents.json", '"Enabled": true, "Triggers": ["LowPremium"]',
         '"Enabled": false, "Triggers": ["LobbyDisplayed"]',
         "Campaigns.LowPremium: it comes at each visit of the lobby"),
    ],
]

# Gifts for others than the tour's player, which are all right.
UNUSUAL = {
    "Off": (False, {}),
    "NextYear": (True, {"DateTimeConditions": [{"Min": "2025-03-01T00:00:00", "Max": "2025-03-31T23:59:59"}]}),
    "Payers": (True, {"IsMonetizer": {"Value": True}, "EventDayPassedCountConditions": [
        {"EventId": "SuccessfullyPurchased", "CountCondition": {"Min": 7}}]}),
    "Beginners": (True, {"PlayerLevelCondition": {"Min": 12, "Max": 14}}),
}


def add_unusual(content, name, is_enabled, conditions, edition=""):
    """A campaign that gives each player one gift."""
    awards = content / "rules/TriggeredAwards.json"
    awards.write_text(json.dumps({**json.loads(awards.read_text()), name: {"Prize": {"Premium": 3}}}))
    once = {"OccurrenceCountConditions": [{"OccurrenceId": name, "CountCondition": {"Max": 0}}]}
    folder = content / "documents" / name
    folder.mkdir()
    (folder / f"TessivarEvents{edition}.json").write_text(json.dumps({
        "Conditions": {name: {**conditions, **once}},
        "Actions": {f"Give{name}": {"System": "TriggeredOffer", "ActionId": name},
                    f"Count{name}": {"System": "Tessivar", "SystemType": "CountOccurrence", "ActionId": name}},
        "Campaigns": {name: {"Enabled": is_enabled, "Triggers": ["LobbyDisplayed"], "Conditions": [name],
                             "Actions": [f"Give{name}", f"Count{name}"]}}}))


def play_unusual(program, content):
    """What the tour says, if anything is wrong."""
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy, ignore=shutil.ignore_patterns(".*"))
        for name, (is_enabled, conditions) in UNUSUAL.items():
            add_unusual(copy, name, is_enabled, conditions)
        add_unusual(copy, "Social", True, {}, ".social")
        tour = subprocess.run([program, "--tour", "--content", copy], stdout=subprocess.PIPE, text=True)
    return ["The tour should let this pass:\n", tour.stdout] if tour.returncode else []


def find(program, content, mistakes):
    """What is missing in the tour's output, with those. The tour ends as soon as it has said everything."""
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy, ignore=shutil.ignore_patterns(".*"))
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
        unusual = threads.submit(play_unusual, program, content)
        missing = sum(threads.map(lambda mistakes: find(program, content, mistakes), RUNS), unusual.result())
    print(*missing, sep="")
    return bool(missing)


sys.exit(main(*sys.argv[1:]))
