#!/usr/bin/env python3
"""Writes game/savedata/GameSlots.def and SystemSlots.def, the lists of all saved values, from a Markdown file.

Its tables have a row for each slot: | index | `CONSTANT` | `accessor` | default | meaning |, binary slots
without the default. The results are checked in and worded by hand from then on. Rows are only ever added at the
end of their kind: saves store values by their place. Usage: tools/tables/slots.py TABLES.md
"""
import re
import sys
from pathlib import Path

OUTPUT = Path(__file__).parents[2] / "game/savedata"
UNUSED = ("not used by the game", "reserved: stored empty")
COMMENT_COLUMN = 68
COMMENT_WIDTH = 88

# Prefix of the constants, macro, what the macro holds, where the accessor's name begins.
KINDS = [
    ("I", "INT_SLOT", "Numbers", ""),
    ("L", "LONG_SLOT", "Long numbers", ""),
    ("S", "TEXT_SLOT", "Texts", "str"),
    ("B", "BINARY_SLOT", "Blocks", "bin"),
]

HEADER = {
    "SAVE": """\
// Every value that is saved with an airport, in the order in which records store them: its constant in
// savedata::SaveData, its accessor in S, the value of a new game and what it means. Slots without a meaning are
// left over from older games; they keep their place, because records know values only by it.
""",
    "SYSSAVE": """\
// Every value that outlives the airports, in the order in which the system record stores them: its constant in
// savedata::SystemData, its accessor in S::System, its first value and what it means. Slots without a meaning
// keep their place, because the record knows values only by it.
""",
}


def meaning(text):
    """The first statement, shortened until it fits beside its slot."""
    if text.startswith(UNUSED):
        return ""
    text = re.sub(r" \((Parts?|settings value|new-game argument) [^)]*\)", "", text)
    text = re.sub(r"^data-table block of (.*)", r"content table \1", text)
    text = text.replace("game block: ", "").replace("`", "").replace('the script property "特殊"', "scripts")
    text = re.split(r"; (?![^(]*\))", text)[0]
    if len(text) > COMMENT_WIDTH:
        text = re.sub(r" \([^)]*\)", "", text)
    while len(text) > COMMENT_WIDTH and (cut := max(text.rfind(": "), text.rfind(", "))) > 0:
        text = text[:cut]
    return text


def slots(tables, prefix, letter):
    row = re.compile(rf"^\| (\d+) \| `({prefix}{letter}_\w+)` \| `(\w+)` \| (.*) \|$", re.MULTILINE)
    for place, (index, constant, accessor, rest) in enumerate(row.findall(tables)):
        if int(index) != place:
            sys.exit(f"{constant} has the index {index} at place {place}")
        default, text = ("", rest) if letter == "B" else rest.split(" | ", 1)
        yield constant, accessor, default, meaning(text)


def line(macro, constant, accessor, default, text):
    if macro == "TEXT_SLOT":
        default = 'u""' if default == "empty text" else "u" + default
    arguments = ", ".join(filter(None, (constant, accessor, default)))
    return f"{macro}({arguments})".ljust(COMMENT_COLUMN) + f"// {text}" if text else f"{macro}({arguments})"


def listing(tables, prefix):
    yield HEADER[prefix] + "// Include this file with some of the four macros defined.\n// clang-format off"
    for _, macro, _, _ in KINDS:
        arguments = "Constant, Name" if macro == "BINARY_SLOT" else "Constant, Name, Default"
        yield f"#ifndef {macro}\n#define {macro}({arguments})\n#endif"
    yield ""
    for letter, macro, title, accessorPrefix in KINDS:
        yield f"// ---- {title}\n"
        for constant, accessor, default, text in slots(tables, prefix, letter):
            yield line(macro, constant, accessor.removeprefix(accessorPrefix), default, text)
        yield ""
    yield from (f"#undef {macro}" for _, macro, _, _ in KINDS)
    yield ""


def main():
    tables = Path(sys.argv[1]).read_text(encoding="utf-8")
    for prefix, name in (("SAVE", "GameSlots.def"), ("SYSSAVE", "SystemSlots.def")):
        OUTPUT.joinpath(name).write_text("\n".join(listing(tables, prefix)), encoding="utf-8")


main()
