#!/usr/bin/env python3
"""Writes game/resource/Ids.def, the ids of the game's pictures, sprite sets and sounds, from content/resources.txt."""
from pathlib import Path

ROOT = Path(__file__).parents[2]
LIST = ROOT / "content/resources.txt"
IDS = ROOT / "game/resource/Ids.def"
# The packs of the lower floors, and one that a form loads by itself: their ids stand in other headers.
WITHOUT_TABLE = ("component", "system", "veltolib", "billing")

HEADER = """\
// The ids of the game's pictures, sprite sets and sounds: the constant, its accessor in the table, the id. Written by
// tools/tables/resources.py from content/resources.txt; game/R.h makes the tables from it.
"""


def read_list():
    """The constants of resources.txt by archive, kind and id."""
    known = {}
    for line in LIST.read_text(encoding="utf-8").splitlines():
        if line and not line.startswith("#"):
            archive, kind, constant, number = line.split()[:4]
            known[archive, kind, int(number)] = constant
    return known


def accessor(constant, table):
    name = "".join(capitalised(piece) for piece in constant.split("_"))
    return name + "_" if name.lower() == table.lower() else name


def capitalised(piece):
    """O2CAPSULE gives O2Capsule."""
    return "".join(c if i == 0 or piece[i - 1].isdigit() else c.lower() for i, c in enumerate(piece))


def write_ids(known):
    lines = [HEADER]
    archives = sorted({archive for archive, _, _ in known if archive not in WITHOUT_TABLE})
    for archive in archives:
        table = "".join(piece.capitalize() for piece in archive.split("_"))
        lines.append(f"TABLE({table}, {archive.upper()})")
        for kind in ("set", "sound", "image"):
            rows = [(n, known[a, k, n]) for a, k, n in sorted(known) if (a, k) == (archive, kind)]
            rows = [row for row in rows if row[1] != row[1].lower()]  # small letters: without an accessor
            if kind == "image" and rows:
                lines.append("IMAGES")
            lines += [f"{kind.upper()}({constant}, {accessor(constant, table)}, {n})" for n, constant in rows]
            if kind == "image" and rows:
                lines.append("IMAGES_END")
        lines.append("TABLE_END\n")
    IDS.write_text("\n".join(lines), encoding="utf-8")


write_ids(read_list())
