#!/usr/bin/env python3
"""Writes base/java/native/ZoneTable.inc: the standard offset of every time zone, grouped by offset.

The zones are those of this machine's database and some that were retired since. The result is checked in, so
building the game needs no Python. Run it from anywhere: tools/tables/zones.py
"""
from collections import defaultdict
from datetime import datetime, timedelta
from pathlib import Path
from textwrap import wrap
from zoneinfo import ZoneInfo, available_timezones

OUTPUT = Path(__file__).parents[2] / "base/java/native/ZoneTable.inc"

HEADER = """\
// Made by tools/tables/zones.py: minutes east of UTC, then the zones that keep them as their standard time.
// clang-format off
"""

NOT_ZONES = {"Factory", "localtime", "posixrules"}

# Devices and old saves still name these. Caracas keeps the offset with which it is known to them.
RETIRED = {
    -600: "SystemV/HST10",
    -540: "SystemV/YST9 SystemV/YST9YDT",
    -480: "SystemV/PST8 SystemV/PST8PDT US/Pacific-New",
    -420: "SystemV/MST7 SystemV/MST7MDT",
    -360: "SystemV/CST6 SystemV/CST6CDT Canada/East-Saskatchewan",
    -300: "SystemV/EST5 SystemV/EST5EDT",
    -270: "America/Caracas",
    -240: "SystemV/AST4 SystemV/AST4ADT",
    187: "Asia/Riyadh87 Asia/Riyadh88 Asia/Riyadh89 Mideast/Riyadh87 Mideast/Riyadh88 Mideast/Riyadh89",
}


def standard_offset(name):
    """Minutes east of UTC in winter, which is the smaller offset on both halves of the globe."""
    zone = ZoneInfo(name)
    offsets = (datetime(2025, month, 1, tzinfo=zone).utcoffset() for month in (1, 7))
    return min(offsets) // timedelta(minutes=1)


def main():
    offsets = {name: standard_offset(name) for name in available_timezones() - NOT_ZONES}
    for offset, names in RETIRED.items():
        offsets.update((name, offset) for name in names.split())
    rows = defaultdict(list)
    for name, offset in offsets.items():
        rows[offset].append(name)

    lines = []
    for offset, names in sorted(rows.items()):
        pieces = wrap(" ".join(sorted(names)), 100, break_on_hyphens=False)
        pieces[-1] += " "
        lines.append(f"{{{offset}, " + "\n ".join(f'" {piece}"' for piece in pieces) + "},")
    OUTPUT.write_text(HEADER + "\n".join(lines) + "\n", encoding="utf-8")
    print(len(offsets), "zones in", len(rows), "rows")


main()
