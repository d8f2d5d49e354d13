"""The guild war: the field with its seven castles, and what moves on it."""

from random import Random

from .places import hill
from .svg import CREAM, GOLD, Drawing, icon, label

FOLDER, MOVING = "Kelda/image/guild/war_", "Kelda/image/animation/guildwar_"
WALLS, ROOF, SHADE = ("#d9cfc0", "#a2937f"), ("#c8574a", "#8c332f"), "#5b4d43"
# Paths lead from gate to gate; the places are those of the layouts.
PLACES = ((640, 330), (975, 385), (305, 385), (640, 185), (640, 478), (1090, 235), (190, 235))
WAYS = ((0, 1), (0, 2), (0, 3), (0, 4), (1, 5), (2, 6), (3, 5), (3, 6), (1, 4), (2, 4))


def field(height, shift):
    """Seen from above. Pictures count from the top, layouts from the bottom."""
    chance, drawing = Random("war"), Drawing(1280, height).box(0, 0, 1280, height, ("#6fa05a", "#4b7a44"))
    for _ in range(70):
        x, y, reach = chance.randrange(1280), chance.randrange(height), chance.randrange(40, 150)
        colour = chance.choice(("#7fb066", "#5d8f4e", "#88a85e", "#4f8048"))
        drawing.add(f'<ellipse cx="{x}" cy="{y}" rx="{reach}" ry="{reach * 0.45:.0f}" fill="{colour}" opacity="0.35"/>')
    places = [(x, height - y + shift) for x, y in PLACES]
    drawing.path(f"M0 {height * 0.72} Q160 {height * 0.5} 240 {height * 0.62} T420 {height + 10}", "none", "#6db8ee", 34)
    for start, end in WAYS:
        (x1, y1), (x2, y2) = places[start], places[end]
        way = f"M{x1} {y1} Q{(x1 + x2) / 2 + 20} {(y1 + y2) / 2 - 24} {x2} {y2}"
        drawing.path(way, "none", "#7d6a45", 24, 0.8).path(way, "none", "#c9b07a", 16)
    for _ in range(46):
        x, y = chance.randrange(1280), chance.randrange(height)
        if all(abs(x - px) > 130 or abs(y - py) > 75 for px, py in places):
            drawing.emoji(x, y, chance.randrange(26, 46), chance.choice("🌲🌳🌲🪨"), 0.92)
    return drawing


def tower(drawing, x, base, width, height, roof=ROOF):
    drawing.box(x - width / 2, base - height, width, height, WALLS, 3, SHADE, 2)
    drawing.path(f"M{x - width * 0.7} {base - height} L{x} {base - height - width} L{x + width * 0.7} {base - height} Z", roof, SHADE, 2)
    return drawing.box(x - 4, base - height * 0.7, 8, 13, SHADE, 4)


def gate(drawing, x, base, width, height):
    drawing.box(x - width / 2, base - height, width, height, WALLS, 2, SHADE, 2)
    for tooth in range(int(width // 14)):
        drawing.box(x - width / 2 + 14 * tooth + 2, base - height - 8, 8, 9, WALLS[0], 1, SHADE, 1)
    return drawing.path(f"M{x - 13} {base} V{base - 20} A13 13 0 0 1 {x + 13} {base - 20} V{base} Z", "#4a3424", SHADE, 2)


def castle(number):
    drawing = Drawing(160, 130)
    drawing.add('<ellipse cx="80" cy="112" rx="74" ry="15" fill="#274a2a" opacity="0.55"/>')
    if number == 0:
        tower(drawing, 80, 92, 34, 54, ("#e2b35c", "#a8641a"))
        tower(drawing, 34, 110, 24, 58)
        tower(drawing, 126, 110, 24, 58)
        return gate(drawing, 80, 112, 74, 40)
    if number == 5:
        return gate(tower(drawing, 80, 88, 40, 48, ("#74bdf7", "#235c9e")), 80, 112, 46, 26)
    if number == 6:
        drawing.path("M12 106 Q80 34 148 106 L148 84 Q80 12 12 84 Z", WALLS, SHADE, 2)
        return tower(tower(drawing, 24, 108, 20, 40), 136, 108, 20, 40)
    tower(drawing, 42, 108, 22, 50)
    tower(drawing, 118, 108, 22, 50)
    return gate(drawing, 80, 112, 58, 42)


def eve():
    chance, drawing = Random("eve"), Drawing(1240, 530).box(0, 0, 1240, 530, ("#2a2748", "#e08a5a"))
    drawing.path(hill(1240, 530, 300, 30, chance), "#5a3f60").path(hill(1240, 530, 390, 20, chance), "#3a2a48")
    drawing.emoji(620, 240, 210, "🏰")
    for place in range(12):
        drawing.emoji(60 + 102 * place, 440 + place % 3 * 22, 52, "🚩⚔️🛡️⛺".replace("\ufe0f", "")[place % 4], 0.85)
    return drawing


def cloud():
    drawing = Drawing(420, 150)
    for x, y, reach in ((90, 96, 52), (190, 70, 68), (300, 92, 56)):
        drawing.circle(x, y, reach, "#ffffff", opacity=0.8)
    return drawing


def bolt():
    return Drawing(120, 300).path("M70 4 L20 150 H58 L30 296 L104 120 H64 L98 4 Z", ("#ffffff", "#ffe98a"), "#fff7c8", 3)


def line():
    """A band across the screen that carries a message."""
    return Drawing(1280, 90).box(-10, 6, 1300, 78, ("#5b2330", "#2a0e18"), 0, GOLD, 3, 0.92)


def gauge(colours, height):
    return Drawing(108, height).box(0, 0, 108, height, colours, height / 2)


def team(sign):
    """Names the row of heroes: they attack, or they stay on the wall."""
    return Drawing(110, 80).emoji(55, 40, 66, sign)


def pictures():
    out = {f"{FOLDER}castle{number}.png": castle(number) for number in range(7)}
    out |= {f"{FOLDER}help{kind}.png": icon(sign, 110) for kind, sign in enumerate("🗡️ 🛡️ ❤️ 👢".split(), 1)}
    out |= {
        f"{FOLDER}field.jpg": field(540, 30),
        f"{FOLDER}eve.jpg": eve(),
        f"{FOLDER}shield.png": icon("🛡️", 44),
        "Kelda/image/guild/raid_bar.png": Drawing(220, 14).box(0, 0, 220, 14, ("#ff9a86", "#b3332f"), 7),
        f"{FOLDER}life.png": gauge(("#9bef7a", "#3f9a35"), 10),
        f"{FOLDER}energy.png": gauge(("#8fd0ff", "#2f6fc0"), 6),
        f"{FOLDER}fallen.png": icon("💀", 64),
        f"{FOLDER}pip_empty.png": Drawing(16, 16).circle(8, 8, 6, "#1d243a", GOLD, 2),
        f"{FOLDER}pip_full.png": Drawing(16, 16).circle(8, 8, 4, "#ffd768"),
        f"{FOLDER}cover.png": Drawing(46, 46).box(0, 0, 46, 46, "#141a2b", 8, opacity=0.72),
        f"{FOLDER}ribbon.png": Drawing(136, 70).box(0, 44, 136, 26, "#ffffff", 8, opacity=0.85),
        f"{FOLDER}dusk.png": Drawing(64, 64).box(0, 0, 64, 64, "#5a1420"),
        f"{FOLDER}castle_area.png": Drawing(150, 120),
        f"{FOLDER}team_attack.png": team("⚔️"),
        f"{FOLDER}team_defence.png": team("🏰"),
        f"{MOVING}ground.jpg": field(640, 0),
        f"{MOVING}cloud.png": cloud(),
        f"{MOVING}bolt.png": bolt(),
        f"{MOVING}line.png": line(),
        f"{MOVING}fire.png": icon("🔥", 60),
        f"{MOVING}smoke.png": Drawing(90, 90).circle(45, 45, 40, "#3a3a44", opacity=0.5),
        f"{MOVING}night.png": Drawing(64, 64).box(0, 0, 64, 64, "#141230"),
        f"{MOVING}swords.png": icon("⚔️", 64),
        f"{MOVING}flag.png": icon("🚩", 48),
    }
    signs = {"all": "👑", "won": "🎉", "lost": "💔", "held": "🛡️"}
    out |= {f"{MOVING}{name}.png": icon(sign, 72) for name, sign in signs.items()}
    out |= {f"{MOVING}minutes{left}.png": label(f"0{left}:00", 54, (CREAM, GOLD)) for left in (1, 3)}
    out |= {f"{MOVING}plus{step}.png": label(f"x{step}", 30, (CREAM, GOLD)) for step in (1, 2, 3)}
    return out
