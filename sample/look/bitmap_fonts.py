"""The bitmap fonts: a sheet of letters for each and the list that says where every letter stands."""

from pictures.svg import EDGE, Drawing
from pictures.truetype import advance

# name -> size, fill, outline
FONTS = {
    "BM_Gold_36": (36, ("#fff2b0", "#f0a020"), 5),
    "BM_White_36": (36, "#ffffff", 5),
    "BM_Orange_22": (22, ("#ffd9a0", "#ff8a1c"), 3),
    "BM_Orange_Bold_28": (28, ("#ffd9a0", "#ff8a1c"), 5),
    "BM_White_Bold_28": (28, "#ffffff", 5),
}
LETTERS = [chr(code) for code in range(32, 127)]
COLUMNS = 16


def sheet(size, fill, outline):
    """Sixteen letters a row, each in a cell with room for the outline."""
    cell = round(size * 1.5)
    drawing = Drawing(cell * COLUMNS, cell * -(-len(LETTERS) // COLUMNS))
    for number, letter in enumerate(LETTERS):
        if letter != " ":
            x, y = number % COLUMNS * cell, number // COLUMNS * cell
            drawing.text(x + outline, y + size * 1.05, size, letter, fill, EDGE, outline, "start")
    return drawing


def description(name, size, outline):
    cell = round(size * 1.5)
    lines = [
        f'info face="{name}" size={size} bold=1 italic=0 charset="" unicode=1 stretchH=100 smooth=1 aa=1 padding=0,0,0,0 spacing=1,1 outline=0',
        f"common lineHeight={round(size * 1.3)} base={round(size * 1.05)} scaleW={cell * COLUMNS} scaleH={cell * -(-len(LETTERS) // COLUMNS)} pages=1 packed=0",
        f'page id=0 file="{name}.png"',
        f"chars count={len(LETTERS)}",
    ]
    for number, letter in enumerate(LETTERS):
        width = round(advance(letter) * size)
        lines.append(
            f"char id={ord(letter)} x={number % COLUMNS * cell} y={number // COLUMNS * cell} width={min(cell, width + 2 * outline)} "
            f"height={cell} xoffset={-outline} yoffset=0 xadvance={width} page=0 chnl=15"
        )
    return "\n".join(lines) + "\n"


def pictures():
    return {f"f/{name}.png": sheet(*rule) for name, rule in FONTS.items()}


def files():
    return {f"f/{name}.fnt": description(name, size, outline) for name, (size, _, outline) in FONTS.items()}
