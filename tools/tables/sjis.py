#!/usr/bin/env python3
"""Writes base/java/lang/ShiftJisTable.inc: the characters of every stretch of consecutive Shift_JIS codes.

The mapping is code page 932 without its user-defined area. The result is checked in, so building the game
needs no Python. Run it from anywhere: tools/tables/sjis.py
"""
from pathlib import Path

OUTPUT = Path(__file__).parents[2] / "base/java/lang/ShiftJisTable.inc"
PER_LINE = 47  # a quarter of a lead byte's 188 codes

HEADER = """\
// Made by tools/tables/sjis.py: the first code of each run, then the characters of its codes in order.
// clang-format off
"""


def character(code):
    """The character of a code, None when it has none."""
    if code < 0x100:
        if not (0x01 <= code <= 0x7F or 0xA1 <= code <= 0xDF):
            return None
        data = bytes([code])
    else:
        if not 0x8140 <= code <= 0xFC4B or 0xF0 <= code >> 8 <= 0xF9:
            return None
        data = code.to_bytes(2, "big")
    try:
        text = data.decode("cp932")
    except UnicodeDecodeError:
        return None
    return text if len(text) == 1 else None  # a single byte and an ASCII trail byte are two characters


def literal(text):
    def escape(c):
        if c in '"\\':
            return "\\" + c
        return f"\\{ord(c):03o}" if ord(c) < 0x20 or ord(c) == 0x7F else c

    return 'u"' + "".join(map(escape, text)) + '"'


def main():
    runs = []
    previous = None
    for code in range(1, 0xFC4C):
        c = character(code)
        if c is None:
            continue
        if previous is None or code != previous + 1:
            runs.append([code, ""])
        runs[-1][1] += c
        previous = code

    lines = []
    for first, text in runs:
        pieces = [literal(text[i : i + PER_LINE]) for i in range(0, len(text), PER_LINE)]
        lines.append(f"{{0x{first:04X}, " + "\n ".join(pieces) + "},")
    OUTPUT.write_text(HEADER + "\n".join(lines) + "\n", encoding="utf-8")
    print(len(runs), "runs,", sum(len(text) for _, text in runs), "codes")


main()
