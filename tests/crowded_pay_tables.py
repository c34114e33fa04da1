#!/usr/bin/env python3
"""crowded_pay_tables.py <make-pay-table> <content folder>

Lets more symbols pay than the machines of this edition have, and requires that each gets a place on a page. A machine
whose own document has its reels must get the same pay table, whatever the case of the keys.
"""

import json
import re
import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

CARD = (336, 270)
PAGE, TALL_PAGE = (-720, 720, -280, 340), (-720, 720, -800, 950)  # above the sentence below the cards


def find_entries(item):
    if item.get("Template") == "Slots/Common/PayTableEntry":
        yield item
    for child in item.get("Children", []):
        yield from find_entries(child)


def is_within(page, place, scale=1):
    left, right, bottom, top = page
    x, y, _ = place
    width, height = (scale * side / 2 for side in CARD)
    return left <= x - width and x + width <= right and bottom <= y - height and y + height <= top


def has_place(entry):
    tall = entry.get("Components", {}).get("PortraitPlace")
    return is_within(PAGE, entry["Position"]) and (not tall or is_within(TALL_PAGE, tall["Position"], tall["Scale"]))


def copy_all(tool, content, game, folder):
    """The copies of the tool and of the content."""
    copy = Path(folder) / "content"
    for part in ["documents", "parts", "rules", "texts", f"resources/{game}"]:
        shutil.copytree(Path(content) / part, copy / part, ignore=shutil.ignore_patterns(".*"))
    (Path(folder) / "tools").mkdir()
    return shutil.copy(tool, Path(folder) / "tools"), copy


def find_fault(tool, content, game, count):
    with tempfile.TemporaryDirectory() as folder:
        program, copy = copy_all(tool, content, game, folder)
        file = copy / f"rules/Slots/{game}.json"
        rules = json.loads(file.read_text())
        pays = next(iter(rules["Pays"].values()))
        rules["Pays"] = {f"Symbol{index}": pays for index in range(count)}
        file.write_text(json.dumps(rules))
        subprocess.run([program, game], check=True)
        entries = list(find_entries(json.loads((copy / f"resources/{game}/PayTable.template").read_text())))
        script = next(copy.glob(f"documents/*/{game}Pays.lua")).read_text()
    missing = count - len(entries) or count - script.count("/Symbol")
    hidden = [entry["Name"] for entry in entries if not has_place(entry)]
    return f"{game} with {count} symbols: {missing} are missing, {hidden} don't fit" if missing or hidden else ""


def find_difference(tool, content, game):
    """With the reels in the machine's own document, their places as lists, and some keys in small letters."""
    with tempfile.TemporaryDirectory() as folder:
        program, copy = copy_all(tool, content, game, folder)
        part, own = copy / f"parts/Slots/{game}/Reels.json", next(copy.glob(f"documents/*/{game}.json"))
        shared, document = json.loads(part.read_text()), json.loads(own.read_text())
        document["reels"] = shared.pop("Reels")
        for reel in document["reels"]:
            for place in ["ZeroPosition", "SymbolOffset"]:
                reel[place] = [reel[place].get("x", 0), reel[place].get("y", 0)]
        part.write_text(json.dumps(shared))
        own.write_text(json.dumps(document))
        rules = copy / f"rules/Slots/{game}.json"
        rules.write_text(re.sub('"(CostToPlay|Mechanisms|PayModel|Symbol)":', lambda key: key[0].lower(), rules.read_text()))
        check = [program, "--check", game]
        return subprocess.run(check, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True).stdout


def main(tool, content):
    faults = [find_fault(tool, content, game, count) for game in ["LanternMoor", "Belfry"] for count in [3, 9, 10, 17]]
    faults.append(find_difference(tool, content, "Belfry"))
    print("\n".join(filter(None, faults)))
    return any(faults)


sys.exit(main(*sys.argv[1:]))
