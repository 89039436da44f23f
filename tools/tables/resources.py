#!/usr/bin/env python3
"""Writes game/resource/Ids.def, the ids of the game's pictures, sprite sets and sounds, from content/resources.txt.

With a Markdown file it first takes over the tables in it: lists of `CONSTANT` id, or `FIRST` to `LAST` (id to id),
below "`R.Table`, folder "name":", and rows | `CONSTANT` | id | `Accessor` |. What resources.txt tells of a resource
it knows already stays. Usage: tools/tables/resources.py [TABLES.md]
"""
import re
import sys
from pathlib import Path

ROOT = Path(__file__).parents[2]
LIST = ROOT / "content/resources.txt"
IDS = ROOT / "game/resource/Ids.def"
BUILT_IN = ("component", "system", "veltolib")  # packs of the lower floors, whose tables have their own headers
KINDS = {"sprite sets": "set", "images": "image"}

HEADER = """\
// The ids of the game's pictures, sprite sets and sounds: the constant, its accessor in the table, the id. Written by
// tools/tables/resources.py from content/resources.txt; game/R.h makes the tables from it.
"""


def read_tables(path):
    """Yields (archive, kind, constant, id) for every resource in the file's tables."""
    archive = None
    for line in path.read_text(encoding="utf-8").splitlines():
        if found := re.match(r'`R\.[\w.]+`, (?:folder "(\w+)"|the (\w+) folder)', line):
            archive = found[1] or found[2]
        elif found := re.match(r"- (sprite sets|images)[^(]*\(\d+\): (.*)", line):
            for constant, number in read_entries(found[2]):
                yield archive, KINDS[found[1]], constant, number
        elif archive in BUILT_IN and (found := re.match(r"\| `(\w+)` \| (\d+) \| `\w+` \|", line)):
            yield archive, "set", found[1], int(found[2])


def read_entries(text):
    entry = r"`(\w+?)(\d+)` to `\w+` \((\d+) to (\d+)\)|`(\w+)` (\d+)"
    for prefix, suffix, first, last, constant, number in re.findall(entry, text):
        if constant:
            yield constant, int(number)
        for step in range(int(last or -1) - int(first or 0) + 1):
            yield prefix + str(int(suffix) + step).zfill(len(suffix)), int(first) + step


def read_list():
    """The lines of resources.txt by archive, kind and id, with what stands behind the id."""
    known = {}
    for line in LIST.read_text(encoding="utf-8").splitlines() if LIST.exists() else []:
        if line and not line.startswith("#"):
            archive, kind, constant, number, *rest = line.split(maxsplit=4)
            known[archive, kind, int(number)] = constant, "".join(rest)
    return known


def write_list(known):
    comments = []
    for line in LIST.read_text(encoding="utf-8").splitlines() if LIST.exists() else []:
        if line and not line.startswith("#"):
            break
        comments.append(line)
    lines = [
        f"{archive:<11} {kind:<5} {constant:<22} {number:<3} {rest}".rstrip()
        for (archive, kind, number), (constant, rest) in sorted(known.items(), key=order)
    ]
    LIST.write_text("\n".join(comments + lines) + "\n", encoding="utf-8")


def order(item):
    archive, kind, number = item[0]
    return archive in BUILT_IN, archive, ("set", "image", "sound").index(kind), number


def accessor(constant, table):
    name = "".join(capitalised(piece) for piece in constant.split("_"))
    return name + "_" if name.lower() == table.lower() else name


def capitalised(piece):
    """O2CAPSULE gives O2Capsule."""
    return "".join(c if i == 0 or piece[i - 1].isdigit() else c.lower() for i, c in enumerate(piece))


def write_ids(known):
    lines = [HEADER]
    archives = sorted({archive for archive, _, _ in known if archive not in BUILT_IN})
    for archive in archives:
        table = "".join(piece.capitalize() for piece in archive.split("_"))
        lines.append(f"TABLE({table}, {archive.upper()})")
        for kind in ("set", "sound", "image"):
            rows = [(n, known[a, k, n][0]) for a, k, n in sorted(known) if (a, k) == (archive, kind)]
            rows = [row for row in rows if row[1] != row[1].lower()]  # small letters: without an accessor
            if kind == "image" and rows:
                lines.append("IMAGES")
            lines += [f"{kind.upper()}({constant}, {accessor(constant, table)}, {n})" for n, constant in rows]
            if kind == "image" and rows:
                lines.append("IMAGES_END")
        lines.append("TABLE_END\n")
    IDS.write_text("\n".join(lines), encoding="utf-8")


def main():
    known = read_list()
    for path in sys.argv[1:]:
        for archive, kind, constant, number in read_tables(Path(path)):
            rest = known.get((archive, kind, number), (constant, ""))[1]
            known[archive, kind, number] = constant, rest
    write_list(known)
    write_ids(known)


main()
