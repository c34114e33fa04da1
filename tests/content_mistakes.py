#!/usr/bin/env python3
"""content_mistakes.py <velkor-content> <content folder> <build folder>

Plants mistakes that authors make in copies of the content, and requires that the check names each with its file, its
place and, for a misspelt name, the right one. "{line}" stands for the first line that the mistake changes.
"""

import json
import os
import shutil
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

RULES, MOOR = "rules/Slots/LanternMoor.json", "parts/Slots/LanternMoor/Reels.json"
PICKER, BELFRY = "documents/lantern_moor/FoxHollow.json", "documents/belfry/BelfryEvents.lua"


def swap(old, new):
    def edit(text):
        assert old in text, f"there is no {old}"
        return text.replace(old, new, 1)
    return edit


def change(edit):
    """`edit` changes the JSON."""
    def rewrite(text):
        value = json.loads(text)
        edit(value)
        return json.dumps(value, ensure_ascii=False)
    return rewrite


MISTAKES = {
    # The server's rules.
    "missing bracket in rules": (RULES, swap('"Padding": 2,', '"Padding": [2,'), [RULES, "line "]),
    "unknown key in rules": (RULES, swap("WinMultiplier", "WinMultiplyer"),
                             [RULES, "Mechanisms.FreeSpins.WinMultiplyer", '"WinMultiplier"']),
    "unknown symbol in rules": (RULES, swap('["Q", "Lantern"', '["Q", "Lanten"'), [RULES, "Strips[0]", '"Lantern"']),
    "a strip too few": (RULES, change(lambda rules: rules["Strips"].pop()), [RULES, "Strips", "4 strips", "5 reels"]),
    "mechanisms in the wrong order": (
        "rules/Slots/ToadstoolTumble.json",
        change(lambda rules: rules["Mechanisms"].update(Tumble=rules["Mechanisms"].pop("Tumble"))),
        ["rules/Slots/ToadstoolTumble.json", "Mechanisms.Tumble", "must come before MysterySymbol"]),
    "empty strip in rules": (RULES, change(lambda rules: rules["Strips"][3].clear()), [RULES, "Strips[3]", "empty"]),
    "misspelt mechanism": (RULES, swap('"StickySymbols": {', '"StickySymbol": {'),
                           [RULES, "Mechanisms.StickySymbol", '"StickySymbols"']),
    "unknown key in other rules": ("rules/Store.json", swap("BonusPercent", "BonusPerzent"),
                                   ["rules/Store.json", "Packages.Small.BonusPerzent", '"BonusPercent"']),
    "bet without a tier": ("rules/Slots/OwlHours.json", change(lambda rules: rules["BetMultipliers"].append(77)),
                           ["rules/Slots/OwlHours.json", "BetMultipliers", "77"]),
    "unknown jackpot": ("rules/Slots/OwlHours.json", swap('"OwlPot": {', '"OwlPott": {'),
                        ["rules/Slots/OwlHours.json", "Mechanisms.Jackpots", '"OwlPot"']),
    "a challenge in a machine that is taken off": (
        "documents/player/FeaturesUnlock.json",
        change(lambda unlocks: unlocks.update(SlotGames=[game for game in unlocks["SlotGames"] if game["Key"] != "ToadstoolTumble"])),
        ["rules/Saga.json", "z1_n4_d1.Game", "ToadstoolTumble"]),
    "an outcome that never comes": (RULES, swap('"StickySymbol": [1], "Scatters": [0, 1]', '"StickySymbol": [9], "Scatters": [0, 1]'),
                                    [RULES, "Outcomes.StickyWild", "50,000 spins"]),
    "a win on the first screen": ("parts/Slots/Belfry/Reels.json", swap('"Feather", "Candle", "Bell"', '"Feather", "Bell", "Candle"'),
                                  ["parts/Slots/Belfry/Reels.json", "ReelStrips", "Bell, Wild, Bell"]),
    "unknown first spin": ("rules/Slots/OwlHours.json", swap('["MediumWin", "BigWin"]', '["MediumWin", "BigWinn"]'),
                           ["rules/Slots/OwlHours.json", "FirstSpins[BigWinn]", '"BigWin"']),
    "free spins without end": ("rules/Slots/MoonWheel.json", swap('"RetriggerSpins": [0, 0, 4]', '"RetriggerSpins": [4]'),
                               ["rules/Slots/MoonWheel.json", "free spins never end"]),
    "other lines than the rules": ("parts/Slots/MoonWheel/Wins.json", swap("[1, 1, 1, 1, 1]", "[1, 1, 1, 1, 2]"),
                                   ["parts/Slots/MoonWheel/Wins.json", "Payline", "line 1"]),
    "chance above 1": ("rules/Saga.json", swap('"WildChance": 0.1', '"WildChance": 10'),
                       ["rules/Saga.json", "Challenges.d1.WildChance", "at most 1"]),
    "negative prize": ("rules/PunchCards.json", change(lambda rules: rules["Days"][3]["Prize"].update(Bets=-8)),
                       ["rules/PunchCards.json", "Days[3].Prize.Bets", "at least 0"]),
    "day without a gift": ("rules/PunchCards.json", change(lambda rules: rules["Days"][2].update(Prize={"Bets": 0})),
                           ["rules/PunchCards.json", "Days[2].Prize", "empty"]),
    "letter without a gift": ("rules/Letters.json", change(lambda letters: letters[3].update(Prize={})),
                              ["rules/Letters.json", "[3].Prize", "empty"]),
    "collection without an award": ("rules/Collections.json", change(lambda rules: rules["Collections"][0].update(Award=[])),
                                    ["rules/Collections.json", "Collections[0].Award", "empty"]),
    "reward twice": ("rules/Rewards.json", swap('"RewardId": 2', '"RewardId": 1'),
                     ["rules/Rewards.json", "Rewards[1]", 'more than one reward "1"']),
    "milestones that fall": ("rules/Quests.json", change(lambda rules: rules["Milestones"][2].update(Points=1)),
                             ["rules/Quests.json", "Milestones[2].Points", "above "]),
    "the same entry twice": ("rules/Collections.json", swap('"Owl", "Bell"', '"Owl", "Owl"'),
                             ["rules/Collections.json", "Collectibles[2]", "twice"]),
    "reel that isn't there": (RULES, swap('"Reels": [2, 3, 4]', '"Reels": [2, 3, 5]'),
                              [RULES, "StickySymbols.Reels", "0 to 4"]),
    "too few pays": ("rules/Slots/OwlHours.json", change(lambda rules: rules["Pays"]["Mouse"].pop()),
                     ["rules/Slots/OwlHours.json", "Pays.Mouse", "4 pays"]),
    "pay model without its module": ("rules/Slots/Belfry.json", swap('"PayModel": "Lines"', '"PayModel": "Ways"'),
                                     ["belfry/GameManifest.json", "BindingModules", '"ways"']),
    "mechanism that nothing shows": (RULES, swap('"Accumulator": {', '"RandomWilds": { "Counts": [1] }, "Accumulator": {'),
                                     ["lantern_moor/LanternMoor.json", "EventSequences", "RandomWilds", "RandomSymbolStart"]),
    "symbol on no strip": ("rules/Slots/Belfry.json", swap('["Bell", "Mouse"', '["Moth", "Bell", "Mouse"'),
                           ["rules/Slots/Belfry.json", "Symbols", '"Moth" never appears']),
    "prize that the bonus game can't show": ("rules/Slots/OwlHours.json", swap('"Id": 12,', '"Id": 13,'),
                                             ["rules/Slots/OwlHours.json", "NightMail", "no choice 13"]),
    "symbols of a quest that never come": (
        "rules/Quests.json", change(lambda rules: rules.update(SymbolChances=[0, 0, 0])),
        ["rules/Quests.json", "SymbolChances", "no spin"]),
    "unknown game of a quest": ("rules/Quests.json", swap('"OwlHours"', '"OwlHour"'),
                                ["rules/Quests.json", "Games[1]", '"OwlHours"']),
    "quest for every game": (
        "documents/quests/QuestsClientMeta.json", change(lambda quests: quests["QuestDefinitions"][0].pop("Games")),
        ["QuestsClientMeta.json", "QuestDefinitions[WispTrail].Games", "OwlHours, ToadstoolTumble differs from"]),
    "unlock that no level reaches": ("documents/player/FeaturesUnlock.json",
                                     change(lambda unlocks: unlocks["SlotGames"][-1].update(LevelMin=400)),
                                     ["FeaturesUnlock.json", "SlotGames[Belfry].LevelMin", "400"]),
    "machine without a last level": (
        "documents/player/FeaturesUnlock.json", swap('"OwlHours", "LevelMin": 1, "LevelMax": 9999', '"OwlHours", "LevelMin": 1'),
        ["FeaturesUnlock.json", "SlotGames[OwlHours].LevelMax", "never opens"]),
    "dice that nothing unlocks": (
        "documents/player/FeaturesUnlock.json", swap('"LuckyDice", "LevelMin"', '"LukyDice", "LevelMin"'),
        ["FeaturesUnlock.json", "SlotGames", "nothing unlocks the machine LuckyDice"]),
    "capsules with the last level 0": (
        "documents/curio_cabinet/FeaturesUnlock.partner.json", swap("9999", "0"),
        ["FeaturesUnlock.partner.json", "MetaFeatures[Gacha].LevelMax", "never opens"]),
    "boosters without a last level": (
        "documents/boosters/FeaturesUnlock.json", swap(', "LevelMax": 9999', ""),
        ["boosters/FeaturesUnlock.json", "MetaFeatures[BoostInventory].LevelMax", "never opens"]),
    "rules of another name than the machine": (
        "documents/belfry/GameManifest.json", swap('"Id": "Belfry"', '"Id": "Tower"'),
        ["belfry/GameManifest.json", "GameConfigs[Tower].Id", "rules/Slots/Tower.json"]),
    "prepared spins of another name than the machine": (
        "documents/pedlars_cart/GameManifest.json", swap('"Id": "PedlarsCart"', '"Id": "Cart"'),
        ["pedlars_cart/GameManifest.json", "GameConfigs[Cart].Id", "resources/Data/CartSlots_State.json"]),
    "other chances than the rules": ("rules/Draws/WaresMachine.json", swap('"Weight": 1', '"Weight": 9'),
                                     ["EducationDialog-Gacha.json", "Args[2]", "rules/Draws/WaresMachine.json"]),
    "draw that costs nothing": ("rules/Draws/OwlInkPack.json", swap('"Amount": 5', '"Amount": 0'),
                                ["rules/Draws/OwlInkPack.json", "CostTiers.Standard.Amount", "above 0"]),
    "three capsules for more than three single ones": (
        "rules/Draws/NestMachine.json", swap('"Amount": 8', '"Amount": 10'),
        ["rules/Draws/NestMachine.json", "CostTiers.Triple.Amount", "more than 3 times Single"]),
    "own document with another price": (
        "documents/boosters/GachaCostTiers.json", lambda _: json.dumps({"GachaCostTiers": [
            {"GachaId": "OwlInkPack", "CostTiers": [{"CostTierId": "Standard", "DrawCount": 1,
                                                     "Currencies": [{"CurrencyType": "Premium", "Amount": 4}]}]}]}),
        ["GachaCostTiers.json", "GachaCostTiers[OwlInkPack]", "4 differs from 5 in rules/Draws/OwlInkPack.json"]),
    "own document with another currency": (
        "documents/boosters/GachaCostTiers.json", lambda _: json.dumps({"GachaCostTiers": [
            {"GachaId": "OwlInkPack", "CostTiers": [{"CostTierId": "Standard", "Currencies": [{"CurrencyType": "Loyalty"}]}]}]}),
        ["GachaCostTiers.json", "GachaCostTiers[OwlInkPack]", "Loyalty differs from Premium in rules/Draws/OwlInkPack.json"]),
    "own document with another goal": (
        "documents/saga/SagaChallengesLanternMire.json", lambda _: json.dumps({"QuestDefinitions": {
            "z1_n1_d1": {"Tasks": [{"TaskId": "t1", "Type": "Spin", "Values": ["7"]}]}}}),
        ["SagaChallengesLanternMire.json", "z1_n1_d1.Tasks[t1].Values", "7 differs from 5 in rules/Saga.json"]),
    "tumbles without end": ("rules/Slots/ToadstoolTumble.json",
                            change(lambda rules: [pays.__setitem__(slice(4), [1] * 4) for pays in rules["Pays"].values()]),
                            ["rules/Slots/ToadstoolTumble.json", "tumbles never end"]),
    "stop beyond the strip": ("rules/Slots/Belfry.json", swap("[14, 7, 6]", "[14, 7, 60]"),
                              ["rules/Slots/Belfry.json", "Outcomes.ThreeBells", "0 to 28"]),
    "two prizes of one id": ("rules/Slots/MoonWheel.json", change(
        lambda rules: rules["Mechanisms"]["BonusGames"]["Carousel"]["Stages"][0]["Prizes"][1].update(Id=1)),
                             ["rules/Slots/MoonWheel.json", "Carousel.Stages[0].Prizes[1]", "twice"]),
    "quest that no level reaches": ("rules/Quests.json", change(lambda rules: rules.update(MinimumLevel=200)),
                                    ["rules/Quests.json", "MinimumLevel", "200"]),
    "symbol of another machine in a challenge": ("rules/Saga.json", swap('"Symbol": "Fox"', '"Symbol": "Frog"'),
                                                 ["rules/Saga.json", "Tasks[t1].Symbol", '"Frog"']),
    "unknown text in the publisher's pages": ("rules/Publisher.json", swap('"Title": "', '"Title": "X'),
                                              ["rules/Publisher.json", "Title", "there is no text"]),
    "hand of another tier": ("rules/Dice.json", change(lambda rules: rules["Tiers"][1].update(Example=rules["Tiers"][-1]["Example"])),
                             ["rules/Dice.json", "Tiers[1].Example"]),
    "reels without their module": ("documents/owl_hours/GameManifest.json", swap('["ways", "dynamicreels"]', '["ways"]'),
                                   ["owl_hours/GameManifest.json", "Counter", '"dynamicreels"']),
    "card that starts another game": ("documents/card_slider/LobbyCards.json", swap('"ActionId": "Belfry"', '"ActionId": "MoonWheel"'),
                                      ["LobbyCards.json", "Cards[Belfry].Action.ActionId", '"Belfry"']),
    "symbol that turns into itself": (
        "rules/Slots/ToadstoolTumble.json", swap('"Becomes": ["Toadstool"', '"Becomes": ["Puffball"'),
        ["rules/Slots/ToadstoolTumble.json", "MysterySymbol.Becomes", '"Puffball"', "itself"]),
    "jackpot of a borrowed bonus game": ("rules/Slots/MoonWheel.json", swap('"Jackpots": { "MoonPot": {} },', ""),
                                         ["rules/Slots/MoonWheel.json", "Mechanisms.Jackpots", '"MoonPot"', "isn't listed"]),
    "jackpot without its counter": ("documents/jackpots/ProgressivesClientMeta.json", swap('["MoonPot", "OwlPot"]', '["MoonPot"]'),
                                    ["rules/Slots/OwlHours.json", "Mechanisms.Jackpots", '"OwlPot"', "ProgressivesClientMeta"]),
    "booster that ends at once": ("rules/Boosters.json", change(lambda rules: rules["FoxFireWins"].pop("Seconds")),
                                  ["rules/Boosters.json", "FoxFireWins.Seconds", "missing"]),
    "capsule for chips": ("rules/Draws/LakeMachine.json", swap('"Premium"', '"Credits"'),
                          ["rules/Draws/LakeMachine.json", "CostTiers.Single.Currency", "gems"]),
    "unknown jackpot of an outcome": ("rules/Slots/OwlHours.json", swap('"Pool": "MoonPot"', '"Pool": "MoonPott"'),
                                      ["rules/Slots/OwlHours.json", "Outcomes.MoonJackpot.State", '"MoonPot"']),
    "state of a mechanism that the machine lacks": (
        "rules/Slots/ToadstoolTumble.json", swap('{ "Accumulator": 9 }', '{ "Acumulator": 9 }'),
        ["rules/Slots/ToadstoolTumble.json", "Outcomes.FullJar.State", '"Accumulator"']),
    "unknown measure": ("rules/SlotOutcomes.json", swap('"Scatters": [0, 1]', '"Scaters": [0, 1]'),
                        ["rules/SlotOutcomes.json", "NoWin.Where", '"Scatters"']),
    "refund above the bet": ("rules/Boosters.json", swap('"Refund", "Share": 0.', '"Refund", "Share": 25.'),
                             ["rules/Boosters.json", "MoonDewRefund.Share"]),
    "coupon that nobody can enter": ("rules/Coupons.json", swap('"LANTERN"', '"SPRING-2027"'),
                                     ["rules/Coupons.json", "[SPRING-2027].Code", "6 to 12 letters and digits"]),
    "price of nothing": ("documents/store/PurchasePricingPackages.json", swap('"Value": 4.99', '"Value": 0'),
                         ["PurchasePricingPackages.json", "Packages.Tier2.NominalValues[0].Value", "above 0"]),
    "bet that nobody has yet when the map needs it": (
        "rules/Saga.json", swap('"Bets": 4, "Spins": 10,', '"Bets": 4, "Spins": 10, "MinBet": 1000000,'),
        ["rules/Saga.json", "z1_n2_d1.MinBet", "no bet is above"]),
    "bet that nobody ever has in a further difficulty": (
        "rules/Saga.json", swap('"MinBet": 1000,', '"MinBet": 1000000000,'),
        ["rules/Saga.json", "z1_n1_d3.MinBet", "no bet is above"]),
    "coupon twice": ("rules/Coupons.json", swap('"Code": "HEATHER"', '"Code": "Lantern"'), ["rules/Coupons.json", "[2].Code", "twice"]),
    "fewer prizes than scores": (
        "rules/Slots/ToadstoolTumble.json", change(
            lambda rules: rules["Mechanisms"]["BonusGames"]["Crumbleton"]["Stages"][0]["Prizes"].pop()),
        ["rules/Slots/ToadstoolTumble.json", "Crumbleton", "3 prizes for the 4 scores"]),
    "other booster than the draw gives": (
        "documents/boosters/FelganDrawPackages.json", swap('"BoosterId": "OwlInk", "BoosterAmount": ', '"BoosterId": "OwlInk", "BoosterAmount": 1'),
        ["FelganDrawPackages.json", "OwlInkSingle.SpecificBoosters", "rules/Draws/OwlInkSingle.json"]),
    "key twice in rules": (RULES, swap('"Padding": 2,', '"Padding": 2, "Padding": 3,'), [RULES, "line ", '"Padding" twice']),
    "level without a bet": ("rules/Levels.json", change(lambda rules: [tier.update(Level=5) for tier in rules["BetTiers"][:5]]),
                            ["rules/Levels.json", "BetTiers", "level 1 has no bet"]),
    "bet that nobody can pay": ("rules/Levels.json", change(lambda rules: [tier.update(Level=1) for tier in rules["BetTiers"]]),
                                ["rules/Levels.json", "Multiplier", "a spin costs 20000000 chips"]),
    "capsule that nobody can pay, beside one that is cheap": (
        "rules/Draws/MoorMachine.json", swap('"Amount": 3', '"Amount": 300000'),
        ["rules/Draws/MoorMachine.json", "CostTiers.Single.Amount", "nobody can pay 300000"]),
    "reward that nobody can pay": ("rules/Rewards.json", swap('"Cost": 60,', '"Cost": 600000,'),
                                   ["rules/Rewards.json", "Rewards[2].Cost", "nobody can pay 600000"]),
    "package that gives nothing": ("rules/Store.json", change(lambda rules: rules["Packages"]["Small"].pop("Base")),
                                   ["rules/Store.json", "Packages.Small", "gives nothing"]),
    "no machine for new players": (
        "documents/player/FeaturesUnlock.json",
        change(lambda unlocks: [game.update(LevelMin=2) for game in unlocks["SlotGames"] if game["Key"] != "PedlarsCart"]),
        ["FeaturesUnlock.json", "SlotGames", "level 1 unlocks no machine"]),
    "guided start into a locked machine": ("documents/onboarding/TutorialSurvey.json", swap('"LanternMoor"', '"MoonWheel"'),
                                           ["TutorialSurvey.json", "SlotGameId", "haven't unlocked"]),
    "machine without a bet for those who unlock it": (
        "rules/Slots/ToadstoolTumble.json", change(lambda rules: rules.update(BetMultipliers=rules["BetMultipliers"][8:])),
        ["rules/Slots/ToadstoolTumble.json", "BetMultipliers", "players of level 1"]),
    "scatters without a pay": ("rules/Slots/MoonWheel.json", change(lambda rules: rules["ScatterPays"].pop()),
                               ["rules/Slots/MoonWheel.json", "ScatterPays", "reels with scatters"]),
    # Documents.
    "missing member": ("documents/owl_hours/NightMail.json", swap(', "CoastSpeed": 170', ''),
                       ["NightMail.json", "ReelSpinner.CoastSpeed", "missing"]),
    "mistake beside an id with a space": (
        "documents/boosters/FelganDrawPackages.json",
        change(lambda store: (store["FelganDrawPackages"].update({"Fox Pack": 3}), store.update(Packs=[]))),
        ["FelganDrawPackages.json", "Packs: there is no such key"]),
    "game without time to play": ("documents/belfry/Glyphwell.json", swap('"TotalPlaySeconds": 40', '"TotalPlaySeconds": 1'),
                                  ["Glyphwell.json", "TotalPlaySeconds", "12000 points in 1 seconds"]),
    "offer that ends at once": ("documents/campaigns/DravioTimers.json", swap('"00:30:00"', '"00:00:01"'),
                                ["DravioTimers.json", "TriggeredTimers[0].Duration", "at least 10"]),
    "key twice": ("documents/lobby/Lobby.json", swap('"Root": ', '"Root": "", "Root": '), ["Lobby.json", "line ", '"Root" twice']),
    "unknown currency": ("documents/level_up/LevelUpBanner.json", swap('"Type": "chips"', '"Type": "chps"'),
                         ["LevelUpBanner.json", "Items[flyChips]", "MethodParams.Type", '"chips"']),
    "unknown start sequence": ("documents/moon_wheel/PopAndSpin.json", swap('"InitSequence": "Init"', '"InitSequence": "Inti"'),
                               ["PopAndSpin.json", "InitSettings", '"Init"']),
    "unknown effect": ("documents/hud/EffectsMeta.json", swap('"ChipMeterFill"', '"ChipMeterFil"'),
                       ["EffectsMeta.json", "EffectItemConfigs.ChipMeterFil", '"ChipMeterFill"']),
    "tutorial event that never starts": (
        "documents/onboarding/TutorialMeta.partner.json", lambda text: text.replace('"ShroudSagaWidget"', '"ShroudSagaWiget"'),
        ["TutorialMeta.partner.json", "TutorialEvents.ShroudSagaWiget", '"ShroudSagaWidget"']),
    "unknown award dialog": ("documents/awards/CompositeDialogs.json", swap('"IAPAward"', '"IAPAwards"'),
                             ["CompositeDialogs.json", "AwardDialogs.IAPAwards", '"IAPAward"']),
    "unknown symbol group": ("parts/Slots/MoonWheel/Reels.json", swap('"AnticipatedGroup": "Scatter"', '"AnticipatedGroup": "Scatters"'),
                             ["parts/Slots/MoonWheel/Reels.json", "AnticipatedGroup", '"Scatter"']),
    "unknown parameter of an animator": (MOOR, swap('"Mecanim": { "Id": "Fast"', '"Mecanim": { "Id": "Fsat"'),
                                         [MOOR, "Mecanim: Id", '"Fast"']),
    "negative time": ("parts/Slots/Common/Wins.json", swap('"CycleDisplayTime": 1500', '"CycleDisplayTime": -1500'),
                      ["parts/Slots/Common/Wins.json", "CycleDisplayTime", "at least 0"]),
    "endless sequence": ("parts/Slots/MoonWheel/Events.json", change(
        lambda part: part["EventSequences"][1]["Items"][0].update(NextItems=["name"])),
                         ["parts/Slots/MoonWheel/Events.json", "EventSequences[Pause]", "never ends"]),
    "wrong key": (MOOR, swap("SymbolOffset", "SymbolOfset"), [MOOR, "Reels[0].SymbolOfset", '"SymbolOffset"']),
    "misspelt action": (MOOR, swap('"PlayMusic"', '"PlayMusik"'), [MOOR, "EventSequences[Intro]", '"PlayMusic"']),
    "misspelt event": (MOOR, swap('"Id": "ReelsStart"', '"Id": "ReelStart"'),
                       [MOOR, "EventSequences[ReelStart]", '"ReelsStart"']),
    "missing bracket": (MOOR, swap('"Reels": [', '"Reels": '), [MOOR, "line "]),
    "text for a number": (MOOR, swap('"Rows": 3', '"Rows": "three"'), [MOOR, "Reels[0].Rows", "whole number"]),
    "unknown symbol in a client strip": (
        MOOR, change(lambda part: part["ReelStrips"][0]["Value"]["Symbols"].append("Fxo")),
        [MOOR, "ReelStrips[Base0].Symbols", '"Fox"']),
    "empty client strip": (MOOR, change(lambda part: part["ReelStrips"][0]["Value"]["Symbols"].clear()),
                           [MOOR, "ReelStrips[Base0].Symbols", "empty"]),
    "wrong view path": (PICKER, swap('"Target": "Board/Lanterns"', '"Target": "Board/Lantrens"'),
                        [PICKER, "MethodParams", '"Lanterns"']),
    "wrong path outside sequences": ("documents/moon_wheel/PopAndSpinWheel.json", swap("Axle/Disc", "Axle/Disk"),
                                     ["PopAndSpinWheel.json", "Levels[0].Wheel.GameObjectName", '"Disc"']),
    "wrong page of a pay table": ("documents/lantern_moor/LanternMoorPayTable.json", swap("/Features", "/Feetures"),
                                  ["LanternMoorPayTable.json", "MethodParams.Args", '"Features"']),
    "unknown condition of a campaign": ("documents/campaigns/TessivarEvents.json",
                                        swap('["NoOfferToday"]', '["NoOfferTody"]'),
                                        ["TessivarEvents.json", "Campaigns.NightMarket.Conditions", '"NoOfferToday"']),
    "misspelt screen of a campaign": (
        "documents/campaigns/TessivarEvents.json",
        swap('"NoOfferToday": {', '"NoOfferToday": { "CurrentViewSystemIs": { "List": ["Loby2"] },'),
        ["TessivarEvents.json", "Conditions.NoOfferToday.CurrentViewSystemIs.List", '"Lobby2"']),
    "misspelt trigger of a campaign": ("documents/campaigns/TessivarEvents.social.json",
                                       swap('"Triggers": ["LobbyDisplayed"]', '"Triggers": ["LobyDisplayed"]'),
                                       ["Campaigns.SavedGame.Triggers", '"LobbyDisplayed"']),
    "mechanism that doesn't change the reels": (
        "parts/Slots/MoonWheel/Events.json", swap('"Method": "RemoveSymbolOverlay", "MethodParams": { "Target": "@Target" }', '"DelayMS": 1'),
        ["moon_wheel/MoonWheel.json", "OverlayReel", "RemoveSymbolOverlay"]),
    "step that never runs": ("parts/Slots/OwlHours/Events.json", swap('"SpinEnd", "Count", "Strike"]', '"SpinEnd", "Strike"]'),
                             ["parts/Slots/OwlHours/Events.json", "FeatureDefinitions.Count"]),
    "sequence twice in one part": ("parts/Slots/Common/Sticky.json", swap('"Id": "StickySymbolStart"', '"Id": "StickySymbol"'),
                                   ["parts/Slots/Common/Sticky.json", "more than one", '"StickySymbol"']),
    "row that a reel lacks": ("parts/Slots/Belfry/Reels.json", swap('"SymbolAppear": [2, 1, 0]', '"SymbolAppear": [9, 1, 0]'),
                              ["parts/Slots/Belfry/Reels.json", "OrderedSymbols.SymbolAppear", "no row 9"]),
    "state that an animator lacks": ("documents/moon_wheel/GreatWheel.json", swap('"CompleteState": "Gone"', '"CompleteState": "Left"'),
                                     ["GreatWheel.json", "EventSequences[Outro]", '"Left"']),
    "unknown object of a template": ("documents/moon_wheel/GreatWheel.json", swap('"RelativeTextName": "/Amount"', '"RelativeTextName": "/Text"'),
                                     ["GreatWheel.json", "RelativeTextName", '"/Text"']),
    "word for a number": ("parts/Slots/ToadstoolTumble/Events.json", swap('"Key": "CumulativeTumble", "Value": "1"', '"Key": "CumulativeTumble", "Value": "one"'),
                          ["parts/Slots/ToadstoolTumble/Events.json", "CumulativeTumble is a number"]),
    "unknown tag": ("documents/boosters/BoosterInventory.json", swap('"Value": "Booster"', '"Value": "Boosters"'),
                    ["BoosterInventory.json", "SpinBoostActivated", '"Booster"']),
    "unknown occurrence": ("documents/campaigns/TessivarEvents.json", swap('"OccurrenceId": "Welcomed"', '"OccurrenceId": "Welcome"'),
                           ["TessivarEvents.json", "OccurrenceId", '"Welcomed"']),
    "unknown package of an offer": ("documents/store/OfferDialog.json", swap('"SmartPackageId": "Offer"', '"SmartPackageId": "Ofer"'),
                                    ["OfferDialog.json", "SmartPackageId", '"Offer"']),
    "unknown cheat": ("documents/moon_wheel/MoonWheel.json", swap('"CheatCall": "Moonbeam"', '"CheatCall": "Moonbeams"'),
                      ["MoonWheel.json", "Cheats[Moonbeam]", '"Moonbeam"']),
    "combined symbol that is too tall": (
        "parts/Slots/MoonWheel/Reels.json", swap('"Basket", "Position": [0, 1]', '"Basket", "Position": [0, 3]'),
        ["parts/Slots/MoonWheel/Reels.json", "CombinedSymbols[WholeBalloon]", "never fit"]),
    "empty symbol group": ("parts/Slots/LanternMoor/Reels.json", swap('"Symbols": ["Wild"]', '"Symbols": []'),
                           ["parts/Slots/LanternMoor/Reels.json", "SymbolGroupBindings[1].Symbols", "empty"]),
    "unknown counter event": ("parts/Slots/OwlHours/Events.json", swap('"EventIds": ["Goal"]', '"EventIds": ["Gaol"]'),
                              ["parts/Slots/OwlHours/Events.json", "BatchedVelkorCounterEvents", '"Goal"']),
    "unknown kind of cell": ("parts/Slots/OwlHours/Events.json", swap('"DestinationKey": "Expanded"', '"DestinationKey": "Expand"'),
                             ["parts/Slots/OwlHours/Events.json", "SymbolInteractions", '"Expanded"']),
    "interaction without its origin": (
        "parts/Slots/OwlHours/Events.json", swap('{ "OriginKey": "Origin", "DestinationKey"', '{ "DestinationKey"'),
        ["parts/Slots/OwlHours/Events.json", "SymbolInteractions[0]", "null OriginKey"]),
    "prize that nothing shows": ("documents/moon_wheel/Carousel.json", change(lambda wheel: wheel["ChoiceKeyFormats"].pop(0)),
                                 ["Carousel.json", "ChoiceKeyFormats", "there are 0", '"Ticket"']),
    "bonus game that shows no prize": (
        "documents/owl_hours/NightMail.json", change(lambda reel: reel.pop("ChoiceKeyFormats")),
        ["NightMail.json", "ChoiceKeyFormats", "there are 0"]),
    "prize with two keys": (
        "documents/moon_wheel/Carousel.json",
        change(lambda wheel: wheel["ChoiceKeyMap"]["ChoiceKeys"][0]["ChoiceIds"].append(3)),
        ["Carousel.json", "ChoiceKeyMap.ChoiceKeys[Apple]", "choice 3"]),
    "group that the client doesn't look for": (
        "parts/Slots/LanternMoor/Reels.json", swap('"Group": "BonusGame"', '"Group": "BonusGames"'),
        ["parts/Slots/LanternMoor/Reels.json", '"BonusGame" lacks Lantern']),
    "symbol on a reel that doesn't show it": (
        "rules/Slots/LanternMoor.json", change(lambda rules: rules["Strips"][3].__setitem__(0, "Moth")),
        ["rules/Slots/LanternMoor.json", "Strips[3]", '"Moth"']),
    "dialog without its module": (
        "documents/boosters/EventActionPresets.json", swap(', "BindingModules": ["felganstore"]', ''),
        ["documents/boosters/EventActionPresets.json", "BindingModules", '"BoosterStore" needs "felganstore"']),
    "calculated text without values": (
        "documents/slots/FreeSpinsCounter.json", swap(', "Args": ["@FreeSpinsRemainingCount", "1"]', ''),
        ["documents/slots/FreeSpinsCounter.json", "Args has nothing"]),
    "action without its target": ("documents/store/PurchaseBonusSpinDialog.json", swap('"Target": "Frame/Body/Text", "Text"', '"Text"'),
                                  ["PurchaseBonusSpinDialog.json", "SetText needs Target"]),
    "unknown action of a system": ("documents/store/LowPremiumDialog.json", swap('"OpenPellaqDialog"', '"OpenPelaqDialog"'),
                                   ["LowPremiumDialog.json", "SystemType", '"OpenPellaqDialog"']),
    "asset that no value gives": (
        "parts/Slots/ToadstoolTumble/Events.json", swap("TumbleLanded@{ReelIndex}", "TumbleLand@{ReelIndex}"),
        ["parts/Slots/ToadstoolTumble/Events.json", '"audio/ToadstoolTumbleLand[0-9]*"']),
    "path that no value gives": (
        "parts/Slots/OwlHours/Events.json", swap("Cabinet/Beam@{ReelIndex}", "Cabinet/Beem@{ReelIndex}"),
        ["parts/Slots/OwlHours/Events.json", '"Cabinet/Beem']),
    "wrong path below a row": (
        "documents/boosters/BoosterInventory.json", swap("Rows/@{ConsumableId}/Title", "Rows/@{ConsumableId}/Titel"),
        ["BoosterInventory.json", "Items[title].MethodParams.Target", '"Title"']),
    "unknown jackpots of a machine": (
        "documents/jackpots/ProgressivesClientMeta.json", swap('"GameId": "MoonWheel", "ProgressiveGameId": "MoonWheel"', '"GameId": "MoonWheel", "ProgressiveGameId": "MoonWheal"'),
        ["ProgressivesClientMeta.json", "GameMappings[1].ProgressiveGameId", '"MoonWheel"']),
    "unknown sorting layer": ("parts/Slots/MoonWheel/Events.json", swap('"SymbolBlocker"', '"SymbolBlockers"'),
                              ["parts/Slots/MoonWheel/Events.json", "SortingLayer", '"SymbolBlocker"']),
    "item that is never reached": (
        "documents/lobby/Lobby.json", swap('"NextItems": ["logo"]', '"NextItems": []'), ["Lobby.json", "EventSequences[Intro].Items[logo]", "leads to"]),
    "button without an action": ("documents/store/OfferDialog.json", swap('[{ "Preset": "CloseCurrentDialog" }]', '[]'),
                                 ["OfferDialog.json", "ButtonsActions[0]", "does nothing"]),
    "text on a view without one": (
        "documents/store/PurchaseBonusSpinDialog.json", swap('"Target": "Frame/Body/Amount", "Text"', '"Target": "Frame/Body", "Text"'),
        ["PurchaseBonusSpinDialog.json", '"Frame/Body" has no text']),
    "sound that never stops": (
        "parts/Slots/MoonWheel/Events.json", swap('"AudioClipName": "MoonWheelReelsTurn"', '"AudioClipName": "MoonWheelReelsStart"'),
        ["parts/Slots/MoonWheel/Events.json", 'nothing stops "MoonWheelReelsTurn"']),
    "unknown setting": ("editions/regional.json", swap('"STORE_TYPE"', '"STOR_TYPE"'), ["editions/regional.json", '"STORE_TYPE"']),
    "preset that starts itself": ("documents/level_up/EventActionPresets.json", swap(
        '"System": "Dialog", "SystemType": "LegacyDialog", "ActionId": "LevelUp"', '"Preset": "LevelUp"'),
                                  ["documents/level_up/EventActionPresets.json", '"LevelUp" starts itself']),
    "wheel without a level for each stage": ("documents/moon_wheel/Carousel.json", change(lambda wheel: wheel["Levels"].clear()),
                                             ["Carousel.json", "Levels", "rules/Slots/MoonWheel.json"]),
    "picker without its last stage": (PICKER, change(lambda picker: picker["Stages"].pop()), [PICKER, "Stages[0].PickerOptions", "10 for 3 prizes"]),
    "unknown folder of a card": ("documents/card_slider/LobbyCards.json", swap('"SliderCards/Belfry/"', '"SliderCards/Belfri/"'),
                                 ["LobbyCards.json", "Cards[Belfry].Value.Path", "SliderCards/Belfry/"]),
    "fewer options than picks": (
        "documents/moon_wheel/PopAndSpinBalloons.json", change(lambda picker: picker["Stages"][0].update(PickerOptions=picker["Stages"][0]["PickerOptions"][:1])),
        ["PopAndSpinBalloons.json", "Stages[0].PickerOptions", "there are 1 for 2 picks"]),
    "option without a prize": (
        "documents/moon_wheel/HaresOffer.json", change(lambda picker: picker["Stages"][0]["PickerOptions"].append(
            {**picker["Stages"][0]["PickerOptions"][0], "Name": "Sack", "Offset": {"y": 300}})),
        ["HaresOffer.json", "Stages[0].PickerOptions", "there are 4 for 3 prizes"]),
    "two options in one place": (
        "documents/moon_wheel/PopAndSpinBalloons.json", swap('"Offset": { "x": 0, "y": 98 }', '"Offset": { "x": -200, "y": 98 }'),
        ["PopAndSpinBalloons.json", "Stages[0].PickerOptions[1].Offset", "same place"]),
    "half a tall symbol": ("parts/Slots/OwlHours/Reels.json", swap('"OwlTop", "OwlBottom", "Minor4", "Clock"', '"OwlTop", "Minor4", "Clock"'),
                           ["parts/Slots/OwlHours/Reels.json", "ReelStrips[Base0].Symbols", '"OwlTop"']),
    "goal that the meter can't show": (RULES, swap('"Goal": 5', '"Goal": 50'), [RULES, "Mechanisms.Accumulator.Goal", "full at 5"]),
    "own document with other bets that win a jackpot": (
        "documents/jackpots/OwlHoursJackpots.json", change(
            lambda game: game["ProgressivePools"][0].update(QualifyingBetTiers=list(range(25)))),
        ["OwlHoursJackpots.json", "ProgressivePools[MoonPot].QualifyingBetTiers", "rules/Slots/OwlHours.json"]),
    "own document with another level for a bet": (
        "documents/player/FeaturesUnlock.json", change(
            lambda unlocks: unlocks.update(BetTiers=[{"Key": "5", "LevelMin": 4, "LevelMax": 9999}])),
        ["FeaturesUnlock.json", "BetTiers[5].LevelMin", "4 differs from 5 in rules/Levels.json"]),
    "other boosters than the store gives": (
        "documents/boosters/FelganDrawPackages.json", change(
            lambda packages: packages["FelganDrawPackages"]["BoosterCrate"]["SpecificBoosters"][1].update(BoosterAmount=5)),
        ["FelganDrawPackages.json", "FelganDrawPackages.BoosterCrate.SpecificBoosters", "rules/Store.json"]),
    "own document without one of a collection's curios": (
        "documents/collections/CollectionsCollectiblesMapping.json", lambda _: json.dumps({"Collections": {
            "Picnic": {"Collectibles": ["Mouse", "Cheese", "Apple", "Pie", "Cherries"]}}}),
        ["CollectionsCollectiblesMapping.json", "Collections.Picnic.Collectibles", "rules/Collections.json"]),
    "jackpot at each spin": ("rules/Slots/OwlHours.json", swap("[0.18, 0.18, 0.008]", "[1, 1, 1]"),
                             ["rules/Slots/OwlHours.json", "Jackpots.OwlPot.Chances", "each spin"]),
    "jackpot that is never won": ("rules/Slots/OwlHours.json", swap("[0.18, 0.18, 0.008]", "[0.18, 0.18, 0]"),
                                  ["rules/Slots/OwlHours.json", "Jackpots.OwlPot.Chances", "above 0"]),
    "endless padding": ("rules/Slots/Belfry.json", swap('"Padding": 1', '"Padding": 111111111'),
                        ["rules/Slots/Belfry.json", "Padding", "0 to 100"]),
    "two dice of one name": ("documents/quarry_dice/LuckyDice.json", swap('"Name": "Die3"', '"Name": "Die2"'),
                             ["LuckyDice.json", "Rollers[3]", '"Die2"']),
    "unknown collection of a card": ("documents/collections/CollectionsLobby.json", swap('"Wares"', '"Ware"'),
                                     ["CollectionsLobby.json", "Collection", '"Wares"']),
    "unknown game of a list": ("documents/publisher/TEvashCrossPromo.json", swap('["LilyLeap"', '["LillyLeap"'),
                               ["TEvashCrossPromo.json", "ExitDialogList", '"LilyLeap"']),
    "unknown target of a tutorial": ("documents/onboarding/TutorialMeta.json", swap('"TargetId": "SpinButton"', '"TargetId": "SpinButon"'),
                                     ["TutorialMeta.json", "TargetId", '"SpinButton"']),
    "image without a size": ("documents/quests/QuestDialog.json", swap(', "Scale": { "x": 1, "y": 1, "z": 1 }', ""),
                             ["QuestDialog.json", "Items[picture]", "SetImage needs Scale"]),
    "music that ends": ("parts/Slots/PedlarsCart/Reels.json", swap('"Loop": true', '"Volume": 1'),
                        ["parts/Slots/PedlarsCart/Reels.json", "Items[music]", "PlayMusic needs Loop"]),
    "comparison that counts ignore": (
        "parts/Slots/OwlHours/Events.json", swap('"Args": ["Scatter"], "Values": ["1"]', '"Args": ["Scatter"], "ComparisonType": ">=", "Value": "1"'),
        ["parts/Slots/OwlHours/Events.json", "RequiredEventParams", 'CurrentReelGroupCount ignores ">="']),
    # Templates, texts, bundles and settings.
    "two views for one path": ("resources/OwlHours/Cabinet.template", change(lambda cabinet: cabinet["Children"].append(
        next(child for child in cabinet["Children"] if child["Name"] == "Strike"))),
                               ["parts/Slots/OwlHours/Events.json", "EventSequences[Strike]", 'more than one view "Cabinet/Strike"']),
    "missing picture": ("resources/LanternMoor/Symbols/Fox.template", swap("LanternMoor/TileFox", "LanternMoor/TileFx"),
                        ["resources/LanternMoor/Symbols/Fox", "Tile", "TileFx"]),
    "stop that hangs from itself": ("rules/Saga.json", swap('"Parent": "z1_n3"', '"Parent": "z1_b1"'),
                                    ["rules/Saga.json", "Zones[z1].Nodes[z1_b1].Parent", "earlier stop"]),
    "stop without a place on the map": (
        "documents/saga/SagaMapClient.json", change(lambda map: map["Zones"][2]["Nodes"].pop()),
        ["rules/Saga.json", "Zones[z2].Nodes[z2_n4]", "no such stop"]),
    "stop that is far off its page": (
        "documents/saga/SagaMapClient.json", swap('"x": -200, "y": -740', '"x": -200, "y": -7400'),
        ["documents/saga/SagaMapClient.json", "Zones[z1].Nodes[z1_n1].Offset", "off the zone's page"]),
    "stop that the rules lack": (
        "documents/saga/SagaMapClient.json", change(lambda map: map["Zones"][2]["Nodes"].append({"NodeId": "z2_n5"})),
        ["documents/saga/SagaMapClient.json", "Zones[2].Nodes[4].NodeId", "z2_n5"]),
    "challenge without an icon": (
        "documents/saga/SagaMapClient.json", change(lambda map: map["TaskTypes"].pop("Fox")),
        ["rules/Saga.json", "QuestDefinitions.z1_n2_d1.Tasks[0].Type", 'TaskTypes "Fox"']),
    "regions in another order": (
        "documents/saga/SagaMapClient.json", change(lambda map: map["Zones"].insert(1, map["Zones"].pop(2))),
        ["rules/Saga.json", "Zones[z2].Nodes[z2_n1]", "another order"]),
    "region with the challenges of another": (
        "documents/saga/SagaMapClient.json", swap('"SagaChallengesStoneRidge"', '"SagaChallengesLanternMire"'),
        ["documents/saga/SagaMapClient.json", "Zones[z2].ZoneChallengesInAppId", "no challenges of z2_n1"]),
    "machine that is locked when the map needs it": (
        "documents/player/FeaturesUnlock.json", change(
            lambda unlocks: [game.update(LevelMin=40) for game in unlocks["SlotGames"] if game["Key"] == "MoonWheel"]),
        ["rules/Saga.json", "z1_n5_d1.Game", "MoonWheel opens at level 40"]),
    "text without a font": ("resources/Lobby/Card.template", swap('"Font": "Names", "Size": 72', '"Size": 72'),
                            ["resources/Lobby/Card.template", "Name", "needs a Font"]),
    "animated text that shrinks to fit": (
        "resources/Bonus/Counter.template", swap('"ShrinkToFit": { "Width": 250 }',
                                                 '"ShrinkToFit": { "Width": 250 }, "Animator": { "Animation": "Bonus/Count" }'),
        ["resources/Bonus/Counter.template", "Amount", '"ShrinkToFit"']),
    "misspelt child of another template": (
        "resources/Jackpots/Help.template", swap('"Name": "Title"', '"Name": "Titel"'), ["resources/Jackpots/Help", "Body", '"Title"']),
    "misspelt text of another template": (
        "resources/Store/Offer.template", swap('"NP-titleText"', '"NP-tileText"'),
        ["resources/Store/Offer.template", "NP-tileText", "needs a Text"]),
    "key twice in a template": ("resources/Belfry/Cell.template", swap('"Name": ', '"Name": "", "Name": '),
                                ["resources/Belfry/Cell.template", "line ", '"Name" twice']),
    "key twice in texts": ("texts/quests.json", swap('"en": ', '"en": "", "en": '), ["texts/quests.json", "line ", '"en" twice']),
    "missing text": ("resources/LanternMoor/PayTable.template", swap("PAYTABLE_WILD", "PAYTABLE_WIELD"),
                     ["resources/LanternMoor/PayTable", "LANTERN_MOOR/PAYTABLE_WILD"]),
    "missing language": ("texts/slot_controls.json", change(lambda texts: texts["SLOT/PAYTABLE_WILD"].pop("ja")),
                         ["texts/slot_controls.json", "SLOT/PAYTABLE_WILD", '"ja"']),
    "unknown bundle": (MOOR, swap('"dunmarrow/lanternmoor"', '"dunmarrow/lanternmor"'),
                       [MOOR, "Decorations", '"dunmarrow/lanternmoor"']),
    "symbol that is too large": ("resources/PedlarsCart/Symbols/Key.template", swap('"Name": "Art",', '"Name": "Art", "Scale": 4,'),
                                 ["parts/Slots/PedlarsCart/Reels.json", "Symbols[Key]", "doesn't fit"]),
    "symbol without a picture": ("resources/Belfry/Symbols/Bell.template", swap('"Sprite":', '"Sprit":'),
                                 ["parts/Slots/Belfry/Reels.json", "Symbols[Bell]", "no picture"]),
    "value out of range in a component": ("resources/Belfry/Cell.template", swap('"Size": 62', '"Size": -62'),
                                          ["resources/Belfry/Cell", "Seal/Text", "Text.Size", "above 0"]),
    "texts that say they are in another language": (
        "resources/Localization/Texts/Localization_ja.json", swap('"Language": "ja"', '"Language": "en"'),
        ["resources/Localization/Texts/Localization_ja.json", "Language", '"en"']),
    "text in two files": ("texts/belfry.json", swap('"BELFRY/PEAL"', '"SLOT/AMOUNT"'), ["SLOT/AMOUNT", "texts/belfry.json has it"]),
    "text left empty in a language": ("texts/quests.json", change(
        lambda texts: next(text for text in texts.values() if " " in text["en"]).update(ja="")),
                                      ["texts/quests.json", '"ja" is empty']),
    "Japanese and Chinese swapped": ("texts/belfry.json", change(
        lambda texts: [text.update({"ja": text["zh-Hant"], "zh-Hant": text["ja"]}) for text in texts.values()]),
                                     ["texts/belfry.json", ".zh-Hant", '"の"']),
    "another word than players know": ("texts/support.json", swap("Nutzungsbedingungen", "AGB"),
                                       ["texts/support.json", "DIALOG/HELP_TERMS.de", '"Nutzungsbedingungen"']),
    "character that no font has": ("texts/belfry.json", swap("A full peal!", "A full peal! 🔔"),
                                   ["texts/belfry.json", "BELFRY/PEAL", "no font", "🔔"]),
    "unknown font of a language": ("documents/Languages.json", swap('"Sentences"', '"Sentence"'),
                                   ["Languages.json", "AvailableLanguages[0].Font", '"Sentences"']),
    "language without built-in texts": ("AppConfig.json", swap("en,de,ja", "en,de,jp"), ["AppConfig.json", "LANGUAGES_EMBED", '"jp"']),
    # Scripts.
    "Lua syntax": (BELFRY, swap("local ROWS = 3", "local ROWS = = 3"), [BELFRY, ":{line}:"]),
    "unknown Lua function": (BELFRY, swap("Ombr.PlaySound", "Ombr.PlaySund"), [BELFRY, "line {line}:", '"PlaySound"']),
    "misspelt Lua event": (BELFRY, swap("EVENT_SpinStart_Instant", "EVENT_SpinStrat_Instant"),
                           [BELFRY, "line ", '"SpinStart"']),
    "wrong path in Lua": (BELFRY, swap('"Cabinet/GreatBell"', '"Cabinet/GraetBell"'),
                          [BELFRY, "line ", '"GreatBell"']),
    "event of Lua and another document": (BELFRY, swap("EVENT_SpinStart_Instant", "EVENT_ReelsStart_Instant"),
                                          [BELFRY, "line ", "FreeSpinsCounter", '"ReelsStart"', "never runs"]),
    "missing sound in Lua": (BELFRY, swap('Play("Bats")', 'Play("Bat")'), [BELFRY, "line ", '"audio/BelfryBats"']),
    "missing text in Lua": (BELFRY, swap('"BELFRY/PEAL"', '"BELFRY/PEEL"'), [BELFRY, "line ", '"BELFRY/PEAL"']),
    "endless script": (BELFRY, swap('Play("Bats")', "while true do Ombr.Sleep(1) end"), [BELFRY, "runs too long"]),
    "misspelt Lua variable": (BELFRY, swap("ipairs(covers)", "ipairs(cover)"), [BELFRY, "line {line}:", 'defines "cover"']),
    "unknown value of an event in Lua": (BELFRY, swap("event.IsPrimaryTrigger", "event.IsPrimary"), [BELFRY, "'IsPrimary'"]),
    "text without its values in Lua": (BELFRY, swap('"BELFRY/ALL_LINES", Whole(event.Multiplier)', '"BELFRY/ALL_LINES"'), [BELFRY, "line {line}:", '"{0}"']),
    "unknown sound in Lua": (BELFRY, swap('"BelfryTurn"', '"BelfryTrun"'), [BELFRY, "line {line}:", '"BelfryTurn"']),
    "event twice in Lua": (BELFRY, swap("EVENT_SpinStart_Instant", "EVENT_SpinEnd_Instant"), [BELFRY, "line ", '"SpinEnd", too']),
    "variable that nothing reads": (BELFRY, swap("covers = {}\n  Ombr", "cover = {}\n  Ombr"), [BELFRY, "line {line}:", 'reads "cover"']),
    "arguments in the wrong order": (
        BELFRY, swap("Ombr.ScaleTo(event.Target, Params.ScaleProperty(1, 0.4, 1))", "Ombr.ScaleTo(Params.ScaleProperty(1, 0.4, 1), event.Target)"),
        [BELFRY, "line {line}:", "'Targets'"]),
    "unknown group in Lua": (
        BELFRY, swap('event.Symbol ~= "Weathercock"', 'event:GetGroupCountValue("CurrentReelGroupCount", "Bels") == 0'),
        [BELFRY, "line {line}:", '"Bells"']),
    "unknown symbol in Lua": (BELFRY, swap('event.Symbol == "Bell"', 'event.Symbol == "Bel"'), [BELFRY, "line ", '"Bell"']),
    "event of Lua and JSON": (BELFRY, swap("EVENT_SpinStart_Instant", "EVENT_WinCelebration"),
                              [BELFRY, "line ", '"WinCelebration"', "never runs"]),
}


UNREADABLE = ["missing bracket", "missing bracket in rules", "Lua syntax"]


def take_off(game):
    """From both lobbies, for a while."""
    def edit(lobby):
        lobby["ListContents"] = [card for card in lobby["ListContents"] if card.get("GameName") != game]
    def edit_slider(lobby):
        for shown in lobby["Lobbies"]:
            shown["Value"]["Cards"] = [card for card in shown["Value"]["Cards"] if card != game]
        lobby["Cards"] = [card for card in lobby["Cards"] if card["Key"] != game]
    return [("documents/lobby/Lobby.json", change(edit)), ("documents/card_slider/LobbyCards.json", change(edit_slider))]


def show_fewer_scatters(rules):
    """On the first four reels, with a pay for each."""
    scatter = rules["Scatter"]
    rules["Strips"][4] = [rules["Strips"][4][0] if symbol == scatter else symbol for symbol in rules["Strips"][4]]
    rules["ScatterPays"] = rules["ScatterPays"][:4]


def keep_scenery(part):
    """Also during free spins."""
    part["EventSequences"] = [sequence for sequence in part["EventSequences"] if "FreeSpin" not in sequence["Id"]]


def make_picnic_smaller():
    """A collection of four; its capsules hold cheese instead."""
    gone = ["Honey", "Cherries"]
    def shorten(collection):
        collection["Collectibles"] = [curio for curio in collection["Collectibles"] if curio not in gone]
    def forget(looks):
        looks["Collectibles"] = [look for look in looks["Collectibles"] if look["CollectibleId"] not in gone]
    return [("rules/Collections.json", change(lambda rules: [shorten(collection) for collection in rules["Collections"]])),
            ("documents/collections/CollectionsClientData.json", change(forget)),
            ("rules/Draws/PicnicMachine.json", lambda text: text.replace(gone[0], "Cheese").replace(gone[1], "Cheese"))]


def write_as_windows_does(file):
    """With a byte order mark and its own ends of lines."""
    text = file.read_text()
    file.unlink()
    file.write_text(text, "utf-8-sig", newline="\r\n")


# What is unusual, but right.
RIGHT = [
    ("rules/Levels.json", change(lambda rules: [level.update(Bet=level["Bet"] // 10) for level in rules["Levels"]])),
    *take_off("PedlarsCart"),
    ("rules/Slots/MoonWheel.json", change(show_fewer_scatters)),
    ("documents/onboarding/TutorialSurvey.json", change(lambda survey: survey.update(Enable=False, SlotGameId="MoonWheel"))),
    ("rules/Store.json", swap('"Loyalty": 250,', '"Loyalty": 250000,')),
    ("documents/collections/CollectionsCollectiblesMapping.json", lambda _: json.dumps({"Collections": {
        "Moor": {"Collectibles": ["Owl", "Fox", "Bell", "Lantern", "Toadstool", "Dice"]}}})),
    ("rules/Slots/OwlHours.json", change(lambda rules: rules["BetMultipliers"].pop())),
    ("documents/moon_wheel/GameManifest.json", swap('"ServerId": "MoonWheel"', '"ServerId": "17"')),
    ("parts/Slots/MoonWheel/Events.json", change(keep_scenery)),
    ("rules/Rewards.json", swap('"Cost": 60,', '"Cost": 60000,')),
    ("documents/jackpots/ProgressivesClientMeta.json",
     swap('"BoundHighPercent": 1, "TriggerRefreshPercent": 0.97', '"BoundHighPercent": 1.1, "TriggerRefreshPercent": 1.02')),
    ("parts/Slots/Common/Wins.json", change(lambda part: part["WinCelebrationTiers"]["Tiers"].reverse())),
    ("parts/Slots/Common/Controls.json", swap('"IdleTime": 6000', '"IdleTime": -1')),  # never
    *make_picnic_smaller(),
    ("documents/card_slider/LobbyCards.json", change(lambda lobbies: lobbies.update(CardsBundle="dunmarrow/common"))),
]
FOR_ONE_EDITION = "documents/pedlars_cart"  # with its script


def batches():
    """Lists of names, to save time. What other files lack isn't reported while one can't be read."""
    lists = [UNREADABLE]
    for name, (file, *_) in MISTAKES.items():
        if name in UNREADABLE:
            continue
        free = [batch for batch in lists[1:] if all(MISTAKES[other][0] != file for other in batch)]
        if not free:
            lists.append([])
        (free or lists[-1:])[0].append(name)
    return lists


def changed_line(old, new):
    lines = zip(old.splitlines(), new.splitlines())
    return next((number for number, (before, after) in enumerate(lines, start=1) if before != after), 0)


def replace(source, target):
    """Not through the link, or the content itself would change."""
    Path(target).unlink(missing_ok=True)
    shutil.copy(source, target)


def find_faults(names, program, content, build):
    """What is wrong with the check's answer to these mistakes. Without any, what is right is tried, too."""
    with tempfile.TemporaryDirectory() as folder:
        copy = Path(folder) / "content"
        shutil.copytree(content, copy, copy_function=os.symlink)
        if not names:
            shutil.copytree(Path(__file__).parent / "content", copy, dirs_exist_ok=True, copy_function=replace,
                            ignore=shutil.ignore_patterns(".*"))
            for file, edit in RIGHT:
                text = edit((copy / file).read_text() if (copy / file).exists() else "")
                (copy / file).unlink(missing_ok=True)
                (copy / file).write_text(text)
            for file in (copy / FOR_ONE_EDITION).iterdir():
                file.rename(file.with_name(f"{file.stem}.partner{file.suffix}"))
            for file in copy.rglob("[!.]*"):
                if file.suffix in {".json", ".lua", ".template", ".animation", ".font", ".material"}:
                    write_as_windows_does(file)
            for left_by_editors in ["texts/notes", "rules/Slots/.New.json.swp", "bundles/new.json~"]:
                (copy / left_by_editors).write_text("{")
            for lock in ["editions/.#new.json", "resources/.#New.template", "resources/Belfry/.#New.animation"]:
                (copy / lock).symlink_to("anna@laptop.1234")  # as Emacs does
        wanted = {}
        for name in names:
            file, edit, expected = MISTAKES[name]
            text = (copy / file).read_text() if (copy / file).exists() else ""
            edited = edit(text)
            (copy / file).unlink(missing_ok=True)
            (copy / file).write_text(edited)
            wanted[name] = [part.replace("{line}", str(changed_line(text, edited))) for part in expected]
        lines = subprocess.run([program, copy, build], capture_output=True, text=True).stdout.splitlines()
    if not names:
        return {} if lines == ["0 mistakes"] else {"what is right": "\n".join(lines)}
    return {name: f"expected {expected}, found:\n  " + "\n  ".join(lines)
            for name, expected in wanted.items() if not any(all(part in line for part in expected) for line in lines)}


def main(program, content, build):
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        def check(lists):
            return {name: fault for faults in pool.map(lambda names: find_faults(names, program, content, build), lists)
                    for name, fault in faults.items()}
        hidden = check(batches())  # perhaps only by other mistakes
        faults = check([[], *([name] for name in hidden)])
    print("\n".join([f"{name}: {fault}" for name, fault in faults.items()] +
                    [f"{len(MISTAKES) - len(faults)} of {len(MISTAKES)} mistakes are named"]))
    return bool(faults)


sys.exit(main(*map(os.path.abspath, sys.argv[1:])))
