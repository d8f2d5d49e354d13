"""The arena: a picture for each of its contests, and the dark ruins, whose walls pass behind the list of floors."""

from random import Random

from . import town
from .svg import CREAM, GOLD, Drawing

FOLDER = "Kelda/image/arena/"
WIDTH, HEIGHT = 270, 190
INK = "#141220"


def contest(sky, sign, *crowd):
    """A sign on a stage between two flags."""
    drawing = Drawing(WIDTH, HEIGHT).box(1, 1, WIDTH - 2, HEIGHT - 2, sky, 14, GOLD, 2)
    for ray in range(7):
        x = WIDTH / 2 + (ray - 3) * 70
        drawing.path(f"M{WIDTH / 2} 150 L{x - 14} 4 H{x + 14} Z", CREAM, opacity=0.08)
    drawing.add(f'<ellipse cx="{WIDTH / 2}" cy="160" rx="112" ry="22" fill="{INK}" opacity="0.45"/>')
    drawing.add(f'<ellipse cx="{WIDTH / 2}" cy="152" rx="104" ry="18" fill="#d9b77c" stroke="{INK}" stroke-width="3"/>')
    for x, colour in ((26, "#e8564a"), (WIDTH - 52, "#3f7fd6")):
        town.flag(drawing, x, 40, colour, 30)
    for place, (one, size) in enumerate(crowd):
        drawing.emoji(WIDTH / 2 + (place * 2 - len(crowd) + 1) * 62, 128, size, one)
    return drawing.emoji(WIDTH / 2, 86, 104, sign)


def ruins_gate():
    drawing = Drawing(WIDTH, HEIGHT).box(1, 1, WIDTH - 2, HEIGHT - 2, ("#3b3358", "#14111f"), 14, GOLD, 2)
    for x in (58, WIDTH - 58):
        town.column(drawing, x, 168, 120, 24, ("#9c93b4", "#57506e"))
    drawing.path("M84 168 V92 A51 51 0 0 1 186 92 V168 Z", ("#0a0812", "#2c2140"), INK, 4)
    for x in (118, 152):
        drawing.circle(x, 112, 6, "#ffcf5a").circle(x, 112, 2.5, INK)
    return drawing.emoji(32, 60, 34, "🔥").emoji(WIDTH - 32, 60, 34, "🔥").emoji(135, 158, 36, "💀")


# --- The walls; each is as high as the screen and meets itself above and below


def bricks(width=1280, height=720, rows=12):
    drawing = Drawing(width, height).box(0, 0, width, height, "#211d31")
    chance, tall = Random(8), height / rows
    for row in range(rows):
        for place in range(-1, 12):
            x = place * 116 + (58 if row % 2 else 0)
            shade = chance.choice(("#2b2640", "#302a47", "#272239", "#332d4c"))
            drawing.box(x + 2, row * tall + 2, 112, tall - 4, shade, 5)
    for x, y in ((220, 150), (1060, 150), (640, 330), (220, 510), (1060, 510)):
        drawing.path(f"M{x - 46} {y + 70} V{y - 10} A46 46 0 0 1 {x + 46} {y - 10} V{y + 70} Z", ("#0d0b16", "#191427"), INK, 6)
        drawing.circle(x - 12, y + 12, 4, "#f4b64a", opacity=0.8).circle(x + 12, y + 12, 4, "#f4b64a", opacity=0.8)
    return drawing


def pillars(width=1280, height=720):
    drawing = Drawing(width, height)
    for x in (64, width - 64):
        drawing.box(x - 46, 0, 92, height, ("#4a4268", "#4a4268"), 0)
        drawing.box(x - 46, 0, 16, height, "#5f5683").box(x + 26, 0, 20, height, "#352f4e")
        for y in (0, 360):
            drawing.box(x - 56, y + 6, 112, 26, "#6a6090", 6, INK, 3)
            drawing.emoji(x, y + 190, 72, "🔥").box(x - 16, y + 222, 32, 12, "#8a5a2c", 4, INK, 3)
    return drawing


def mist():
    drawing = Drawing(520, 140)
    for x, y, wide, high in ((180, 80, 170, 40), (330, 70, 180, 44), (260, 60, 120, 40)):
        for step in range(4):
            drawing.add(
                f'<ellipse cx="{x}" cy="{y}" rx="{wide - step * 28}" ry="{high - step * 8}" fill="#b9aee0" opacity="0.05"/>'
            )
    return drawing


def pictures():
    out = {
        "team": contest(("#7fb4ee", "#35508f"), "🏟️"),
        "event": contest(("#f0a3c8", "#7a3f86"), "🎪"),
        "special": contest(("#ffd98a", "#a8622c"), "🏆"),
        "ruins": ruins_gate(),
        "bricks": bricks(),
        "pillars": pillars(),
        "mist": mist(),
    }
    return {f"{FOLDER}{name}.png": drawing for name, drawing in out.items()}
