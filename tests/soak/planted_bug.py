#!/usr/bin/env python3
"""planted_bug.py <what the run must print> <velkor-soak> <arguments>

Plays with a planted bug, and with further seeds until a run reports it: not each player comes across each bug. Fails
when none does.
"""

import re
import subprocess
import sys

FURTHER_SEEDS = range(1, 9)

expected, *command = sys.argv[1:]
for seed in [[], *(["--seed", str(seed)] for seed in FURTHER_SEEDS)]:  # the last one counts
    output = subprocess.run(command + seed, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True,
                            errors="replace").stdout
    if re.search(expected, output, re.DOTALL):
        sys.exit(0)
    print(*command, *seed, "reports something else:", output[-2000:], sep="\n", flush=True)
sys.exit(1)
