#!/usr/bin/env bash
# Makes default.ttf, the one font of the game, from Debian's fonts-vlgothic: the letters of Latin languages, kana,
# the kanji of JIS X 0208 and signs, without hinting and layout tables, which the game doesn't use.
# Needs fonts-vlgothic and python3-fonttools.
set -euo pipefail
cd "$(dirname "$0")"
kanji=$(mktemp)
trap 'rm -f "$kanji"' EXIT
/usr/bin/python3 >"$kanji" <<'PYTHON'
for row in range(0xA1, 0xF5):
    for cell in range(0xA1, 0xFF):
        letter = bytes([row, cell]).decode("euc_jp", "ignore")
        if len(letter) == 1:
            print("%04X" % ord(letter))
PYTHON
signs=0020-007E,00A0-017F,0300-036F,0391-0451,2010-205E,20A0-20BF,2100-214F,2150-218F,2190-21FF,2200-23FF
signs+=,2460-24FF,2500-27BF,3000-30FF,3200-33FF,FF00-FFEF
/usr/bin/python3 -m fontTools.subset /usr/share/fonts/truetype/vlgothic/VL-PGothic-Regular.ttf \
    --output-file=default.ttf --unicodes-file="$kanji" --unicodes="$signs" \
    --layout-features= --no-hinting --notdef-outline --drop-tables+=FFTM --name-IDs='*'
