#!/usr/bin/env python3
"""Writes base/LetterTable.inc: the capital and the small letters of Unicode, and how far their partners are.

The result is checked in, so building the game needs no Python. Run it from anywhere: tools/tables/letters.py
"""
from pathlib import Path
from unicodedata import category

OUTPUT = Path(__file__).parents[2] / "base/LetterTable.inc"

HEADER = """\
// Made by tools/tables/letters.py. Runs of units of one case: the first, the last, 2 where every other unit is of the
// other case, how far the partner of the other case is, and whether they are letters (numerals have partners too).
// clang-format off
"""


def distance(unit, convert):
    """How far the partner is; 0 without one, or when it would take more than one unit."""
    for partner in (convert(chr(unit)), chr(unit).title()):
        if len(partner) == 1 and ord(partner) <= 0xFFFF:
            return ord(partner) - unit
    return 0


def runs(letter, convert):
    found = []
    for unit in range(0x10000):
        if 0xD800 <= unit < 0xE000:
            continue
        is_letter = category(chr(unit)) == letter
        away = distance(unit, convert)
        if not is_letter and away == 0:
            continue
        if found:
            first, last, step, *kind = found[-1]
            gap = unit - last
            if kind == [away, is_letter] and gap <= 2 and (gap == step or first == last):
                found[-1] = (first, unit, gap, away, is_letter)
                continue
        found.append((unit, unit, 1, away, is_letter))
    return found


def table(name, found):
    rows = [f"{{0x{f:04X}, 0x{l:04X}, {s}, {a}, {str(i).lower()}}}," for f, l, s, a, i in found]
    lines = [" ".join(rows[i : i + 3]) for i in range(0, len(rows), 3)]
    return f"constexpr LetterRun {name}[] = {{\n" + "\n".join(lines) + "\n};\n"


def main():
    capital, small = runs("Lu", str.lower), runs("Ll", str.upper)
    OUTPUT.write_text(HEADER + table("kCapitals", capital) + table("kSmalls", small), encoding="utf-8")
    print(len(capital), "and", len(small), "runs")


main()
