"""Lists files for the checks beside this one."""

import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent


def find_files(*folders, suffixes=(".h", ".cpp", ".inc")):
    """Those below the folders, in order. A check must not pass because a folder has nothing to look at."""
    files = []
    for folder in folders:
        found = sorted(path for path in (ROOT / folder).rglob("[!.]*") if path.suffix in suffixes)
        if not found:
            sys.exit(f"{folder}/ has no file that ends in {' or '.join(suffixes)}")
        files += found
    return files
