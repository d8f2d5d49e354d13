"""The trials tower from the inside of the clouds, and the trees of the mysterious forest."""

from random import Random

from .places import hill
from .svg import EDGE, GOLD, Drawing, icon

FOLDER = "Kelda/image/challenge/"
INK = "#2c2340"
STONE = ("#c9bfe0", "#8e82b4")
STRONG = ("#e3b48c", "#a8684e")
WIDTH, HEIGHT = 640, 170  # of a storey
TREES = {
    "mysteriousgoldtree": (("#ffe893", "#d9962a"), "#8a5a12", "🪙"),
    "mysteriousgrowtree": (("#8fe39a", "#2f8a5c"), "#1f5a3c", "🍯"),
}


def sky():
    chance = Random("sky")
    drawing = Drawing(1280, 720).box(0, 0, 1280, 720, ("#2b2a63", "#f2a98c"))
    for _ in range(90):
        x, y = chance.randrange(1280), chance.randrange(420)
        drawing.circle(x, y, chance.choice((1, 1.5, 2.2)), "#ffffff", opacity=chance.uniform(0.3, 0.9))
    drawing.circle(1010, 130, 54, "#fff3c8", opacity=0.9).circle(1010, 130, 82, "#fff3c8", opacity=0.15)
    for base, colour in ((560, "#8a6a9c"), (620, "#6a5288"), (670, "#4b3d70")):
        drawing.path(hill(1280, 720, base, 22, chance), colour)
    return drawing


def bricks(drawing, left, right, chance):
    for line in range(5):
        y = line * 34
        drawing.path(f"M{left} {y} H{right}", edge=INK, thick=1.5, opacity=0.25)
        for x in range(left + 30 + line % 2 * 38, right - 10, 76):
            drawing.path(f"M{x} {y} V{y + 34}", edge=INK, thick=1.5, opacity=0.25)
    for _ in range(5):
        x, y = chance.randrange(left, right - 60), 34 * chance.randrange(5)
        drawing.box(x, y + 2, 54, 30, "#000000", 4, opacity=0.07)


def storey(stone, name):
    """The seam lies at the lower edge, so that storeys fit on each other."""
    drawing, chance = Drawing(WIDTH, HEIGHT), Random(name)
    drawing.box(90, 0, 460, HEIGHT, stone)
    bricks(drawing, 90, 550, chance)
    drawing.box(90, 0, 70, HEIGHT, "#ffffff", opacity=0.14).box(470, 0, 80, HEIGHT, "#1d1440", opacity=0.22)
    drawing.path(f"M90 0 V{HEIGHT} M550 0 V{HEIGHT}", edge=INK, thick=4)
    drawing.box(70, HEIGHT - 20, 500, 20, stone, 4, INK, 3)
    for x in (128, 512):
        drawing.path(f"M{x - 13} 112 V70 A13 14 0 0 1 {x + 13} 70 V112 Z", ("#ffe6a0", "#e08a3c"), INK, 3)
        drawing.path(f"M{x} 58 V112 M{x - 13} 88 H{x + 13}", edge=INK, thick=2)
    return drawing


def ground():
    drawing = Drawing(WIDTH, HEIGHT)
    drawing.path("M30 170 Q40 66 100 50 H540 Q600 66 610 170 Z", ("#a99bc8", "#5d4f86"), INK, 4)
    bricks(drawing, 110, 530, Random("ground"))
    drawing.path("M262 170 V92 A58 56 0 0 1 378 92 V170 Z", ("#8a5a3a", "#4f2f22"), INK, 5)
    drawing.path("M320 38 V170", edge=INK, thick=3).circle(308, 116, 5, GOLD).circle(332, 116, 5, GOLD)
    drawing.box(70, 0, 500, 52, STONE, 4, INK, 3)
    for x in (150, 490):
        drawing.emoji(x, 112, 62, "🔥")
    return drawing.path("M0 170 Q320 140 640 170 Z", "#4b3d70")


def battlements():
    drawing = Drawing(540, 44).box(2, 24, 536, 18, STRONG, 3, INK, 3)
    for number in range(7):
        drawing.box(6 + number * 80, 2, 48, 26, STRONG, 3, INK, 3)
    return drawing


def gate(is_strong, is_pressed=False):
    """Where the keeper of a floor waits."""
    drawing = Drawing(170, 128)
    wall = ("#8a3a3a", "#4a1a26") if is_strong else ("#4f5f9c", "#28305c")
    drawing.path("M12 124 V64 A73 62 0 0 1 158 64 V124 Z", wall, GOLD if is_strong else "#e8e2ff", 5)
    drawing.path("M26 122 V66 A59 50 0 0 1 144 66 V122 Z", "#000000", opacity=0.28 if not is_pressed else 0.5)
    return drawing.emoji(85, 74, 78 if is_strong else 62, "👹" if is_strong else "🛡️", 0.75 if is_pressed else 1)


def here():
    return Drawing(96, 96).circle(48, 48, 42, "#ff7a4a", "#fff0c0", 4).emoji(48, 48, 58, "⚔️")


def cloud(width, height):
    drawing = Drawing(width, height)
    for x, y, reach in ((0.2, 0.62, 0.34), (0.42, 0.45, 0.42), (0.64, 0.52, 0.38), (0.82, 0.66, 0.3)):
        drawing.circle(width * x, height * y, height * reach, "#ffffff")
    return drawing


def glade():
    chance = Random("glade")
    drawing = Drawing(1280, 720).box(0, 0, 1280, 720, ("#16344a", "#5fb59a"))
    for depth, colour in enumerate(("#2b6a6c", "#1f5358", "#163f46")):
        for x in range(-40, 1330, 120 - depth * 10):
            width, lean = 16 + 14 * depth + chance.randrange(10), chance.randrange(-24, 24)
            foot = 480 + 40 * depth
            drawing.path(f"M{x} {foot} L{x + lean} 0 H{x + lean + width} L{x + width * 1.6} {foot} Z", colour, opacity=0.75)
        for x in range(0, 1340, 90):
            drawing.circle(x + chance.randrange(40), 10 + chance.randrange(50) - 18 * depth, 80, colour, opacity=0.6)
    drawing.path("M540 0 L740 0 L940 560 L340 560 Z", "#e9ffd6", opacity=0.14)
    for base, colour in ((500, "#3f8f6c"), (580, "#2d7058"), (668, "#1d4f44")):
        drawing.path(hill(1280, 720, base, 16, chance), colour)
    for number in range(15):
        x, y = chance.randrange(30, 1250), chance.randrange(520, 700)
        drawing.emoji(x, y, 26 + number % 3 * 12, chance.choice("🍄🌿🌸🪨🍃"), 0.9)
    for _ in range(50):
        x, y = chance.randrange(1280), chance.randrange(60, 660)
        drawing.circle(x, y, 7, "#f6ffb0", opacity=0.12).circle(x, y, 2.4, "#fbffd0", opacity=0.85)
    return drawing


def tree(leaves, edge, fruit, size):
    """Three sizes: the larger, the more hangs on it."""
    full, chance = 220 + 50 * size, Random(f"{fruit}{size}")
    drawing = Drawing(full, full)
    middle = full / 2
    drawing.add(f'<ellipse cx="{middle}" cy="{full * 0.95}" rx="{full * 0.34}" ry="{full * 0.045}" fill="#000" opacity="0.3"/>')
    trunk = full * 0.07
    drawing.path(
        f"M{middle - trunk * 1.9} {full * 0.96} Q{middle - trunk * 0.7} {full * 0.8} {middle - trunk} {full * 0.5} "
        f"H{middle + trunk} Q{middle + trunk * 0.7} {full * 0.8} {middle + trunk * 1.9} {full * 0.96} Z",
        ("#a3704a", "#5a3826"),
        EDGE,
        3,
    )
    crown = ((0.27, 0.5, 0.17), (0.73, 0.5, 0.17), (0.36, 0.32, 0.19), (0.64, 0.32, 0.19), (0.5, 0.21, 0.17), (0.5, 0.46, 0.2))
    for x, y, reach in crown:
        drawing.circle(full * x, full * y, full * reach + 3, edge)
    for x, y, reach in crown:
        drawing.circle(full * x, full * y, full * reach, leaves)
    for x, y, reach in crown[:5]:
        drawing.circle(full * (x - 0.04), full * (y - 0.05), full * reach * 0.45, "#ffffff", opacity=0.16)
    places = [(0.27, 0.5), (0.72, 0.48), (0.5, 0.4), (0.36, 0.27), (0.64, 0.26), (0.5, 0.56), (0.18, 0.44), (0.82, 0.42), (0.5, 0.15)]
    for x, y in places[: 3 * size]:
        drawing.emoji(full * x, full * y, 34 + 4 * size, fruit, turn=chance.randrange(-20, 20))
    return drawing


def basket(fruit):
    return (
        Drawing(260, 200)
        .emoji(92, 70, 74, fruit)
        .emoji(168, 66, 74, fruit)
        .emoji(130, 52, 82, fruit)
        .path("M22 92 H238 L212 188 H48 Z", ("#c98a4e", "#7a4a26"), EDGE, 4)
        .path("M30 122 H230 M38 152 H222 M80 94 L88 186 M130 94 V186 M180 94 L172 186", edge="#5a3418", thick=3, opacity=0.7)
        .box(14, 84, 232, 18, ("#e0a868", "#a86a36"), 8, EDGE, 3)
    )


def plaque():
    """What an amount is written on."""
    return Drawing(230, 62).box(3, 3, 224, 56, ("#26304c", "#151b2e"), 26, GOLD, 3)


def pictures():
    out = {
        "storey.png": storey(STONE, "plain"),
        "storey_strong.png": storey(STRONG, "strong"),
        "ground.png": ground(),
        "battlements.png": battlements(),
        "here.png": here(),
        "cloud.png": cloud(260, 110),
        "cloud_near.png": cloud(560, 190),
        "sky.jpg": sky(),
        "glade.jpg": glade(),
    }
    for name, is_strong in (("gate", False), ("gate_strong", True)):
        out |= {f"{name}.png": gate(is_strong), f"{name}_pressed.png": gate(is_strong, True)}
    out = {FOLDER + name: drawing for name, drawing in out.items()}
    for name, look in TREES.items():
        out |= {f"Kelda/image/mask/{name}{size}.png": tree(*look, size) for size in (1, 2, 3)}
    for name, fruit in (("gold", "🪙"), ("nectar", "🍯")):
        out[f"Kelda/image/effect/basket_{name}.png"] = basket(fruit)
    out |= {f"Kelda/image/effect/{name}.png": icon(sign, 60) for name, sign in (("crystal", "💎"), ("summon_stone", "🔮"))}
    out["Kelda/image/animation/reading_glass.png"] = icon("🔍", 190)
    out["Kelda/image/effect/tower_done.png"] = icon("🗼", 190).emoji(150, 150, 80, "🏆")
    return out | {"Kelda/image/effect/plaque.png": plaque()}
