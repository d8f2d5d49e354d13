"""Reads the widths of letters from the interface font, for pictures of text and for the bitmap fonts."""

import struct
import subprocess
from functools import lru_cache
from pathlib import Path

FONT = "NanumGothic:bold"


@lru_cache(maxsize=None)
def font_file():
    return Path(
        subprocess.run(["fc-match", "--format=%{file}", FONT], check=True, capture_output=True, text=True).stdout
    )


@lru_cache(maxsize=None)
def tables():
    data = font_file().read_bytes()
    found = {}
    for entry in range(struct.unpack_from(">H", data, 4)[0]):
        name, _, offset, length = struct.unpack_from(">4sIII", data, 12 + 16 * entry)
        found[name.decode()] = data[offset : offset + length]
    return found


@lru_cache(maxsize=None)
def glyph_map():
    """Letter code -> glyph, from the segments of the format 4 subtable."""
    data = tables()["cmap"]
    offsets = [struct.unpack_from(">I", data, 8 + 8 * n)[0] for n in range(struct.unpack_from(">H", data, 2)[0])]
    start = next(offset for offset in offsets if struct.unpack_from(">H", data, offset)[0] == 4)
    count = struct.unpack_from(">H", data, start + 6)[0] // 2
    ends, starts, deltas, ranges = (start + 14, start + 16 + 2 * count, start + 16 + 4 * count, start + 16 + 6 * count)
    glyphs = {}
    for segment in range(count):
        end, first, delta, skip = (
            struct.unpack_from(">H", data, base + 2 * segment)[0] for base in (ends, starts, deltas, ranges)
        )
        for code in range(first, min(end, 0xFFFE) + 1):
            glyph = code
            if skip:
                glyph = struct.unpack_from(">H", data, ranges + 2 * segment + skip + 2 * (code - first))[0]
            if glyph:
                glyphs[code] = (glyph + delta) & 0xFFFF
    return glyphs


@lru_cache(maxsize=None)
def advance(letter):
    """Width of a letter for a font of size 1."""
    units = struct.unpack_from(">H", tables()["head"], 18)[0]
    metrics = struct.unpack_from(">H", tables()["hhea"], 34)[0]
    glyph = min(glyph_map().get(ord(letter), 0), metrics - 1)
    return struct.unpack_from(">H", tables()["hmtx"], 4 * glyph)[0] / units


def text_width(words, size):
    return size * sum(map(advance, words))
